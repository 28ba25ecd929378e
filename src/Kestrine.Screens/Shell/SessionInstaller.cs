/*
 * Fills the container of a session in stages: signals, configuration and the services from
 * LocalServices come first, then the types that menus and plays share, then whatever the features
 * add, and finally the screens and the commands that move between menus and songs. Code elsewhere,
 * such as StartupSession_Command, reaches these objects by resolving them from the session's
 * container. Some stages resolve objects while the container is still being filled, so moving a
 * line can change what they find.
 */
using Kestrine.Game.Alone;
using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;
using Kestrine.Game.Delivery.Files;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.News;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shell;

/// <summary>Installs everything that exists as long as a player's session, including all its plays.</summary>
public sealed class SessionInstaller : DiVantorInstaller, IMultipleInjectable
{
    public override void InstallTo(DiVantorContainer container)
    {
        Logger.Info("Installing Session Bindings");
        container.Bind<IDiUpdater>().And<IDiLateUpdater>().From<DiVantorBehaviour>();
        container.Bind<Signal<PauseResumeOrRestartEvent>>();
        // PlayerSession.Continue resolves this signal without a null check, so no session could
        // get past its start without this binding.
        container.BindSignal<ContinueWithSession_Event>();
        // A restart dispatches this before it destroys the session's object. It skips a missing
        // signal silently, so without this line listeners would never learn of the end.
        container.Bind<Signal<SessionFinished_Event>>();
        container.BindSignal<TrackAppViewSessionEvent>();
        container.Bind<Signal<ExitingGameEvent>>();

        BindConfiguration(container);
        // LocalServices has to be resolvable already, since the exclamation mark only silences the
        // compiler and a null would throw here.
        container.Resolve<LocalServices>()!.BindSession(container);
        container.BindTutorials();
        container.BindSessionAttribution();

        container.Bind<GameSessionLoggingUpdater>();
        container.Bind<ContextHolder>();
        container.Bind<VantorFactory>();
        container.BindPooling("SleptPooledObjects-SessionBound");
        container.Bind<StreamingSessionUtils>();
        container.Bind<StorageInfo>();
        container.Bind<OnDeviceTextureCompression>();
        container.Bind<SessionTrackSkinAssetLoader>();
        container.Bind<AppMusicSelector>();
        container.Bind<GameAssetPreloader>();
        container.Bind<BeatmapInstanceSetupCreator>();
        container.Bind<BeatmapDataAssetsLoader>();
        container.Bind<BeatmapInstance>();
        // The order matters: the song's time has to be updated before touches are judged by it in the same frame.
        container.Bind<BeatmapPlayer>().And<iBeatmapPlayer>();
        container.BindFromFactory<iInputControllerImplementation, InputControllerFactory>();
        container.Bind<InputController>();
        container.Bind<LoadingScreenControllerSessionContext>();
        container.Bind<UserRoostersClient>();
        container.BindSignal<RoosterSeenDateChanged>();
        container.Bind<DeluxeBeatmapsClient>();
        container.Bind<HardGatesClient>();
        container.BindSignal<NewsContentChanged>();
        container.Bind<LiveopsNewsRoosters>();
        container.Bind<LiveopsNewsFeedContentStoryUtils>();
        container.Bind<LiveopsNewsController>();
        container.Bind<ITamberURLHandler>().From<TamberURLHandler>();

        // The list of features must be resolvable by now. A feature that resolves something inside
        // BindSession can rely only on earlier bindings, including those of features before it in
        // the list.
        foreach (var feature in container.Resolve<IReadOnlyList<Feature>>()!) feature.BindSession(container);
        // Bound after the features, since it evaluates conditions immediately, and keeps the results for the whole session.
        container.Bind<CampaignFeaturesClientSystem>();
        container.Bind<ContextScreens>().From<SessionContextScreens>();
        // Dispatching the signal runs the command. StartupSession_Command opens the menus this way
        // once tutorials and unclaimed rewards are done.
        container.BindCommand<Signal<GotoMainMenu_Event>, GotoMainMenu_Command, GotoMainMenu_Event>();
        container.BindCommand<Signal<GotoRhythmGame_Event>, GotoRhythmGame_Command, GotoRhythmGame_Event>();
    }

    /// <summary>Binds the configuration, which can't change during a session. Most of it is read only when it is first needed.</summary>
    static void BindConfiguration(DiContainer container)
    {
        // The feed is read during installation, unlike the others, whose lambdas read Config when
        // they are called.
        container.Bind<NewsFeed>().FromInstance(Config.NewsFeed);
        container.Bind<LangConfig>().FromMethod(static _ => Config.LangConfig).Lazy();
        container.Bind<AudioConfig>().FromMethod(static _ => Config.AudioConfig).Lazy();
        container.Bind<AssetsConfig>().FromMethod(static _ => Config.AssetConfig).Lazy();
        container.Bind<BeatmapsConfig>().FromMethod(static _ => Config.BeatmapsConfig).Lazy();
        container.Bind<LeaderboardsConfig>().FromMethod(static _ => Config.GameConfig.leaderboardsConfig).Lazy();
    }
}
