using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Accounts;
using Kestrine.Screens.Play;
using Vantor.Sound;
using ErrorCodes = Kestrine.Rules.Execution.ErrorCodes;

namespace Kestrine.Screens.Shell;

/// <summary>Starts the game, from the first frame until the player can do something.</summary>
public static class GameStart
{
    const string PrivacyNoticeAcceptedKey = "privacyNoticeAccepted";

    const string FirstScene = "scenes/start";

    static Routine? opening;

    /// <summary>The services that the game needs from outside, such as a server. The program sets them before anything starts.</summary>
    public static LocalServices Services { get; set; } = new();

    /// <summary>
    /// The error in a template that the start needs, with its place. The game quits then, since there would only be a black window.
    /// </summary>
    public static string? Mistake { get; private set; }

    /// <summary>Whether the game is still opening, which ends with a session start.</summary>
    public static bool IsUnderWay => opening is { IsDone: false };

    /// <summary>Prepares the first scene on another thread while the window opens.</summary>
    public static void ReadAhead() => Task.Factory.StartNew(static () =>
    {
        GameTemplates.Register();
        Vantor.Templates.ReadAhead.Begin(FirstScene);
        // The first look at the local time reads the time zone from the disk.
        _ = DateTime.Now;
    }, TaskCreationOptions.LongRunning);

    /// <summary>Shows the company's logo, the title, the privacy notice unless it was accepted before, and then the menus.</summary>
    public static void Open() => opening = Routine.Start(OpenCoroutine());

    /// <summary>Stops the opening. For callers that start a session in its place.</summary>
    public static void StopOpening() => opening?.Stop();

    static IEnumerator OpenCoroutine()
    {
        AndroidPasswordLockFixer.FixIssue(ErrorCodes.AndroidLockFix);
        if (AppProfile.IsMarketingBuild) WipeSave();
        Quillon.UI.Shading.GlobalShaderDefines.SetupDefault();
        Prepare();
        DiContainer? app;
        LoadingScreenController loading;
        LoadingScreen? title = null;
        if (Try(static () => Template.Need(FirstScene).Instantiate()) is not { } logoScene) yield break;
        try
        {
            var logo = logoScene.GetInChildren<CompanyLogoScreen>()!;
            // The window has its first picture before the services keep the thread busy.
            yield return WaitForDrawing.Instance;
            yield return null;
            var playing = Routine.Start(logo.Play());
            // Each of these steps has its own frame: a frame counts as a third of a second at most, so a long one would keep the logo on
            // show for longer.
            if (Config.GameConfig.UIConfig.Screens.LoadingScreenTitle is { } picture) Vantor.Templates.ReadAhead.Begin(picture.id);
            yield return null;
            app = Try(BeginServices);
            if (app is null) yield break;
            var audio = app.Resolve<KestrineAudioState>()!;
            audio.CompanyLogoBegin();
            if (logo.WaitSecsBeforeLoadingAtLogo > 0) yield return new WaitSeconds(logo.WaitSecsBeforeLoadingAtLogo);
            yield return app.Resolve<LocalisedFonts>()!.Initialise(Lang.Language);
            // The title screen is loaded while the logo is on show.
            loading = app.Resolve<LoadingScreenController>()!;
            yield return loading.GetLoadingScreenForShowing(
                LoadingScreenType.LoadingTitle, LoadingScreenDataProvider.Default, null, screen => title = screen);
            ReadMenusAhead(app);
            Routine.Start(PreloadAssets(app.Resolve<AssetPreloader>()!));
            yield return playing;
            audio.CompanyLogoEnd();
            Logger.Info("Welcome to Kestrine " + AppConfig.AppVersion);

            audio.LoadingTitleBegin();
            // Nothing is downloaded before the player has accepted the privacy notice.
            if (!NeedsPrivacyNotice(app)) app.Resolve<LoadingScreenLiveOpsController>()!.RefreshScreens();
            if (title) title.SetLoadingTipsVisibility(false, 0);
            yield return loading.ShowCoroutine(LoadingScreenType.LoadingTitle);
        }
        finally { logoScene.Destroy(); }
        yield return ShowPrivacyNoticeIfRequired(app);
        if (title) title.SetLoadingTipsVisibility(true, 0.5f);
        app.Resolve<Signal<StartupSession_Event>>()!.Dispatch(default);
        // Frees the title's large pictures as soon as the menus are there.
        loading.RemoveAndDestroyLoadingScreen(LoadingScreenType.LoadingTitle);
    }

    /// <summary>
    /// Loads the menus' templates while the logo is on show, since the other threads are idle then. Each one that is missing later costs at
    /// least a frame, in which the whole title is drawn.
    /// </summary>
    static void ReadMenusAhead(DiContainer app)
    {
        app.Resolve<FontFallbackHandler>()!.ReadAhead();
        var factory = app.Resolve<VantorFactory>()!;
        var features = app.Resolve<IReadOnlyList<Feature>>()!;
        var config = Config.GameConfig;
        var loading = config.UIConfig.LoadingScreens;

        // In the order in which they are needed.
        VantorAsset?[] templates =
        [
            loading.Default, loading.RhythmGame, loading.IntroQuestionnaire,
            .. new SessionContextScreens(factory, Config.GameConfigHandle, features).MadeWithContext,
            .. new FrontendContextScreens(factory, Config.GameConfigHandle, features).MadeWithContext,
            .. config.FlyingCurrencies.SelectMany(static flock => (VantorAsset?[])[flock.prefab, flock.ElementPrefab]),
            .. config.GachaBoxVisualAssets.Select(static box => box.prefab),
        ];

        // Without these templates, there is no home screen, and the game can't start.
        string?[] home =
        [
            config.UIConfig.Screens.PlaySongScreen?.id, config.UIConfig.Screens.MainMenu?.id, config.UIConfig.MiscUI.CurrencyHUD?.id,
        ];

        foreach (var id in templates.OfType<VantorAsset>().Where(static template => template.bundle is null)
            .Select(static template => template.id).Distinct())
        {
            Vantor.Templates.ReadAhead.Begin(id);
            Assets.LoadAsync<Template>(id, template =>
            {
                if (!template && home.Contains(id)) EndWith(Template.FindMistake(id));
            });
        }
    }

    /// <summary>Runs a step of the start. Returns null, and quits the game, if a template that the step needs has a mistake.</summary>
    static T? Try<T>(Func<T> step) where T : class
    {
        try { return step(); }
        catch (TemplateException mistake)
        {
            EndWith(mistake);
            return null;
        }
    }

    static void EndWith(TemplateException? mistake)
    {
        if (mistake is null) return;
        Mistake ??= mistake.Message;
        Engine.Quit();
    }

    /// <summary>Deletes the player's progress, since films of the game show it as new players see it.</summary>
    static void WipeSave()
    {
        AppProfile.WipeOfflineSave(AppConfig.AppStartupType.Marketing);
        VeskorProvider.ClearVeskor();
    }

    static bool NeedsPrivacyNotice(DiContainer app) => app.Resolve<IPrefsStorage>()!.GetInt(PrivacyNoticeAcceptedKey, 0) == 0;

    /// <summary>Loads assets that will be needed later. Nothing waits for them.</summary>
    static IEnumerator PreloadAssets(AssetPreloader preloader)
    {
        foreach (var asset in Config.AudioConfig.Settings?.bootupPreloadAssets ?? [])
        {
            if (asset == null) continue;
            // A reference doesn't say what kind of thing it means.
            yield return Assets.Has<SoundBank>(asset.id) ? preloader.LoadAsset<SoundBank>(asset)
                : Assets.Has<Sprite>(asset.id) ? preloader.LoadAsset<Sprite>(asset)
                : preloader.LoadAsset(asset);
        }
    }

    static IEnumerator ShowPrivacyNoticeIfRequired(DiContainer app)
    {
        if (!NeedsPrivacyNotice(app)) yield break;

        // The fallback fonts usually come with the session. Without them, the notice may show boxes instead of letters.
        yield return app.Resolve<FontFallbackHandler>()!.SetupFallbackFonts();

        bool isOpen = true, isAccepted = false;
        GDPRPrivacyScreen? shown = null;
        // On the title's own layer, since that covers all others.
        var layer = app.Resolve<GameCanvas>()!.TransitionLayer;
        app.Resolve<VantorFactory>()!.InstantiateUIScreen<GDPRPrivacyScreen>(
            Config.GameConfig.UIConfig.Screens.GDPRPrivacyScreen, layer, notice =>
        {
            isOpen = shown = notice;
            if (!notice) return;
            notice.Closed = () =>
            {
                isOpen = false;
                isAccepted = true;
            };
            notice.AcceptsItself = AppConfig.AppStartup
                is AppConfig.AppStartupType.AutoPlay or AppConfig.AppStartupType.Performance or AppConfig.AppStartupType.Marketing;
            notice.Enter();
        });

        try
        {
            while (isOpen) yield return null;
        }
        finally
        {
            // A restart leaves this layer as it is.
            if (shown) shown.Object.Destroy();
        }

        // The notice couldn't be shown. The next start tries again.
        if (!isAccepted) yield break;
        var prefs = app.Resolve<IPrefsStorage>()!;
        prefs.SetInt(PrivacyNoticeAcceptedKey, 1);
        prefs.Save();
        app.Resolve<LoadingScreenLiveOpsController>()!.RefreshScreens();
    }

    /// <summary>Begins a session that goes straight into a song. The name may also be that of one of its charts.</summary>
    public static void PlaySong(string name) => Routine.Start(Begin(session => PlaySong(session, name)));

    static void PlaySong(DiContainer session, string name)
    {
        BeatmapTemplate? beatmap = Config.SongConfig.Beatmaps.FirstOrDefault(beatmap => beatmap.idLabel == name)
            ?? Config.SongConfig.Beatmaps.Where(beatmap => beatmap.Song?.idLabel == name)
                // A chart that the player owns is preferred.
                .OrderByDescending(session.Resolve<UserBeatmaps>()!.IsOwned).FirstOrDefault();
        if (beatmap == null)
        {
            var known = string.Join(", ", Config.SongConfig.Beatmaps.Select(static beatmap => beatmap.idLabel));
            Logger.Warn($"There is no song called \"{name}\". There are: {known}");
            session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
            return;
        }

        // Home shows the song afterwards, as after any other play.
        if (session.Resolve<UserBeatmaps>()!.IsOwned(beatmap))
            session.Resolve<IMorvicClient>()!.Execute(new SetSelectedSong_MorvicAudit(beatmap.Root)
            {
                song = beatmap, songSelectionSourceType = SongSelectSourceType.SongCollection,
            });

        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(session.Resolve<PlaySetups>()!.Create(beatmap)));
    }

    /// <summary>Begins a session without showing any screen. Requires that the profile is on this device.</summary>
    public static DiContainer Begin()
    {
        DiContainer? begun = null;
        Routine.Start(Begin(session => begun = session));
        return begun ?? throw new InvalidOperationException("The profile has to lie on this device");
    }

    /// <summary>
    /// Like <see cref="Begin()"/>, but the profile may also be on a server. If that fails, the game goes on in the menus, and the callback
    /// isn't called.
    /// </summary>
    public static IEnumerator Begin(Action<DiContainer> callback)
    {
        Prepare();
        if (Try(BeginServices) is not { } app) yield break;
        if (PlayerSession.Connect(app) is { } connecting) yield return connecting;
        PlayerSession.Begin(app, context =>
        {
            PlayerSession.Continue(context.Container);
            PlayerSession.StartOutsideServices(context.Container);
            PlayerSession.SyncNameIfNeeded(context.Container);
            PlayerSession.GiveFirstSongs(context.Container.Resolve<MorvicGameClient>()!);
            callback(context.Container);
        });
    }

    /// <summary>Must be called before the first template is loaded, and before the configuration is first read.</summary>
    static void Prepare()
    {
        Mistake = null;
        // Without a server, the game uses the configuration that it came with, even if a newer one was downloaded before.
        ConfigFiles.CacheFolder = AppProfile.MocksOnline ? "" : Path.Combine(Engine.Platform.DataFolder, "config", AppConfig.EndPointName);
        GameTemplates.Register();
    }

    static DiContainer BeginServices()
    {
        SystemHeap.KeepApart();
        ServerTime.Instance = VantorEngineServerTime.Create();
        TamberLang.Init(Config.LangConfig, new VantorPlayerPrefsStorage());
        DiContainer app = AppContext.Instance.Container;
        AppInstaller.StartServices(app);
        return app;
    }
}
