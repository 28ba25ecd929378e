namespace Kestrine.Rules.LiveOps;

/// <summary>The rules of one kind of event, for one running event.</summary>
public interface ILiveOpsEventTypeHandler
{
    void Setup(IBaseLiveOpsEvent liveOpsEvent);
    void SessionStarted();
    /// <summary>The event has just been added to the profile: its record is empty.</summary>
    void EventStarted();
    /// <summary>The last chance to give what is still due.</summary>
    void EventEnded();
    /// <summary>Whatever is played while the event runs.</summary>
    void OnAnySongStarted(SongStartedData data);
    void OnAnySongEnded(SongCompletedData data);
    /// <summary>The event's own plays. It may refuse one that begins, and is asked before anything else changes.</summary>
    MorvicResult OnSongForEventStarted(SongStartedData data);
    MorvicResult OnSongForEventEnded(SongCompletedData data);
    void OnSongForEventTimedOut(BeatmapTemplate? beatmap);
    /// <summary>Gives what an ad for the event was watched for, such as another turn.</summary>
    /// <returns>The transaction with the reward, or null if there was none.</returns>
    Transaction? Cmd_VideoAdWatched(VideoAdInProgressTO ad);
}

/// <summary>Keeps nothing of its own: all state is in the event's record.</summary>
public abstract class BaseLiveOpsEventTypeHandler<TEventTemplate, TEventData, TEvent> : ILiveOpsEventTypeHandler
    where TEventTemplate : BaseLiveOpsEventTemplate where TEventData : BaseLiveOpsEventTO
    where TEvent : BaseLiveOpsEvent<TEventTemplate, TEventData>
{
    public TEvent Event { get; private set; } = null!;
    protected TEventTemplate Template => Event.Template;
    protected TEventData EventData => Event.Data;

    public void Setup(IBaseLiveOpsEvent liveOpsEvent) => Event = (TEvent)liveOpsEvent;

    public virtual void SessionStarted() { }
    public virtual void EventStarted() { }
    public abstract void EventEnded();
    public virtual void OnAnySongStarted(SongStartedData data) { }
    public virtual void OnAnySongEnded(SongCompletedData data) { }
    public abstract MorvicResult OnSongForEventStarted(SongStartedData data);
    public abstract MorvicResult OnSongForEventEnded(SongCompletedData data);
    public virtual void OnSongForEventTimedOut(BeatmapTemplate? beatmap) { }
    public abstract Transaction? Cmd_VideoAdWatched(VideoAdInProgressTO ad);
}
