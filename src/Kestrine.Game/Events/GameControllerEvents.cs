namespace Kestrine.Game.Events;

/// <summary>The states of a play, from its loading to its results.</summary>
public enum GameControllerState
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

/// <summary>Sent after every change of state, when the new state has already been entered.</summary>
public readonly record struct GameControllerStateChangedEvent(GameControllerState NewState, GameControllerState PreviousState);

/// <summary>Sent when the player quits a play before its end.</summary>
public readonly record struct GameControllerAboutToQuitBeforeEnd(GameControllerState State);

/// <summary>Sent whenever a hit or miss has been counted.</summary>
public readonly record struct ScoreRecordedEvent(ScoreType ScoreType, float TimeFromPerfect)
{
    public enum ScoreTiming { exact, early, late }

    public ScoreTiming Timing => TimeFromPerfect switch
    {
        < 0 => ScoreTiming.early,
        > 0 => ScoreTiming.late,
        _ => ScoreTiming.exact,
    };
}
