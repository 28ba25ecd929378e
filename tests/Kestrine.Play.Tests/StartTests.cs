using System.Runtime.CompilerServices;
using Kestrine.Game.Alone;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Shell;

namespace Kestrine.Play.Tests;

/// <summary>The way from the first frame to the menus, and there again.</summary>
public sealed class StartTests : OpenedGame
{
    [Fact]
    public void The_first_start_asks_for_consent_and_a_restart_leads_back_to_the_menus()
    {
        GameStart.Open();
        var notice = Await<GDPRPrivacyScreen>();
        Assert.Null(Shown<PlaySongScreen>());
        Tap(notice.GetAllInChildren<UIButton>()[^1]);
        var home = LeaveQuestionsOut();
        Assert.True(notice.IsDestroyed);

        // Each request opens one popup, in this session and in the next one.
        for (var session = 0; session < 2; session++)
        {
            App.Resolve<Signal<ShowPopupWithButtonsEvent>>()!.Dispatch(new() { Title = "Hello", ButtonA = "OK" });
            Await<PopupScreen>();
            Assert.Single(App.Resolve<GameCanvas>()!.Screens.OfType<PopupScreen>());
            App.Resolve<LocalisationSystem>()!.SetNewLanguage("en");
            while (home) Engine.Frame();
            home = Await<PlaySongScreen>();
            Assert.Null(Shown<PopupScreen>());
            Assert.Null(Shown<GDPRPrivacyScreen>());
        }
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Empty(App.Resolve<InteractionLocker>()!.Debug_GetLockIds);
        Assert.True(home.CanClose());
    }

    [Fact]
    public void Before_the_first_session_the_back_key_closes_the_terms_and_agrees_to_nothing()
    {
        GameStart.Open();
        var notice = Await<GDPRPrivacyScreen>();
        App.Resolve<LegalTexts>()!.ShowTermsOfService();
        var terms = Await<InfoPopupDialog>();
        for (var press = 0; press < 3; press++)
        {
            Input.Inject(Key.Escape, true);
            Engine.Frame();
            Input.Inject(Key.Escape, false);
            for (var i = 0; i < 60; i++) Engine.Frame();
            Assert.True(terms.IsDestroyed);
            Assert.True(notice.CanClose());
        }
    }

    [Fact]
    public void The_notice_has_the_letters_of_the_players_language_before_any_session()
    {
        Vantor.Text.Font.Language = "ja";
        GameStart.Open();
        Await<GDPRPrivacyScreen>();
        Assert.Equal(Lang.Language, Vantor.Text.Font.Language);
        Assert.NotEmpty(Vantor.Text.Font.GlobalFallbacks);
    }

    /// <summary>A player who never saw the notice hasn't agreed to it.</summary>
    [Fact]
    public void A_notice_that_cannot_be_shown_is_not_accepted()
    {
        Config.GameConfig.UIConfig.Screens.GDPRPrivacyScreen = null;
        GameStart.Open();
        Await<IntroQuestionnaireDialog>();
        Assert.Equal(0, Prefs.GetInt("privacyNoticeAccepted"));
    }

    /// <summary>Otherwise there would be a black window, and only the terminal would tell why.</summary>
    [Theory]
    [InlineData("scenes/start")]
    [InlineData("screens/shell/game_canvas")]
    [InlineData("screens/menu/main_menu")]
    public void A_mistake_in_a_template_that_the_start_needs_ends_the_game_and_is_told(string template)
    {
        Assets.Add(new Misspelt($"templates/{template}.xml"));
        GameStart.Open();
        Eventually.Await(static () => Engine.IsQuitting, Engine.Frame);
        Assert.Equal($"templates/{template}.xml(2): there is no component \"FlowImag\".", GameStart.Mistake);
    }

    [Fact]
    public void A_mistake_in_another_template_does_not_keep_anybody_from_the_menus()
    {
        Assets.Add(new Misspelt("templates/currencies/coin.xml"));
        OpenMenus();
        Assert.False(Engine.IsQuitting);
        Assert.Null(GameStart.Mistake);
    }

    sealed class Misspelt(string template) : IAssetFiles
    {
        public bool Has(string path) => path == template;
        public byte[]? Read(string path) => Has(path) ? "<Template>\n  <FlowImag/>\n</Template>"u8.ToArray() : null;
    }

    [Fact]
    public void The_back_key_leads_out_of_the_menus_only_after_a_question()
    {
        var home = OpenMenus();
        var isAway = false;
        Engine.Paused += away => isAway = away;
        void Answer(int button)
        {
            Input.Inject(Key.Escape, true);
            Engine.Frame();
            Input.Inject(Key.Escape, false);
            var question = Await<PopupScreen>();
            Tap(question.GetAllInChildren<UIButton>()[button]);
            for (var i = 0; i < 60; i++) Engine.Frame();
            Assert.True(question.IsDestroyed);
        }

        Answer(1);
        Assert.Equal((true, false, false), (home.CanClose(), isAway, platform.HasQuit));
        // On phones, the game is minimised instead of closed. The feature flag for this comes with a new configuration.
        Config.GameConfigHandle.ForgetReferences();
        Config.GameConfig.FeatureFlags.AndroidBackButtonMinimises = new FeatureFlagGroup { matches = [new DeviceFilter()] };
        Answer(0);
        Assert.Equal((true, true, false), (home.CanClose(), isAway, platform.HasQuit));
        Assert.False(App.Resolve<InteractionLocker>()!.Locked);
        Config.GameConfig.FeatureFlags.AndroidBackButtonMinimises = null;
        Answer(0);
        Assert.True(platform.HasQuit);
    }

    static void PlayFirst(PlaySongScreen home)
    {
        var isOpen = false;
        App.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(
            changed => isOpen |= changed.NewState == GameControllerState.SongIntro);
        var song = home.GetInChildren<SongInfoElement>()!.DrawnSong!;
        Tap(home.Object.Find("Play")!.Get<UIButton>()!);
        Eventually.Await(() => isOpen, Engine.Frame);
        Assert.True(App.Resolve<MusicPlayer>()!.IsMusicPlaying(song));
    }

    [Fact]
    public void The_menus_wait_for_the_return_from_a_song()
    {
        var home = OpenMenus();
        int vsync = Time.VSync, frameRate = Time.TargetFrameRate;
        PlayFirst(home);
        Assert.Equal((AppStateType.RhythmGame, false), (App.Resolve<AppStateMonitor>()!.appState, home.CanClose()));
        var screens = App.Resolve<UIContainer>()!;
        var intro = screens.GetScreen<RhythmGameIntroHUD>();
        Assert.Same(DiSceneContext.Current!.Container.Resolve<RhythmGameIntroHUD>(), intro);

        SessionContext.Current!.Container.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
        Assert.Same(home, Await<PlaySongScreen>());
        Assert.Equal(1, home.Object.Get<CanvasGroup>()!.Alpha);
        Assert.True(intro!.IsDestroyed);
        Assert.Null(screens.GetScreenDef<RhythmGameIntroHUD>());
        Assert.Equal((vsync, frameRate), (Time.VSync, Time.TargetFrameRate));
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Empty(App.Resolve<InteractionLocker>()!.Debug_GetLockIds);
    }

    [Fact]
    public void A_song_that_cannot_be_played_leads_back_and_says_so()
    {
        OpenMenus();
        var empty = GameSetup.CreateSimple(
            new BeatmapTemplate { Song = Config.SongConfig.Songs[1], BeatmapVariantReference = new() }, null, null);
        SessionContext.Current!.Container.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(empty));
        var popup = Await<PopupScreen>();
        Assert.Contains(popup.GetAllInChildren<TamberText>(), text => text.Text == "This song has no notes yet.");
        Tap(popup.GetInChildren<UIButton>()!);
        Await<PlaySongScreen>();
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Empty(App.Resolve<InteractionLocker>()!.Debug_GetLockIds);
        Assert.False(App.Resolve<Kestrine.Game.UI.Loading.LoadingScreenController>()!.Showing);
    }

    [Fact]
    public void Of_sessions_that_are_begun_at_once_one_is_left()
    {
        GameStart.Begin();
        for (var i = 0; i < 3; i++)
        {
            App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
            for (var frame = 0; frame < i + 2; frame++) Engine.Frame();
        }
        Await<PlaySongScreen>();
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Single(App.Resolve<GameCanvas>()!.Screens.OfType<PlaySongScreen>(), screen => screen);
        Assert.Empty(App.Resolve<InteractionLocker>()!.Debug_GetLockIds);
    }

    [Fact]
    public void Each_session_is_announced_once_with_its_player()
    {
        Listener listener = new();
        GameStart.Services = listener;
        try
        {
            GameStart.Begin();
            Assert.Equal(1, listener.Announced);
            App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
            Await<PlaySongScreen>();
            Assert.Equal(2, listener.Announced);
        }
        finally
        {
            GameStart.Services = new LocalServices();
        }
    }

    sealed class Listener : LocalServices
    {
        public int Announced { get; private set; }

        public override void OnSessionBegun(DiContainer session) =>
            session.Resolve<Signal<ContinueWithSession_Event>>()!.Add(_ =>
            {
                Assert.NotNull(session.Resolve<IMorvicPlayerData>()!.Clide);
                Announced++;
            });
    }

    [Fact]
    public void A_restart_in_the_middle_of_a_song_leads_to_the_menus_too()
    {
        var left = OpenMenus();
        PlayFirst(left);
        for (var i = 0; i < 30; i++) Engine.Frame();
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        Assert.NotSame(left, Await<PlaySongScreen>());
        Assert.True(left.IsDestroyed);
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Empty(App.Resolve<InteractionLocker>()!.Debug_GetLockIds);
        Assert.Equal(AppStateType.Frontend, App.Resolve<AppStateMonitor>()!.appState);
    }

    [Fact]
    public void A_session_that_has_ended_is_garbage_collected()
    {
        var ended = EndSession();
        for (var i = 0; i < 60; i++) Engine.Frame();
        Await<PlaySongScreen>();
        // A finger remembers what it touched last, and an animation that runs out may hold something for a moment.
        Input.Inject(1, TouchPhase.Began, Vector2.One);
        Engine.Frame();
        Input.Inject(1, TouchPhase.Ended, Vector2.One);
        for (var i = 0; i < 20 && ended.IsAlive; i++)
        {
            for (var frame = 0; frame < 30; frame++) Engine.Frame();
            GC.Collect();
        }
        Assert.False(ended.IsAlive);
    }

    /// <summary>A method of its own, so that no local variable of the test keeps the session alive.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    WeakReference EndSession()
    {
        OpenMenus();
        WeakReference session = new(SessionContext.Current);
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        return session;
    }
}
