using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Play;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>A player who takes over the game in any state, returns to home and plays a song.</summary>
sealed class OrdinaryPlayer(SeededGame game)
{
    /// <summary>The most seconds for which the player's input may be locked.</summary>
    const double LongestLock = 25;
    const int MostPresses = 40;

    /// <summary>Whether home is open, and nothing moves, loads or waits for the player.</summary>
    static bool IsHome => !SeededGame.IsLocked && SeededGame.Scene<HomePopups>() is { IsShowing: false }
        && !SeededGame.App<GameCanvas>().ShowingDialogs
        && SeededGame.Screens.Any(static screen => screen is PlaySongScreen { State: ScreenState.Active })
        && !SeededGame.Screens.Any(static screen => screen is BaseTutorialPopupUi)
        && !SeededGame.Scene<FlyingCurrencies>()!.AnimatingCurrencies;

    /// <summary>Whether home is about to show a further dialog.</summary>
    static bool IsNextThingComing => !SeededGame.App<GameCanvas>().ShowingDialogs && SeededGame.Scene<HomePopups>() is { IsShowing: true };

    /// <summary>Returns to home with the back key, and with presses that buy nothing.</summary>
    public void GoHome()
    {
        game.LetGo();
        game.Note("home");
        AwaitInput();
        for (var presses = 0; !StaysHome(); presses++)
        {
            Assert.True(presses < MostPresses, $"There is no way home from {SeededGame.Place}");
            if (game.Comes(static () => !IsNextThingComing, LongestLock)) GoBack();
        }
        // Restarts the test's time limit. A game that has returned to home doesn't hang, however long the test runs in total.
        HangTimeoutAttribute.Begin();
    }

    /// <summary>Starts a song from home, and plays it for some seconds.</summary>
    public void Play()
    {
        game.Note("play as usual");
        for (var presses = 0; SeededGame.Play is not { CurrentState: GameControllerState.SongIntro }; presses++)
        {
            Assert.True(presses < MostPresses, $"No song begins on {SeededGame.Place}");
            // A message may have to be closed first.
            if (SeededGame.Play == null && (SeededGame.Screens.Any(Finger.IsInTheWay) ? Finger.FindExit() : FindPlay()) is { } button)
                Tap(button);
            game.Frames(10);
        }
        var play = SeededGame.Play!;
        game.PlayOn(new(DiSceneContext.Current!.Container), 8);
        Assert.True(play && play.SongTime > 2, $"The song stands still on {SeededGame.Place}");
    }

    /// <summary>Returns home's play button. A tutorial bubble may cover the button, and closes with the first press.</summary>
    public static UIButton? FindPlay() => SceneObject.FindAll<PlaySongScreen>().SelectMany(static home => home.GetAllInChildren<UIButton>())
        .FirstOrDefault(static button => button.Name == "Play");

    bool StaysHome() => !game.Comes(static () => !IsHome, 1);

    void AwaitInput() => Assert.True(game.Comes(static () => !SeededGame.IsLocked, LongestLock),
        $"{SeededGame.Place} stays locked by {string.Join(", ", SeededGame.App<InteractionLocker>().Debug_GetLockIds)}");

    void GoBack()
    {
        if (SeededGame.Play is { CurrentState: < GameControllerState.SongCompleteWaitingForResults } play
            && !SeededGame.Screens.Any(Finger.IsInTheWay)) Leave(play);
        else if (!Changes(Key.Escape) || IsAskedForEnd()) GoOn();
    }

    void Leave(GameController play)
    {
        // A player's first song can't be left.
        if (SeededGame.Scene<GameSetup>()!.HideExitDuringIntro)
        {
            // The question whether the player is sure blocks the buttons below it, so this closes it.
            if (SeededGame.Screens.Any(static screen => screen is RhythmGamePauseConfirmationScreen)) Changes(Key.Escape);
            play.OnResumeButtonPressed();
            // The song first rewinds, and stays paused meanwhile.
            game.Comes(() => !play || play.CurrentState != GameControllerState.Paused, 5);
            game.NoteMore("to the song's end");
            game.PlayOn(new(DiSceneContext.Current!.Container), 400);
            game.LetGo();
            return;
        }
        // The back key can't leave a song: it only pauses or resumes it.
        if (FindWayOut() == null) game.Strike(Key.Escape);
        if (game.Comes(static () => FindWayOut() || SeededGame.Play == null, 3) && FindWayOut() is { } exit) Tap(exit);

        static UIButton? FindWayOut() => SceneObject.FindAll<UIButton>()
            .LastOrDefault(static button => button.Name is "Quit" or "Yes" && Finger.IsInReach(button));
    }

    /// <summary>Whether the back key has opened the question whether to end the game. If so, the question is closed again.</summary>
    bool IsAskedForEnd() => SeededGame.Screens.LastOrDefault() is PopupScreen && Changes(Key.Escape);

    void GoOn()
    {
        if (Finger.FindExit() is { } exit) Tap(exit);
        else Changes(Key.Enter);
    }

    void Tap(UIButton button)
    {
        game.NoteMore(button.Name);
        game.Tap(Finger.MiddleOf(button));
        game.Frame();
        AwaitInput();
    }

    /// <summary>Presses a key, and returns whether other screens are open afterwards.</summary>
    bool Changes(Key key)
    {
        var before = SeededGame.Screens.ToList();
        game.NoteMore($"{key}");
        game.Strike(key);
        game.Frames(5);
        AwaitInput();
        return !SeededGame.Screens.SequenceEqual(before);
    }
}
