/*
 * Makes the running game fail in different places and checks when the error popup appears and what
 * happens to the session. The tests start the game through OpenMenus or GameStart.Open, cause an
 * error, and advance frames until a screen shows up. Usually the popup replaces the session, but
 * it waits for the privacy notice, for a song and for its results, unless these can't end. Other
 * tests cover errors that are only logged, saved reports, and the stored activity that reveals a
 * crash.
 */
using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Home;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Results;
using Kestrine.Screens.Shell;

namespace Kestrine.Play.Tests;

/// <summary>After any error, the player must see a popup, and then get a new session.</summary>
public sealed class ErrorTests : OpenedGame
{
    /// <summary>
    /// The first step succeeds, so the exception is thrown when the routine is resumed and not when
    /// it begins.
    /// </summary>
    static IEnumerator Fail()
    {
        yield return null;
        throw new InvalidOperationException("A routine fails.");
    }

    /// <summary>
    /// Keeps throwing for as long as its screen exists, which shows that repeated errors lead to a
    /// single popup.
    /// </summary>
    sealed class FailingPart : Component
    {
        protected override void OnUpdate() => throw new InvalidOperationException("A part of a screen fails, in every frame.");
    }

    /// <summary>
    /// Nothing keeps the task, so its exception is noticed only when the garbage collector
    /// finalises it.
    /// </summary>
    static void FailInBackground() => Task.Run(static () => throw new InvalidOperationException("A task that nobody awaits fails."));

    [Fact]
    public void Each_error_shows_a_message_and_then_starts_a_new_session()
    {
        var home = OpenMenus();
        Quillon.Hosting.Logging.VantorLogHandler.Install();
        // Covers a routine, a component, a task and a command. The second action reads the
        // variable when it runs, so it uses the home screen of the newest session.
        foreach (var fail in (Action[])
            [() => Routine.Start(Fail()), () => home.Object.Add<FailingPart>(), FailInBackground,
                () => SessionContext.Current!.Container.Resolve<Game.Commands.IMorvicClient>()!.Execute(
                    new SetSelectedSong_MorvicAudit(Config.Root))])
        {
            var session = SessionContext.Current;
            // Running the action inside a routine keeps an exception that is thrown at once from
            // ending the test itself.
            Routine.Start(Once(fail));
            for (var i = 0; i < 30 && !session!.IsDestroyed; i++)
            {
                Engine.Frame();
                // Collecting in each frame brings up the error of the abandoned task. The other
                // errors don't need it. The loop ends as soon as the session is gone, or after 30
                // frames.
                GC.Collect();
                GC.WaitForPendingFinalizers();
            }
            var popup = Await<ErrorPopupScreen>();
            Assert.True(session!.IsDestroyed);
            Assert.Contains(popup.GetAllInChildren<TamberText>(), static text => text.Text.StartsWith("Something went wrong"));
            Tap(popup.GetInChildren<UIButton>()!);
            // The next round must begin in the new session, so the new home screen is kept. No
            // second popup may follow the first.
            home = Await<PlaySongScreen>();
            Assert.Null(Shown<ErrorPopupScreen>());
        }
        Quillon.Hosting.Logging.VantorLogHandler.Uninstall();
    }

    [Fact]
    public void The_first_session_does_not_begin_while_an_earlier_error_is_shown()
    {
        Prefs.SetInt("privacyNoticeAccepted", 1);
        GameStart.Open();
        // Waits for the loading screen, so the error occurs after the app exists but before there
        // is a session.
        Eventually.Await(static () => AppContext.Exists && App.Resolve<Game.UI.Loading.LoadingScreenController>()!.Showing, Engine.Frame);
        App.Resolve<ErrorHandling>()!.Throw(new(1203, "The band is late."));
        var popup = Await<ErrorPopupScreen>();
        // Leaves the popup open for 300 frames, in which a start that didn't wait for it would
        // create a session.
        for (var i = 0; i < 300; i++) Engine.Frame();
        Assert.False(SessionContext.Current);
        Tap(popup.GetInChildren<UIButton>()!);
        LeaveQuestionsOut();
        Assert.Null(Shown<ErrorPopupScreen>());
    }

    [Fact]
    public void Errors_are_shown_after_the_privacy_notice_unless_the_notice_is_broken()
    {
        GameStart.Open();
        var notice = Await<GDPRPrivacyScreen>();
        // The restart and the error both arrive while the notice is open. After 600 frames it must
        // still be the same notice, and not a new copy.
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        App.Resolve<ErrorHandling>()!.Throw(new(1203, "The band is late."));
        for (var i = 0; i < 600; i++) Engine.Frame();
        Assert.Same(notice, Shown<GDPRPrivacyScreen>());
        // Without active buttons the player can't answer the notice, so waiting for it would block
        // the error for ever.
        foreach (var button in notice.GetAllInChildren<UIButton>()) button.Object.Active = false;
        Tap(Await<ErrorPopupScreen>().GetInChildren<UIButton>()!);
        LeaveQuestionsOut();
    }

    [Fact]
    public void An_error_that_is_only_logged_does_not_end_the_session()
    {
        var home = OpenMenus();
        // With the handler installed, the logged error takes the same way as in the test above
        // that ends sessions, which is what makes this check meaningful.
        Quillon.Hosting.Logging.VantorLogHandler.Install();
        Logger.Error(3200, "A rule met something odd, and went on.");
        for (var i = 0; i < 30; i++) Engine.Frame();
        Assert.False(home.IsDestroyed);
        Quillon.Hosting.Logging.VantorLogHandler.Uninstall();
    }

    /// <summary>
    /// While the game runs, it stores its current activity. If an activity is still stored at the next start, the game reports a crash.
    /// </summary>
    [Fact]
    public void Crash_detection_is_off_while_the_game_is_minimised_and_after_it_has_quit()
    {
        static string Left() => Prefs.GetString("crashDetection_activityName");

        OpenMenus();
        Assert.Equal("LoadedIntoMainMenu", Left());
        platform.Send(new(Vantor.Platforms.PlatformEventKind.Minimised, 0));
        Engine.Frame();
        Assert.Equal("", Left());
        platform.Send(new(Vantor.Platforms.PlatformEventKind.Restored, 0));
        Engine.Frame();
        // Stores a new activity after the game is restored. Otherwise the value might still be
        // empty from minimising, and the last assertion would prove nothing about quitting.
        App.Resolve<Signal<Game.Events.Performance_AppStateChangedEvent>>()!.Dispatch(
            new(Game.Events.Performance_AppStateChangedEvent.Stage.LoadingIntoSession));
        Assert.Equal("LoadingIntoSession", Left());
        Engine.Quit();
        Engine.Frame();
        Assert.Equal("", Left());
    }

    [Fact]
    public void The_player_can_save_a_report_of_an_error()
    {
        OpenMenus();
        var errors = App.Resolve<ErrorHandling>()!;
        errors.Throw(new(1203, "The band is late."));
        var popup = Await<ErrorPopupScreen>();
        Assert.Contains(popup.GetAllInChildren<TamberText>(), static text => text.Text == "The band is late.");
        // The second button saves a report, while the first one, used in the other tests, closes
        // the popup.
        Tap(popup.GetAllInChildren<UIButton>()[1]);
        Tap(Await<PopupScreen>().GetInChildren<UIButton>()!);
        // The report's folder can't be opened in a test, so its path is copied instead.
        Eventually.Await(static () => Clipboard.Text != "", Engine.Frame);
        Tap(Await<PopupScreen>().GetInChildren<UIButton>()!);
        Await<PlaySongScreen>();
        // There must be one report only, and the copied path must be the folder that contains it.
        // The empty queue at the end shows that the error won't be shown again.
        var message = Assert.Single(Directory.GetFiles(Game.App.BugReport.Folder, "Message.txt", SearchOption.AllDirectories));
        Assert.Equal(Path.GetDirectoryName(message), Clipboard.Text);
        Assert.Contains("The band is late.", File.ReadAllText(message));
        Assert.Null(errors.QueuedIncident);
    }

    /// <summary>
    /// As an iterator, it runs the action when the routine is stepped and not when the method is
    /// called.
    /// </summary>
    static IEnumerator Once(Action action)
    {
        action();
        yield break;
    }

    /// <summary>
    /// Returns when the song's intro has begun and the loading screen is gone. It listens before it
    /// asks for the song, so the change can't be missed. Afterwards the current scene context is
    /// the one of the song and no longer the one of the menu.
    /// </summary>
    static void BeginSong()
    {
        var isPlaying = false;
        App.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(
            changed => isPlaying |= changed.NewState == GameControllerState.SongIntro);
        DiSceneContext.Current!.Container.Resolve<PlaySongScreenController>()!.TryPlaySong();
        while (!isPlaying || App.Resolve<Game.UI.Loading.LoadingScreenController>()!.Showing) Engine.Frame();
    }

    [Fact]
    public void An_error_that_keeps_the_song_from_ending_is_shown_at_once()
    {
        OpenMenus();
        BeginSong();
        // The two keys stand in for both thumbs, which the intro needs before the song starts.
        Input.Inject(Key.A, true);
        Input.Inject(Key.D, true);
        var play = DiSceneContext.Current!.Container;
        Eventually.Await(() => play.Resolve<GameController>()!.CurrentState == GameControllerState.Playing, Engine.Frame);
        // A null among the notes makes the controller's work on them fail, so the song can't reach
        // its end. Waiting for the results would hide the error for good.
        play.Resolve<GameInteractionController>()!.Interactions.Add(null!);
        Tap(Await<ErrorPopupScreen>().GetInChildren<UIButton>()!);
        Await<PlaySongScreen>();
    }

    [Fact]
    public void An_error_during_a_song_is_shown_only_after_the_results()
    {
        OpenMenus();
        var session = SessionContext.Current!;
        BeginSong();
        Routine.Start(Fail());
        // In 1200 frames the popup would have appeared if the song didn't hold it back.
        for (var i = 0; i < 1200; i++) Engine.Frame();
        Assert.False(session.IsDestroyed);
        // Ends the song early. The error mustn't interrupt the results either.
        var controller = DiSceneContext.Current!.Container.Resolve<GameController>()!;
        controller.GoStraightToResults();
        var results = Await<SongResultsScreen>();
        for (var i = 0; i < 600; i++) Engine.Frame();
        Assert.False(session.IsDestroyed);
        // Leaving the results is what releases the error. The results belong to the old session,
        // so they are destroyed when the popup is closed.
        session.Container.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
        Tap(Await<ErrorPopupScreen>().GetInChildren<UIButton>()!);
        Await<PlaySongScreen>();
        Assert.True(results.IsDestroyed);
    }
}
