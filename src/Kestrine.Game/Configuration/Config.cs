using Kestrine.Model.Scaling;

namespace Kestrine.Game.Configuration;

/// <summary>Holds all configuration databases. They exist as long as the process, and each is loaded when it is first used.</summary>
public static class Config
{
    public static readonly TesselRoot Root = TesselItem.DefaultRoot, BakedRoot = new();

    public static readonly KestrineConfigHandle<GameConfig> GameConfigHandle = new(Root, BakedRoot);
    public static readonly KestrineConfigHandle<SongConfig> SongConfigHandle = new(Root, BakedRoot);
    public static readonly AssetsConfigHandle AssetConfigHandle = new(Root, BakedRoot);
    public static readonly ConfigHandle<AssetsPatchConfig> AssetPatchConfigHandle = new(Root, BakedRoot);
    public static readonly BakedConfigHandle<BeatmapsConfig> BeatmapsConfigHandle = new(Root, BakedRoot);
    public static readonly LangConfigHandle LangConfigHandle = new(Root, BakedRoot);
    public static readonly KestrineConfigHandle<AudioConfig> AudioConfigHandle = new(Root, BakedRoot);
    public static readonly KestrineConfigHandle<NotificationConfig> NotificationConfigHandle = new(
        Root, BakedRoot, refreshesOnSessionStart: true);
    public static readonly KestrineConfigHandle<ScalingConfig> ScalingConfigHandle = new(Root, BakedRoot);
    public static readonly NewsFeedHandle NewsFeedHandle = new(Root, BakedRoot);
    public static readonly KestrineConfigHandle<FontFallbackConfig> FontFallbackConfigHandle = new(Root, BakedRoot);
    public static readonly KestrineConfigHandle<LiveOpsCallingCardsConfig> CallingCardsConfigHandle = new(
        Root, BakedRoot, refreshesOnSessionStart: true);
    public static readonly KestrineConfigHandle<MusicKitConfig> MusicKitConfigHandle = new(Root, BakedRoot);
    public static readonly KestrineConfigHandle<LiveOpsBundleConfig> LiveOpsBundleConfigHandle = new(
        Root, BakedRoot, true, hasLanguages: true);
    public static readonly KestrineConfigHandle<LiveOpsEventConfig> LiveOpsEventConfigHandle = new(
        Root, BakedRoot, true, hasLanguages: true);
    public static readonly KestrineConfigHandle<LiveOpsSeasonConfig> LiveOpsSeasonConfigHandle = new(
        Root, BakedRoot, true, hasLanguages: true);
    public static readonly KestrineConfigHandle<LiveOpsDeeplinkRewardConfig> LiveOpsDeeplinkRewardConfigHandle = new(Root, BakedRoot, true);
    public static readonly KestrineConfigHandle<LiveOpsLoadingScreenConfig> LiveOpsLoadingScreenConfigHandle = new(Root, BakedRoot);
    public static readonly KestrineConfigHandle<LiveOpsProfileIconConfig> LiveOpsProfileIconConfigHandle = new(Root, BakedRoot, true);
    public static readonly KestrineConfigHandle<LiveOpsTrackSkinConfig> LiveOpsTrackSkinConfigHandle = new(
        Root, BakedRoot, true, hasLanguages: true);
    public static readonly KestrineConfigHandle<LiveOpsEmojiConfig> LiveOpsEmojiConfigHandle = new(Root, BakedRoot, true);

    public static readonly IReadOnlyList<ConfigHandleBase> AllConfigHandles =
    [
        GameConfigHandle, SongConfigHandle, AssetConfigHandle, AssetPatchConfigHandle, BeatmapsConfigHandle, LangConfigHandle,
        AudioConfigHandle, NotificationConfigHandle, ScalingConfigHandle, NewsFeedHandle, FontFallbackConfigHandle,
        CallingCardsConfigHandle, MusicKitConfigHandle, LiveOpsBundleConfigHandle, LiveOpsEventConfigHandle, LiveOpsSeasonConfigHandle,
        LiveOpsDeeplinkRewardConfigHandle, LiveOpsLoadingScreenConfigHandle, LiveOpsProfileIconConfigHandle, LiveOpsTrackSkinConfigHandle,
        LiveOpsEmojiConfigHandle,
    ];

    /// <summary>The databases that the configuration service keeps up to date.</summary>
    public static readonly IReadOnlyList<ConfigHandleBase> AllCmsServiceSyncedConfigHandles =
    [
        GameConfigHandle, SongConfigHandle, AssetPatchConfigHandle, LangConfigHandle, AudioConfigHandle, NotificationConfigHandle,
        ScalingConfigHandle, FontFallbackConfigHandle, CallingCardsConfigHandle, LiveOpsProfileIconConfigHandle,
        LiveOpsTrackSkinConfigHandle, LiveOpsEmojiConfigHandle,
    ];

    /// <summary>The databases that the game's server sends when a session starts.</summary>
    public static readonly IReadOnlyList<ConfigHandleBase> AllGameServiceSyncedConfigHandles =
    [
        NewsFeedHandle, LiveOpsBundleConfigHandle, LiveOpsEventConfigHandle, LiveOpsSeasonConfigHandle, LiveOpsDeeplinkRewardConfigHandle,
        LiveOpsLoadingScreenConfigHandle,
    ];

    static Config()
    {
        ReadFromContent();
        Root.LazyLoadCallback = static type => Find(type)?.GetData();
        BakedRoot.LazyLoadCallback = static type => Find(type)?.GetBakedData();
    }

    /// <summary>
    /// Makes all configuration handles read the files in the game's content. Code that creates handles outside this class has to call this
    /// method first.
    /// </summary>
    public static void ReadFromContent() => ConfigFiles.ReadBaked = static name => Assets.ReadFile($"baked/{name}.bytes");

    public static GameConfig GameConfig => GameConfigHandle.Data;
    public static SongConfig SongConfig => SongConfigHandle.Data;
    public static AssetsConfig AssetConfig => AssetConfigHandle.Data;
    public static BeatmapsConfig BeatmapsConfig => BeatmapsConfigHandle.Data;
    public static LangConfig LangConfig => LangConfigHandle.Data;
    public static AudioConfig AudioConfig => AudioConfigHandle.Data;
    public static NotificationConfig NotificationConfig => NotificationConfigHandle.Data;
    public static ScalingConfig ScalingConfig => ScalingConfigHandle.Data;
    public static NewsFeed NewsFeed => NewsFeedHandle.Data;
    public static FontFallbackConfig FontFallbackConfig => FontFallbackConfigHandle.Data;
    public static MusicKitConfig MusicKitConfig => MusicKitConfigHandle.Data;
    public static LiveOpsBundleConfig LiveOpsBundleConfig => LiveOpsBundleConfigHandle.Data;
    public static LiveOpsEventConfig LiveOpsEventConfig => LiveOpsEventConfigHandle.Data;
    public static LiveOpsProfileIconConfig LiveOpsProfileIconConfig => LiveOpsProfileIconConfigHandle.Data;
    public static LiveOpsTrackSkinConfig LiveOpsTrackSkinConfig => LiveOpsTrackSkinConfigHandle.Data;

    /// <summary>Adds the versions of the configurations, so that the server knows which ones it has to send.</summary>
    public static void PopulateVersionsToSyncReq(SyncReq req)
    {
        req.gameConfigVersion = GameConfigHandle.VersionForServer;
        req.songConfigVersion = SongConfigHandle.VersionForServer;
        req.langConfigVersion = LangConfigHandle.VersionForServer;
        req.callingCardConfigVersion = CallingCardsConfigHandle.VersionForServer;
        req.liveOpsProfileIconConfigVersion = LiveOpsProfileIconConfigHandle.VersionForServer;
        req.liveOpsTrackSkinConfigVersion = LiveOpsTrackSkinConfigHandle.VersionForServer;
        req.liveOpsEmojiConfigVersion = LiveOpsEmojiConfigHandle.VersionForServer;
    }

    /// <summary>Applies the configurations that the server has sent. All other configurations stay as they are.</summary>
    public static void SetFromSyncResp(SyncResp? resp)
    {
        if (resp == null) return;
        TrySetIfExists(NewsFeedHandle, resp.newsFeedConfig);
        TrySetIfExists(LiveOpsBundleConfigHandle, resp.liveOpsBundleConfig);
        TrySetIfExists(LiveOpsEventConfigHandle, resp.liveOpsEventConfig);
        TrySetIfExists(LiveOpsSeasonConfigHandle, resp.liveOpsSeasonConfig);
        TrySetIfExists(LiveOpsDeeplinkRewardConfigHandle, resp.liveOpsDeeplinkRewardConfig);
        // Saved to the disk, since the next start needs the loading screens before the server can send them.
        TrySetIfExists(LiveOpsLoadingScreenConfigHandle, resp.liveOpsLoadingScreenConfig, saveCache: true);
    }

    public static void TrySetIfExists<T>(ConfigHandle<T> handle, T? config, bool saveCache = false) where T : TesselDatabase, new()
    {
        if (config == null) return;
        handle.Set(config);
        if (saveCache) handle.Save(config.ToBytes());
    }

    /// <summary>
    /// Lets all rows look up their references again after a database was replaced. Otherwise they would still refer to the old rows.
    /// </summary>
    public static void ForgetReferences()
    {
        foreach (var handle in AllCmsServiceSyncedConfigHandles.Concat(AllGameServiceSyncedConfigHandles)) handle.ForgetReferences();
    }

    /// <summary>Resets every configuration to what came with the game.</summary>
    public static void ResetConfigs()
    {
        foreach (var handle in AllConfigHandles)
        {
            handle.Reload();
            handle.DeleteCached();
            handle.UnloadBaked();
            // Without this, new rows would still refer to the old ones, which may have been changed.
            Root.Unregister(handle.GetDataType());
            BakedRoot.Unregister(handle.GetDataType());
        }
    }

    static ConfigHandleBase? Find(Type type)
    {
        foreach (var handle in AllConfigHandles)
            if (handle.GetDataType() == type) return handle;
        return null;
    }
}
