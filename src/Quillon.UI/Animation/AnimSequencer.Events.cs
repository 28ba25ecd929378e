/*
 * Routes events by string tag through two static maps: one passes event data to handlers added by
 * Subscribe, the other tells sequencers how to play. A sequencer joins the second map in Listen
 * and leaves it in StopListening; an event reaches it through HandleSequenceEvent and
 * TriggerFromEvent. Triggers either call the listeners at once or go through Spread, which sets
 * one timer per listener. A tag without listeners is ignored.
 */
namespace Quillon.UI.Animation;

// Sequencers and listeners are registered under tags, so that any object can trigger them.
public abstract partial class AnimSequencer
{
    public readonly record struct EventData(AnimSequencer? Sequencer, AnimSequencerStep? Step, float Time);

    static readonly Dictionary<string, Action<EventData>?> InternalEventMap = [];
    protected static readonly Dictionary<string, Action<SequenceEventActions>?> SequenceEventMap = [];

    /// <summary>
    /// The static maps keep their handlers, and the objects behind them, across an engine reset
    /// unless they are emptied here.
    /// </summary>
    static AnimSequencer() => Engine.Resetting += static () =>
    {
        InternalEventMap.Clear();
        SequenceEventMap.Clear();
    };

    public static void TriggerEvent(string eventTag, EventData data) => InternalEventMap.GetValueOrDefault(eventTag)?.Invoke(data);
    public static void TriggerEvent(string eventTag, SequenceEventActions action) =>
        SequenceEventMap.GetValueOrDefault(eventTag)?.Invoke(action);

    /// <summary>Calls the tag's listeners one after another, this many seconds apart.</summary>
    public static void TriggerEventWithInterval(string eventTag, float interval, EventData data) =>
        Spread(InternalEventMap, eventTag, interval, data);
    public static void TriggerEventWithInterval(string eventTag, float interval, SequenceEventActions action) =>
        Spread(SequenceEventMap, eventTag, interval, action);

    /// <summary>Calls the tag's listeners one after another, spread evenly over a duration in seconds.</summary>
    public static void TriggerEventOverDuration(string eventTag, float duration, EventData data) =>
        Spread(InternalEventMap, eventTag, duration / Count(InternalEventMap, eventTag), data);
    public static void TriggerEventOverDuration(string eventTag, float duration, SequenceEventActions action) =>
        Spread(SequenceEventMap, eventTag, duration / Count(SequenceEventMap, eventTag), action);

    /// <summary>
    /// Returns at least 1, so that callers can divide a duration by it even if the tag has no
    /// listeners.
    /// </summary>
    static int Count<T>(Dictionary<string, Action<T>?> map, string eventTag) =>
        Math.Max(map.GetValueOrDefault(eventTag)?.GetInvocationList().Length ?? 0, 1);

    /// <summary>
    /// Three listeners over 1.5 seconds get an interval of 0.5 and are called after 0, 0.5 and 1
    /// seconds, so the last comes one interval before the end. The list is taken now, so handlers
    /// added later are left out; a null delegate counts as an empty list.
    /// </summary>
    static void Spread<T>(Dictionary<string, Action<T>?> map, string eventTag, float interval, T value)
    {
        var k = 0;
        foreach (var listener in Delegate.EnumerateInvocationList(map.GetValueOrDefault(eventTag)))
            OnTimer(k++ * interval, () => listener(value));
    }

    /// <summary>Calls the callback after this many seconds of real time. It is never called during this method.</summary>
    public static Tween? OnTimer(float duration, Action? callback) => callback is null ? null : Tweens.Delay(duration, callback);

    public static SequencerSubscriptionToken Subscribe(string eventTag, Action<EventData>? handler)
    {
        if (handler is null || string.IsNullOrEmpty(eventTag)) return default;
        // Adding creates a new delegate, which must be stored back. A handler that is subscribed
        // twice is called twice, and needs two calls of Unsubscribe.
        InternalEventMap[eventTag] = InternalEventMap.GetValueOrDefault(eventTag) + handler;
        return new(eventTag, handler);
    }

    public static void Unsubscribe(string? eventTag, Action<EventData>? handler)
    {
        // Removing the last handler leaves the tag in the map with a null value, so readers must
        // allow for null.
        if (eventTag is not null && InternalEventMap.TryGetValue(eventTag, out var handlers))
            InternalEventMap[eventTag] = handlers - handler;
    }

    /// <summary>Plays a sequencer in the way that an event requests.</summary>
    public static void TriggerFromEvent(AnimSequencer sequencer, SequenceEventActions eventAction, float speed)
    {
        switch (eventAction)
        {
            case SequenceEventActions.PlayFromStart: sequencer.PlayFromStart(speed); break;
            case SequenceEventActions.PlayFromEnd: sequencer.PlayFromEnd(speed); break;
            case SequenceEventActions.PlayForward: sequencer.PlayForward(speed); break;
            case SequenceEventActions.PlayBackwards: sequencer.PlayBackwards(speed); break;
        }
    }

    void HandleSequenceEvent(SequenceEventActions eventAction) => TriggerFromEvent(this, eventAction, 1);

    private protected void Listen()
    {
        var tag = Settings.EventTag;
        if (tag.Length > 0) SequenceEventMap[tag] = SequenceEventMap.GetValueOrDefault(tag) + HandleSequenceEvent;
    }

    private protected void StopListening()
    {
        var tag = Settings.EventTag;
        if (tag.Length > 0) SequenceEventMap[tag] = SequenceEventMap.GetValueOrDefault(tag) - HandleSequenceEvent;
    }
}
