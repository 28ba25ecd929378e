/*
 * Plays through the start of the game as a new player sees it: privacy notice, questions,
 * tutorial, choice of a song, the song, its results and the home screen. One test goes through all
 * of it once, and the other restarts the game at each stage to see where it resumes. StartOver and
 * PlayWell use a Bot for the notes and need the song's scene to be the current one, so they are
 * called once a song is opening. Taps go to the buttons of the screens that Await returns.
 */
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Results;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Play.Tests;

/// <summary>The first minutes of a new player, who only uses touches.</summary>
public sealed class FirstMinutesTests : OpenedGame
{
    [Fact]
    public void A_new_player_can_play_from_the_first_frame_to_the_second_song()
    {
        GameStart.Open();
        Tap(Await<GDPRPrivacyScreen>().GetAllInChildren<UIButton>()[^1]);

        var question = Await<IntroQuestionnaireDialog>().GetInChildren<QuestionnaireVisual>()!;
        Tap(question.GetAllInChildren<QuestionnaireAnswerElement>()[1].Get<UIButton>()!);
        Tap(question.Object.Find("Continue")!.Get<UIButton>()!);
        // The last question must be hidden before its dialog closes, like the other questions.
        Eventually.Await(() => !question || !question.Object.Active, Engine.Frame);
        Assert.True(question);

        LearnToPlay();
        var choice = Await<FtueSelectSongScreen>();
        var songs = choice.GetAllInChildren<FtueSelectSongElement>();
        // The three offers must be different songs. The last one is picked by hand, because Play
        // also works without a choice.
        Assert.Equal(3, songs.Select(song => song.GetInChildren<SongInfoElement>()!.DrawnSong).Distinct().Count());
        var chosen = songs[2].GetInChildren<SongInfoElement>()!.DrawnSong;
        Tap(songs[2].Get<UIButton>()!);
        Tap(choice.Object.Find("Play")!.Get<UIButton>()!);

        StartOver();
        PlayWell();
        var session = SessionContext.Current!.Container;
        // Exactly one song may count as played, although it was begun twice. It must be the chosen
        // one, at difficulty 1.
        var played = Assert.Single(session.Resolve<UserBeatmaps>()!.Songs, song => song.PlayedCount > 0);
        Assert.Equal((chosen, 1), (played.template!.Song, played.template.GetDifficulty()!.difficulty));

        var home = Await<PlaySongScreen>();
        Assert.Equal(chosen, home.GetInChildren<SongInfoElement>()!.DrawnSong);
        Assert.True(session.Resolve<UserCurrencies>()!.ActualStarCurrencyAmount > 0);
        // Popups and tutorials could cover the buttons that are tapped next, so they are cleared
        // first.
        CloseHomePopups();
        // A tap on the next song's cover selects that song.
        Tap(home.Object.Find("Song/Row/Next")!.GetInChildren<UIButton>()!);
        // Gives the covers time to move before the selected song is read.
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.NotEqual(chosen, home.GetInChildren<SongInfoElement>()!.DrawnSong);
        Tap(home.Object.Find("Play")!.Get<UIButton>()!);
        Await<RhythmGameIntroHUD>();
    }

    /// <summary>Closes popups and tutorials on the home screen until no more appear.</summary>
    static void CloseHomePopups()
    {
        KestrineAutoRunner player = new();
        // The clearer runs beside the wait below and deals with tutorials while frames advance.
        var looking = Routine.Start(player.FtueClearer());
        var popups = SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<HomePopups>()!;
        var quietFrames = 0;
        Eventually.Await(() =>
        {
            var isQuiet = !popups.IsShowing && !player.DealingWithFtue && !App.Resolve<InteractionLocker>()!.Locked;
            // One popup can follow another after a short gap, so a single quiet frame isn't
            // enough. If something appears after 40 quiet frames, the count starts again at 0.
            quietFrames = isQuiet ? quietFrames + 1 : 0;
            return quietFrames > 60;
        }, Engine.Frame);
        looking.Stop();
        player.Stop();
    }

    /// <summary>The game can be closed at any moment, or restarted after an error.</summary>
    [Fact]
    public void Tutorials_are_shown_after_each_restart_of_the_game_until_the_player_has_played_a_song()
    {
        Prefs.SetInt("privacyNoticeAccepted", 1);
        GameStart.Open();
        // Waits until the old screen is destroyed. Otherwise the next Await could find it again,
        // as the same type of screen often follows.
        void Restart(UIScreen left)
        {
            App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
            while (left) Engine.Frame();
        }

        Restart(Await<IntroQuestionnaireDialog>());
        var question = Await<IntroQuestionnaireDialog>();
        // Skipping the question is remembered, so the next restart leads to the tutorial.
        Tap(question.GetInChildren<QuestionnaireVisual>()!.Object.Find("Skip")!.Get<UIButton>()!);
        Restart(Await<InteractionTutorialDialog>());
        LearnToPlay();
        // Neither finishing the tutorial nor opening a song is enough to leave it out. It comes
        // back after a restart at the song choice and after one in the intro.
        Restart(Await<FtueSelectSongScreen>());
        LearnToPlay();
        Tap(Await<FtueSelectSongScreen>().Object.Find("Play")!.Get<UIButton>()!);
        Restart(Await<RhythmGameIntroHUD>());
        LearnToPlay();
        Tap(Await<FtueSelectSongScreen>().Object.Find("Play")!.Get<UIButton>()!);
        Await<RhythmGameIntroHUD>();
        PlayWell();
        // After a finished song, the restart leads straight to the home screen.
        Restart(Await<PlaySongScreen>());
        Await<PlaySongScreen>();
        for (var i = 0; i < 60; i++) Engine.Frame();
        // A lock that remained from an interrupted tutorial would keep the player from tapping
        // anything.
        Assert.Empty(App.Resolve<InteractionLocker>()!.Debug_GetLockIds);
        Assert.Null(Shown<FtueSelectSongScreen>());
    }

    /// <summary>Starts a song, and then restarts it from the pause menu.</summary>
    static void StartOver()
    {
        Await<RhythmGameIntroHUD>();
        var play = DiSceneContext.Current!.Container;
        Bot bot = new(play);
        // Plays until there is a score, so the restart happens in the middle of a song and not in
        // its intro.
        Eventually.Await(() => play.Resolve<GameScoring>()!.InteractionScore > 0, bot.PlayFrame);
        play.Resolve<GameController>()!.HandlePause();
        play.Resolve<RhythmGameHUD>()!.Object.GetAllInChildren<UIButton>().First(button => button.Name == "Restart").OnTapped();
        Tap(Await<RhythmGamePauseConfirmationScreen>().Object.GetAllInChildren<UIButton>().First(button => button.Name == "Yes"));
        // The same container serves the restarted song, so the controller can still be resolved
        // from it. The bot plays no frames here.
        Eventually.Await(() => play.Resolve<GameController>()!.CurrentState == GameControllerState.Playing, Engine.Frame);
    }

    /// <summary>Plays a whole song, and then closes its results.</summary>
    static void PlayWell()
    {
        Bot bot = new(DiSceneContext.Current!.Container);
        // Checks the limit of 400 s on the game's clock before each frame, so a song that hangs
        // fails the test instead of blocking it.
        for (var end = Time.Now + 400; Shown<SongResultsScreen>() == null; bot.PlayFrame())
            Assert.True(Time.Now < end, "The song never ended.");
        Tap(Await<SongResultsScreen>().GetAllInChildren<UIButton>().First(button => button.Name == "Continue"));
    }
}
