namespace Kestrine.Rules.LiveOps;

/// <summary>The rules of one kind of event.</summary>
public interface ILiveOpsEventTypeHandler
{
    /// <summary>Whatever is played while the event runs.</summary>
    void OnAnySongStarted(SongStartedData data);
    void OnAnySongEnded(SongCompletedData data);
    /// <summary>The event's own plays. It may refuse one that begins, and is asked before anything else changes.</summary>
    MorvicResult OnSongForEventStarted(SongStartedData data);
    MorvicResult OnSongForEventEnded(SongCompletedData data);
    void OnSongForEventTimedOut(BeatmapTemplate? beatmap);
    /// <summary>Gives what an ad for the event was watched for, such as another turn.</summary>
    /// <returns>What was paid, if anything was.</returns>
    Transaction? Cmd_VideoAdWatched(VideoAdInProgressTO ad);
}
