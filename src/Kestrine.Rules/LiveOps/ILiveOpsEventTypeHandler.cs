namespace Kestrine.Rules.LiveOps;

/// <summary>The rules of one kind of event, for one running event.</summary>
public interface ILiveOpsEventTypeHandler
{
    void Setup(IBaseLiveOpsEvent liveOpsEvent);
    void SessionStarted();
    /// <summary>Called when the event has just been added to the profile, with an empty record.</summary>
    void EventStarted();
    /// <summary>Called when the event ends, to give rewards that the player hasn't claimed.</summary>
    void EventEnded();
    /// <summary>Called for every play while the event runs, whether or not it is for the event.</summary>
    void OnAnySongStarted(SongStartedData data);
    void OnAnySongEnded(SongCompletedData data);
    /// <summary>Called when a play for the event starts, before anything else changes. The event may refuse the play.</summary>
    MorvicResult OnSongForEventStarted(SongStartedData data);
    MorvicResult OnSongForEventEnded(SongCompletedData data);
    void OnSongForEventTimedOut(BeatmapTemplate? beatmap);
    /// <summary>Gives the player the benefit of an ad that they watched for the event, such as another attempt.</summary>
    /// <returns>The transaction with the reward, or null if there was none.</returns>
    Transaction? Cmd_VideoAdWatched(VideoAdInProgressTO ad);
}

/// <summary>The base class of handlers. They have no state of their own: it is all in the event's record.</summary>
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
