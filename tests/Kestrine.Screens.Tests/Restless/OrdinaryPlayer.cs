using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Play;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>Takes over from wherever the game is, goes home, and plays.</summary>
sealed class OrdinaryPlayer(HeldGame game)
{
    /// <summary>Seconds that nobody may press anything.</summary>
    const double LongestLock = 25;
    const int MostPresses = 40;

    /// <summary>Nothing moves, loads or waits for the player.</summary>
    static bool IsHome => !HeldGame.IsLocked && HeldGame.Scene<HomePopups>() is { IsShowing: false }
        && !HeldGame.App<GameCanvas>().ShowingDialogs && HeldGame.Screens.Any(static screen => screen is PlaySongScreen { State: ScreenState.Active })
        && !HeldGame.Screens.Any(static screen => screen is BaseTutorialPopupUi) && !HeldGame.Scene<FlyingCurrencies>()!.AnimatingCurrencies;

    /// <summary>Home has something to show, which isn't there yet.</summary>
    static bool IsNextThingComing => !HeldGame.App<GameCanvas>().ShowingDialogs && HeldGame.Scene<HomePopups>() is { IsShowing: true };

    /// <summary>By the back key, and by presses that buy nothing.</summary>
    public void GoHome()
    {
        game.LetGo();
        game.Note("home");
        AwaitInput();
        for (var presses = 0; !StaysHome(); presses++)
        {
            Assert.True(presses < MostPresses, $"There is no way home from {HeldGame.Place}");
            if (game.Comes(static () => !IsNextThingComing, LongestLock)) GoBack();
        }
        // Whoever comes home doesn't hang, however long the walk is.
        PatienceAttribute.Begin();
    }

    /// <summary>From home, and for some seconds.</summary>
    public void Play()
    {
        game.Note("play as usual");
        for (var presses = 0; HeldGame.Play is not { CurrentState: GameControllerState.SongIntro }; presses++)
        {
            Assert.True(presses < MostPresses, $"No song begins on {HeldGame.Place}");
            // Something may have to be read first.
            if (HeldGame.Play == null && (HeldGame.Screens.Any(Finger.IsInTheWay) ? Finger.FindExit() : FindPlay()) is { } button) Tap(button);
            game.Frames(10);
        }
        var play = HeldGame.Play!;
        game.PlayOn(new(DiSceneContext.Current!.Container), 8);
        Assert.True(play && play.SongTime > 2, $"The song stands still on {HeldGame.Place}");
    }

    /// <summary>A bubble may lie over it, which goes with the first press.</summary>
    public static UIButton? FindPlay() => SceneObject.FindAll<PlaySongScreen>().SelectMany(static home => home.GetAllInChildren<UIButton>())
        .FirstOrDefault(static button => button.Name == "Play");

    bool StaysHome() => !game.Comes(static () => !IsHome, 1);

    void AwaitInput() => Assert.True(game.Comes(static () => !HeldGame.IsLocked, LongestLock),
        $"{HeldGame.Place} stays locked by {string.Join(", ", HeldGame.App<InteractionLocker>().Debug_GetLockIds)}");

    void GoBack()
    {
        if (HeldGame.Play is { CurrentState: < GameControllerState.SongCompleteWaitingForResults } play
            && !HeldGame.Screens.Any(Finger.IsInTheWay)) Leave(play);
        else if (!Changes(Key.Escape) || IsAskedForEnd()) GoOn();
    }

    void Leave(GameController play)
    {
        // Nobody gets around their first song.
        if (HeldGame.Scene<GameSetup>()!.HideExitDuringIntro)
        {
            // Until they have said whether they are sure, nobody can press what lies beneath.
            if (HeldGame.Screens.Any(static screen => screen is RhythmGamePauseConfirmationScreen)) Changes(Key.Escape);
            play.OnResumeButtonPressed();
            // It rewinds first, and is paused until then.
            game.Comes(() => !play || play.CurrentState != GameControllerState.Paused, 5);
            game.NoteMore("to the song's end");
            game.PlayOn(new(DiSceneContext.Current!.Container), 400);
            game.LetGo();
            return;
        }
        // For the back key, a song only pauses, and goes on.
        if (FindWayOut() == null) game.Strike(Key.Escape);
        if (game.Comes(static () => FindWayOut() || HeldGame.Play == null, 3) && FindWayOut() is { } exit) Tap(exit);

        static UIButton? FindWayOut() => SceneObject.FindAll<UIButton>()
            .LastOrDefault(static button => button.Name is "Quit" or "Yes" && Finger.IsInReach(button));
    }

    /// <summary>There was nothing behind but the end of the game. The question goes again.</summary>
    bool IsAskedForEnd() => HeldGame.Screens.LastOrDefault() is PopupScreen && Changes(Key.Escape);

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

    /// <summary>What is on show.</summary>
    bool Changes(Key key)
    {
        var before = HeldGame.Screens.ToList();
        game.NoteMore($"{key}");
        game.Strike(key);
        game.Frames(5);
        AwaitInput();
        return !HeldGame.Screens.SequenceEqual(before);
    }
}
