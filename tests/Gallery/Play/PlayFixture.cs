/*
 * Loads baked configurations into one shared Root and binds services that work on them. The
 * constructor loads the basic ones; FindSkin and BindRulesTo add more to the same Root when
 * called. BindTo gives a container the services of a play, and BindRulesTo adds those of the
 * rules. The fixture itself tells the feature flags about the device.
 */
using Kestrine.Rules.Execution;
using Kestrine.Rules.Features;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Play;
using Kestrine.Rules.Session;
using Kestrine.Rules.Songs;
using Quillon.Serialisation;
using Vantor;

namespace Gallery.Play;

/// <summary>
/// The game's own configuration and songs, and the services that all parts of a play need. There is no player and no sound.
/// </summary>
public sealed class PlayFixture : IDeviceFilterInfoProvider
{
    public readonly TesselRoot Root = new();
    public readonly GameSetup Setup = new();
    public readonly ConfigHandle<GameConfig> ConfigHandle;
    public readonly SongConfig Songs;

    public PlayFixture()
    {
        ConfigHandle = Load<GameConfig>();
        Load<AssetsConfig>();
        Load<AudioConfig>();
        Load<BeatmapsConfig>();
        Songs = Load<SongConfig>().Data;
    }

    /// <summary>
    /// Within this class, the name Config means this property and not the static class that other
    /// scenes use.
    /// </summary>
    public GameConfig Config => ConfigHandle.Data;

    /// <summary>
    /// Loads the skins again on each call, and throws if none has the label.
    /// </summary>
    public LiveOpsTrackSkinTemplate FindSkin(string label) =>
        Load<LiveOpsTrackSkinConfig>().Data.LiveOpsTrackSkins.First(skin => skin.idLabel == label);

    ConfigHandle<T> Load<T>() where T : TesselDatabase, new()
    {
        ConfigHandle<T> handle = new(Root, new TesselRoot());
        // The type's name is also the file's name. The namespace is spelled out because
        // ConfigHandle alone means the field here.
        handle.Set(Quillon.Serialisation.ConfigHandle.Load<T>(Assets.ReadFile($"baked/{typeof(T).Name}.bytes")!, Root).Data);
        return handle;
    }

    public void BindTo(DiContainer container)
    {
        container.Bind<IDiUpdater>().From<DiVantorBehaviour>();
        container.Bind<GameConfig>().FromInstance(Config);
        container.Bind<DeviceSettings>().FromInstance(new DeviceSettings());
        container.Bind<KestrineFeatureScaling>().Lazy();
        container.Bind<AudioInfoSystem>().FromInstance(new AudioInfoSystem());
        container.Bind<AudioInfoDataProvider>().Lazy();
        container.Bind<DeviceProfile>().Lazy();
        container.Bind<AppContextFeatureFlags>().FromInstance(new AppContextFeatureFlags(ConfigHandle));
        container.Bind<FeatureFlags>().FromInstance(new FeatureFlags(Config.Config, Config.FeatureFlags, this));
        container.Bind<BeatmapInstance>().Lazy();
        container.Bind<GradingSystem>().Lazy();
        container.Bind<GameSetup>().FromInstance(Setup);
        container.BindNotesAndScoring();
    }

    /// <summary>Binds the rules' services for a player who has nothing yet. Services that are already bound stay.</summary>
    public void BindRulesTo(DiContainer container)
    {
        // These are loaded only for their effect on Root, on which the profile below is built;
        // their handles aren't needed.
        Load<LiveOpsBundleConfig>();
        Load<LiveOpsEventConfig>();
        Load<LiveOpsDeeplinkRewardConfig>();
        Load<LiveOpsSeasonConfig>();
        Load<LiveOpsCallingCardsConfig>();
        Load<LiveOpsProfileIconConfig>();
        Load<LiveOpsTrackSkinConfig>();
        Load<LiveOpsEmojiConfig>();
        MorvicContext rules = new(new MorvicGameSetup(new(), new MorvicSystemTime()), new MyProfileTO(Root), null);
        rules.Time.ExecutionTimestamp = DateTime.UtcNow;
        // Bindings already in the container win over the rules' own, so a scene that replaces a
        // service has to bind it before this call.
        container.LinkBindingsFrom(
            MorvicBindoryBridge.AddDiToContext(rules, new StubExternalLogicInstaller("test")).Container,
            DiLinkBindingConflictStrategy.KeepOriginal);
    }

    /// <summary>
    /// Fixed answers, so that what the feature flags learn about the device doesn't depend on the
    /// machine that draws the scene.
    /// </summary>
    Platform IDeviceFilterInfoProvider.DevicePlatform => Platform.ANDROID;
    string IDeviceFilterInfoProvider.EnvironmentName => "prod";
    string IDeviceFilterInfoProvider.CountryCode => "GB";
}
