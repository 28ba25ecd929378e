using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using static Kestrine.Game.Delivery.Queue.AssetLoadingPriority;

namespace Kestrine.Game.Delivery.Queue;

/// <summary>Predicts which assets the player will need next, and downloads them in advance.</summary>
public sealed class GameAssetPreloader(
    AppAssetBundleQueue queue, GameConfig gameConfig, UserBeatmaps userBeatmaps, UserLiveOpsEvents userLiveOpsEvents, ShopSystem shopSystem,
    ThemedBoxesShopSystem themedBoxesShopSystem, FrontendStateData frontendState, UserSeasons userSeasons,
    CampaignSongsSystem campaignSongsSystem, FeatureFlags featureFlags) : IDiDestroyedHandler
{
    bool hadPreloadedWithSongsOwnedBefore;
    Action? stopListening;

    [Inject]
    void Listen(Signal<TransactionStepUnseenEvent<SongAddedTransactionStep>> songAdded, Signal<VenueUnlockedEvent> venueUnlocked,
        Signal<Season_SeasonChangedEvent> seasonChanged)
    {
        songAdded.Add(OnSongAdded);
        venueUnlocked.Add(OnVenueUnlocked);
        seasonChanged.Add(OnSeasonChanged);
        stopListening = () =>
        {
            songAdded.Remove(OnSongAdded);
            venueUnlocked.Remove(OnVenueUnlocked);
            seasonChanged.Remove(OnSeasonChanged);
        };
    }

    public void OnDiDestroyed() => stopListening?.Invoke();

    void OnSongAdded(TransactionStepUnseenEvent<SongAddedTransactionStep> added)
    {
        if (added.Step.Beatmap is not { Song: { } song } beatmap || userBeatmaps.Data.totalPlayedCount == 0) return;
        EnsureSongArtworkAssetDownloadQueued(song, ARTWORK_FOR_UNLOCKED_DOWNLOAD_PRIORITY);
        PreloadSound(beatmap, AUDIO_UNLOCKED_DOWNLOAD_PRIORITY);
        EnsureSongPromoArtworkAssetDownloadQueued(song, SONG_UNLOCKED_PROMO_ARTWORK_DOWNLOAD_PRIORITY);
    }

    void OnVenueUnlocked(VenueUnlockedEvent _) => PreloadRecordBoxes();
    void OnSeasonChanged(Season_SeasonChangedEvent _) => RefreshSeasonGachaBoxPreloading(tryLookFutureSeason: false);

    public void RefreshPreloadingIfNeverStarted()
    {
        if (!hadPreloadedWithSongsOwnedBefore) RefreshPreloading();
    }

    /// <summary>
    /// Queues the bundles that the player may need next. The first one that is queued starts to download at once, whatever its priority is.
    /// </summary>
    public void RefreshPreloading()
    {
        if (userBeatmaps.Songs.Count == 0 || userBeatmaps.Data.totalPlayedCount == 0) return;
        hadPreloadedWithSongsOwnedBefore = true;
        // Usually all assets are shipped with the game, and there are no bundles.
        if (Config.AssetConfig.assetBundles.Length == 0) return;

        BeatmapTemplate[] owned = [.. userBeatmaps.Songs.Select(static ownedBeatmap => ownedBeatmap.template).OfType<BeatmapTemplate>()
            .Where(static beatmap => beatmap.Song != null)];
        var selected = frontendState.SelectedBeatmap;

        PreloadRecordBoxes();
        PreloadShop();
        if (selected?.Song is { } song)
        {
            EnsureSongArtworkAssetDownloadQueued(song, ARTWORK_FOR_SELECTED_DOWNLOAD_PRIORITY);
            EnsureSongPromoArtworkAssetDownloadQueued(song, SONG_UNLOCKED_PROMO_ARTWORK_DOWNLOAD_PRIORITY);
        }
        foreach (var beatmap in owned)
        {
            EnsureSongArtworkAssetDownloadQueued(beatmap.Song,
                beatmap.IsTutorial() ? ARTWORK_FOR_FTUE_SONG_PRIORITY : ARTWORK_FOR_UNLOCKED_DOWNLOAD_PRIORITY);
            EnsureSongPromoArtworkAssetDownloadQueued(beatmap.Song, SONG_UNLOCKED_PROMO_ARTWORK_DOWNLOAD_PRIORITY);
        }

        PreloadSound(selected, AUDIO_SELECTED_DOWNLOAD_PRIORITY);
        foreach (var beatmap in owned)
            PreloadSound(beatmap, beatmap.IsTutorial() ? AUDIO_FOR_FTUE_SONG_PRIORITY : AUDIO_UNLOCKED_DOWNLOAD_PRIORITY);

        RefreshSeasonGachaBoxPreloading(tryLookFutureSeason: true);
        PreloadEvents();
        PreloadThemedBoxes();
    }

    void PreloadRecordBoxes()
    {
        foreach (var beatmap in campaignSongsSystem.GetAllBeatmapsInUserRankEnumerable())
            EnsureSongArtworkAssetDownloadQueued(beatmap.Song, ARTWORK_FOR_LOCKED_DOWNLOAD_PRIORITY);
        foreach (var beatmap in campaignSongsSystem.GetNextRankUserCampaignBeatmapsEnumerable())
        {
            EnsureSongArtworkAssetDownloadQueued(beatmap.Song, ARTWORK_FOR_NEXT_BOX_DOWNLOAD_PRIORITY);
            if (!userBeatmaps.IsOwned(beatmap)) PreloadSound(beatmap, AUDIO_FOR_NEXT_BOX_DOWNLOAD_PRIORITY);
        }
    }

    void PreloadShop()
    {
        var limit = gameConfig.ShopSettings.PreviewsDownloadNumSongs;
        if (limit == 0) return;

        foreach (var item in shopSystem.GetCurrentShopItems())
        {
            var isFirst = true;
            foreach (var reward in item.GetPrecalculatedRewards()?.Rewards ?? [])
            {
                var beatmaps = reward switch
                {
                    FeaturedSongRewardTO featured => featured.BeatmapSelection?.beatmaps ?? [],
                    GachaBoxRewardTO box => (box.GachaBox?.beatmapSelection?.beatmapPool ?? [])
                        .Where(beatmap => beatmap != null && !userBeatmaps.IsOwned(beatmap)).Take(limit + 1),
                    BeatmapRewardTO { Beatmap: { } beatmap } => [beatmap],
                    _ => [],
                };

                var isForAll = reward is GachaBoxRewardTO;
                foreach (var beatmap in beatmaps)
                {
                    EnsureSongArtworkAssetDownloadQueued(beatmap?.Song,
                        isFirst ? ARTWORK_FOR_SHOP_PRIMARY_DOWNLOAD_PRIORITY : ARTWORK_FOR_SHOP_SECONDARY_DOWNLOAD_PRIORITY);
                    PreloadSound(beatmap, isFirst ? AUDIO_FOR_SHOP_PRIMARY_DOWNLOAD_PRIORITY : AUDIO_FOR_SHOP_SECONDARY_DOWNLOAD_PRIORITY);
                    isFirst &= isForAll;
                }

                if (reward is FeaturedSongRewardTO or GachaBoxRewardTO or BeatmapRewardTO) isFirst = false;
            }
        }
    }

    void RefreshSeasonGachaBoxPreloading(bool tryLookFutureSeason)
    {
        var now = userSeasons.ExecutionTimestampWithOffset;
        var current = userSeasons.FindSeasonAtTimeWithoutRequirementChecks(now);
        PreloadSeason(current);
        var lead = gameConfig.SeasonSettings.predownloadSongsBeforeSeasonStart;
        if (!tryLookFutureSeason || lead <= TimeSpan.Zero) return;
        if (userSeasons.FindSeasonAtTimeWithoutRequirementChecks(now + lead) is { } next && next != current) PreloadSeason(next);
    }

    // For seasons and events, the priorities of audio and covers are swapped on purpose. The screens of seasons and events show other
    // pictures first, so covers can be loaded after the audio.
    void PreloadSeason(LiveOpsSeasonTemplate? season)
    {
        foreach (var beatmap in season?.beatmaps ?? [])
            PreloadSongToWin(beatmap, AUDIO_FOR_SEASON_SONG_PRIORITY, ARTWORK_FOR_SEASON_SONG_PRIORITY);
    }

    void PreloadEvents()
    {
        foreach (var showdown in userLiveOpsEvents.ActiveEvents.OfType<LiveOpsLeaderboardEvent>())
        {
            foreach (var segment in showdown.Template.segments.Skip(showdown.GetSegmentIndexNow()))
                foreach (var set in segment.beatmaps)
                    PreloadSongToWin(set.beatmap, AUDIO_FOR_EVENT_SONG_PRIORITY, ARTWORK_FOR_EVENT_SONG_PRIORITY);
            foreach (var reward in (showdown.Template.gachaRewards?.uniqueTier?.rewards ?? []).OfType<BeatmapRewardTemplate>())
                PreloadSongToWin(reward.Beatmap, AUDIO_FOR_EVENT_REWARD_SONG_PRIORITY, ARTWORK_FOR_EVENT_SONG_PRIORITY);
        }
    }

    void PreloadSongToWin(BeatmapTemplate? beatmap, int artworkPriority, int audioPriority)
    {
        if (beatmap == null || !campaignSongsSystem.IsUserPlayable(beatmap) || userBeatmaps.IsOwned(beatmap)) return;
        EnsureSongArtworkAssetDownloadQueued(beatmap.Song, artworkPriority);
        EnsureSongAudioAssetDownloadQueued(beatmap.Song, audioPriority);
    }

    void PreloadThemedBoxes()
    {
        if (!featureFlags.ThemedBoxesEnabled) return;
        foreach (var box in themedBoxesShopSystem.GetShopItemsNow())
        {
            PreloadAssetIfNecessary(box.Template?.shopImage, SHOP_IMAGE_ACTIVE_BACKGROUND_PRIORITY);
            PreloadDecal(box.Template?.boxVisual, SHOP_IMAGE_ACTIVE_BACKGROUND_PRIORITY);
        }
        foreach (var visual in gameConfig.GachaBoxVisuals) PreloadDecal(visual, SHOP_IMAGE_FUTURE_BACKGROUND_PRIORITY);
    }

    void PreloadDecal(GachaBoxVisual? visual, int priority) =>
        PreloadAssetIfNecessary(visual.GetDecalVantorAsset(), priority);

    /// <summary>Preloads the song's audio, and its chart if that isn't part of the configuration.</summary>
    void PreloadSound(BeatmapTemplate? beatmap, int priority)
    {
        EnsureSongAudioAssetDownloadQueued(beatmap?.Song, priority);
        EnsureBeatmapAssetDownloadQueued(beatmap, priority);
    }

    // For other classes that know which assets will be needed

    public void EnsureSongArtworkAssetDownloadQueued(SongTemplate? song, int priority) =>
        PreloadAssetIfNecessary(song.GetCover(), priority);

    public void EnsureSongAudioAssetDownloadQueued(SongTemplate? song, int priority) => PreloadAssetIfNecessary(song?.audioAsset, priority);

    public void EnsureSongArtworkAssetDownloadQueued(uint songId, int priority) =>
        EnsureSongArtworkAssetDownloadQueued(Config.SongConfig.GetSongById(songId), priority);

    public void EnsureSongAudioAssetDownloadQueued(uint songId, int priority) =>
        EnsureSongAudioAssetDownloadQueued(Config.SongConfig.GetSongById(songId), priority);

    public void EnsureBeatmapAssetDownloadQueued(BeatmapTemplate? beatmap, int priority)
    {
        if (beatmap?.BeatmapVariantReference is not { } variant || !BeatmapDataAssetsLoader.IsDataInAssetBundle(variant)) return;
        if (variant.InteractionsAsset == null)
            Logger.WarnWithCode("SongAssets", ErrorCodes.BeatmapAssetBundle,
                $"Vantor asset for beatmap interaction not found {beatmap.id}: {beatmap.idLabel}");
        PreloadAssetIfNecessary(variant.InteractionsAsset, priority);
    }

    public void EnsureSongPromoArtworkAssetDownloadQueued(SongTemplate? song, int priority)
    {
        if (!featureFlags.ArtistPromoArtEnabled) return;
        foreach (var promo in song?.artist?.promoImages ?? []) PreloadAssetIfNecessary(promo.image, priority);
    }

    public void PreloadAssetIfNecessary(VantorAsset? asset, int priority)
    {
        if (asset?.bundle is { } bundle && !queue.IsAssetBundleOnDevice(bundle)) queue.LoadAssetBundle(bundle, priority);
    }
}
