namespace Kestrine.Game.Events;

/// <summary>
/// Sent once in each session, as soon as its context exists and the player's profile is loaded, before any of its screens is created.
/// </summary>
public readonly record struct ContinueWithSession_Event;
public readonly record struct InitialiseVideoAdsWithoutConsentEvent(Action OnComplete);
public readonly record struct SessionFinished_Event;
public readonly record struct RestartForHYIDChange_Event;
public readonly record struct DeleteAccount_Event;
public readonly record struct ContextEnabledEvent;
public readonly record struct ContextDisabledEvent;
/// <summary>Sent when a loading stage has begun or ended. For a play, its beatmap and id are given.</summary>
public readonly record struct Performance_AppStateChangedEvent(
    Performance_AppStateChangedEvent.Stage CurrentStage, BeatmapTemplate? Beatmap = null, string? PlayId = null)
{
    public enum Stage
    {
        LoadingIntoSession,
        LoadedIntoSession,
        LoadingIntoMainMenu,
        LoadedIntoMainMenu,
        LoadingIntoRhythmGame,
        LoadedIntoRhythmGame,
        LoadingIntoFTUESongSelect,
        LoadedIntoFTUESongSelect,
    }
}
