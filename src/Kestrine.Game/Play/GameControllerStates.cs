namespace Kestrine.Game.Play;

public sealed partial class GameController
{
    public enum StateType
    {
        Initialising = 0,
        TutorialPopups = 1,
        SongIntro = 2,
        WaitingForStart = 3,
        Playing = 4,
        Paused = 5,
        WaitingForInputOnInteractions = 6,
        Failed = 7,
        RewindForMiss = 8,
        SongCompleteWaitingForResults = 9,
        Results = 10,
        CompleteTimeToQuit = 11,
        Retrying = 12,
    }
}

/// <summary>Fired after every change, once the new state's entry work is done.</summary>
public readonly record struct GameControllerStateChangedEvent(GameController.StateType NewState, GameController.StateType PreviousState);

/// <summary>The player quits a play before its end.</summary>
public readonly record struct GameControllerAboutToQuitBeforeEnd(GameController.StateType State);
