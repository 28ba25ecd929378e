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

/// <summary>The start of the game up to the menus, and how players return to the menus later.</summary>
public sealed class StartTests : OpenedGame
{
    [Fact]
    public void The_game_asks_for_consent_at_its_first_start_but_not_after_a_restart()
    {
        GameStart.Open();
        var notice = Await<GDPRPrivacyScreen>();
        Assert.Null(Shown<PlaySongScreen>());
        Tap(notice.GetAllInChildren<UIButton>()[^1]);
        var home = LeaveQuestionsOut();
        Assert.True(notice.IsDestroyed);

        // Each request opens one popup, both in this session and in the next one.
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
    public void The_back_key_closes_the_terms_of_service_but_not_the_privacy_notice()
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
    public void The_privacy_notice_uses_the_fonts_for_the_players_language()
    {
        Vantor.Text.Font.Language = "ja";
        GameStart.Open();
        Await<GDPRPrivacyScreen>();
        Assert.Equal(Lang.Language, Vantor.Text.Font.Language);
        Assert.NotEmpty(Vantor.Text.Font.GlobalFallbacks);
    }

    /// <summary>Players who haven't seen the privacy notice can't have agreed to it.</summary>
    [Fact]
    public void The_privacy_notice_does_not_count_as_accepted_if_it_cannot_be_shown()
    {
        Config.GameConfig.UIConfig.Screens.GDPRPrivacyScreen = null;
        GameStart.Open();
        Await<IntroQuestionnaireDialog>();
        Assert.Equal(0, Prefs.GetInt("privacyNoticeAccepted"));
    }

    /// <summary>
    /// Without an error message, the player would see a black window, and the reason would only be printed to the terminal.
    /// </summary>
    [Theory]
    [InlineData("scenes/start")]
    [InlineData("screens/shell/game_canvas")]
    [InlineData("screens/menu/main_menu")]
    public void The_game_quits_with_a_message_if_a_template_that_it_needs_at_the_start_is_invalid(string template)
    {
        Assets.Add(new Misspelt($"templates/{template}.xml"));
        GameStart.Open();
        Eventually.Await(static () => Engine.IsQuitting, Engine.Frame);
        Assert.Equal($"templates/{template}.xml(2): there is no component \"FlowImag\".", GameStart.Mistake);
    }

    [Fact]
    public void Players_reach_the_menus_even_if_a_template_that_is_not_needed_yet_is_invalid()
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
    public void The_back_key_asks_for_confirmation_before_it_leaves_the_menus()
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
        // On phones, the game is minimised instead of closed. The feature flag for this is part of the configuration.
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
    public void The_home_screen_is_kept_during_a_song_and_shown_again_afterwards()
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
    public void A_message_is_shown_in_the_menus_if_a_song_has_no_notes()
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
    public void Only_one_session_remains_if_several_are_started_at_the_same_time()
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
    public void Each_session_signals_its_start_once_after_the_player_has_an_id()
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
    public void A_restart_of_the_game_during_a_song_leads_to_the_menus()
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
        // Objects of the ended session may still be referenced: the last touched one by its finger, others by running animations. So this
        // touches something else, and waits until the animations have ended.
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

    /// <summary>This is a separate method, so that no local variable of the test keeps the session in memory.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    WeakReference EndSession()
    {
        OpenMenus();
        WeakReference session = new(SessionContext.Current);
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        return session;
    }
}
