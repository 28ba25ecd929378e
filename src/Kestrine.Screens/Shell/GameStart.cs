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

/// <summary>Starts the game: everything from the first frame to the moment when the player can do something.</summary>
public static class GameStart
{
    const string PrivacyNoticeAcceptedKey = "privacyNoticeAccepted";

    const string FirstScene = "scenes/start";

    static Routine? opening;

    /// <summary>
    /// The services that connect the game to servers. The default ones need no server. The program can replace them before the game starts.
    /// </summary>
    public static LocalServices Services { get; set; } = new();

    /// <summary>
    /// The error in a template that the start needs, with its position in the file. If there is one, the game quits, since it would only
    /// show a black window.
    /// </summary>
    public static string? Mistake { get; private set; }

    /// <summary>Whether the game is still opening. The opening ends with the start of a session.</summary>
    public static bool IsUnderWay => opening is { IsDone: false };

    /// <summary>Loads the first scene on another thread while the window opens.</summary>
    public static void ReadAhead() => Task.Factory.StartNew(static () =>
    {
        GameTemplates.Register();
        Vantor.Templates.ReadAhead.Begin(FirstScene);
        // The first use of local time reads the time zone from the disk, so this happens here, too.
        _ = DateTime.Now;
    }, TaskCreationOptions.LongRunning);

    /// <summary>Shows the company's logo, the title, the privacy notice if it hasn't been accepted yet, and then the menus.</summary>
    public static void Open() => opening = Routine.Start(OpenCoroutine());

    /// <summary>Stops the opening. For callers that start a session themselves.</summary>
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
            // The window has to show its first picture before the services block the thread.
            yield return WaitForDrawing.Instance;
            yield return null;
            var playing = Routine.Start(logo.Play());
            // Each of these steps gets a frame of its own. A frame counts as a third of a second at most, so if several steps shared one,
            // the logo would be shown for longer.
            if (Config.GameConfig.UIConfig.Screens.LoadingScreenTitle is { } picture) Vantor.Templates.ReadAhead.Begin(picture.id);
            yield return null;
            app = Try(BeginServices);
            if (app is null) yield break;
            var audio = app.Resolve<KestrineAudioState>()!;
            audio.CompanyLogoBegin();
            if (logo.WaitSecsBeforeLoadingAtLogo > 0) yield return new WaitSeconds(logo.WaitSecsBeforeLoadingAtLogo);
            yield return app.Resolve<LocalisedFonts>()!.Initialise(Lang.Language);
            // The title screen is loaded while the logo is shown.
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
        // Releases the title's large pictures as soon as the menus are open.
        loading.RemoveAndDestroyLoadingScreen(LoadingScreenType.LoadingTitle);
    }

    /// <summary>
    /// Loads the templates of the menus while the logo is shown, since the other threads have nothing to do then. Each template that isn't
    /// loaded by the time it is needed delays the menus by at least a frame.
    /// </summary>
    static void ReadMenusAhead(DiContainer app)
    {
        app.Resolve<FontFallbackHandler>()!.ReadAhead();
        var factory = app.Resolve<VantorFactory>()!;
        var features = app.Resolve<IReadOnlyList<Feature>>()!;
        var config = Config.GameConfig;
        var loading = config.UIConfig.LoadingScreens;

        // The templates are listed in the order in which they are needed.
        VantorAsset?[] templates =
        [
            loading.Default, loading.RhythmGame, loading.IntroQuestionnaire,
            .. new SessionContextScreens(factory, Config.GameConfigHandle, features).MadeWithContext,
            .. new FrontendContextScreens(factory, Config.GameConfigHandle, features).MadeWithContext,
            .. config.FlyingCurrencies.SelectMany(static flock => (VantorAsset?[])[flock.prefab, flock.ElementPrefab]),
            .. config.GachaBoxVisualAssets.Select(static box => box.prefab),
        ];

        // Without these templates there is no home screen, so the game can't start.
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

    /// <summary>Runs a step of the start. If a template that the step needs contains an error, returns null and quits the game.</summary>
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

    /// <summary>Deletes the player's progress, since marketing films show the game as new players see it.</summary>
    static void WipeSave()
    {
        AppProfile.WipeOfflineSave(AppConfig.AppStartupType.Marketing);
        VeskorProvider.ClearVeskor();
    }

    static bool NeedsPrivacyNotice(DiContainer app) => app.Resolve<IPrefsStorage>()!.GetInt(PrivacyNoticeAcceptedKey, 0) == 0;

    /// <summary>Loads assets that will be needed later. The start doesn't wait for them.</summary>
    static IEnumerator PreloadAssets(AssetPreloader preloader)
    {
        foreach (var asset in Config.AudioConfig.Settings?.bootupPreloadAssets ?? [])
        {
            if (asset == null) continue;
            // The reference doesn't contain the type of the asset.
            yield return Assets.Has<SoundBank>(asset.id) ? preloader.LoadAsset<SoundBank>(asset)
                : Assets.Has<Sprite>(asset.id) ? preloader.LoadAsset<Sprite>(asset)
                : preloader.LoadAsset(asset);
        }
    }

    static IEnumerator ShowPrivacyNoticeIfRequired(DiContainer app)
    {
        if (!NeedsPrivacyNotice(app)) yield break;

        // The fallback fonts are usually loaded with the session. Without them, the notice might show boxes instead of letters.
        yield return app.Resolve<FontFallbackHandler>()!.SetupFallbackFonts();

        bool isOpen = true, isAccepted = false;
        GDPRPrivacyScreen? shown = null;
        // The notice uses the same layer as the title. This layer covers all others.
        var layer = app.Resolve<GameCanvas>()!.TransitionLayer;
        app.Resolve<VantorFactory>()!.InstantiateUIScreen<GDPRPrivacyScreen>(
            Config.GameConfig.UIConfig.Screens.GDPRPrivacyScreen, layer, notice =>
        {
            isOpen = notice;
            shown = notice;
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
            // A restart of the session may stop this routine, and doesn't clear the notice's layer. So the notice is removed here in any
            // case.
            if (shown) shown.Object.Destroy();
        }

        // The notice counts as not accepted only if it couldn't be shown. Then the game tries again at its next start.
        if (!isAccepted) yield break;
        var prefs = app.Resolve<IPrefsStorage>()!;
        prefs.SetInt(PrivacyNoticeAcceptedKey, 1);
        prefs.Save();
        app.Resolve<LoadingScreenLiveOpsController>()!.RefreshScreens();
    }

    /// <summary>Starts a session that goes straight into a song. The name is that of a song or of one of its charts.</summary>
    public static void PlaySong(string name) => Routine.Start(Begin(session => PlaySong(session, name)));

    static void PlaySong(DiContainer session, string name)
    {
        BeatmapTemplate? beatmap = Config.SongConfig.Beatmaps.FirstOrDefault(beatmap => beatmap.idLabel == name)
            ?? Config.SongConfig.Beatmaps.Where(beatmap => beatmap.Song?.idLabel == name)
                // Charts that the player owns are preferred.
                .OrderByDescending(session.Resolve<UserBeatmaps>()!.IsOwned).FirstOrDefault();
        if (beatmap == null)
        {
            var known = string.Join(", ", Config.SongConfig.Beatmaps.Select(static beatmap => beatmap.idLabel));
            Logger.Warn($"There is no song called \"{name}\". There are: {known}");
            session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
            return;
        }

        // After the play, the home screen shows this song, as usual.
        if (session.Resolve<UserBeatmaps>()!.IsOwned(beatmap))
            session.Resolve<IMorvicClient>()!.Execute(new SetSelectedSong_MorvicAudit(beatmap.Root)
            {
                song = beatmap, songSelectionSourceType = SongSelectSourceType.SongCollection,
            });

        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(session.Resolve<PlaySetups>()!.Create(beatmap)));
    }

    /// <summary>Starts a session without showing a screen. The player's profile has to be on this device.</summary>
    public static DiContainer Begin()
    {
        DiContainer? begun = null;
        Routine.Start(Begin(session => begun = session));
        return begun ?? throw new InvalidOperationException("The profile has to lie on this device");
    }

    /// <summary>
    /// Starts a session without showing a screen. The player's profile may also be on a server. If the start fails, the game continues in
    /// the menus, and the callback isn't called.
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

    /// <summary>Prepares templates and configuration. Must be called before either of them is first used.</summary>
    static void Prepare()
    {
        Mistake = null;
        // Without a server, the game uses the configuration that it was shipped with, even if it has downloaded a newer one before.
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
