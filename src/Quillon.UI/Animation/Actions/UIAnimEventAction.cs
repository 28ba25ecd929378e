namespace Quillon.UI.Animation.Actions;

/// <summary>Notifies listeners when the sequence reaches this step.</summary>
public sealed class UIAnimEventAction : UIAnimAction
{
    /// <summary>Determines which listeners are called, and when.</summary>
    public enum EventStyles
    {
        /// <summary>Calls all listeners to the event's name in the same frame.</summary>
        CustomStringEvent,
        /// <summary>Calls the listeners to the event's name one after another, at fixed intervals.</summary>
        CustomStringEventWithInterval,
        /// <summary>Calls the listeners to the event's name one after another, spread over the step's duration.</summary>
        CustomStringEventOverDuration,
        /// <summary>Calls only the listeners of this action.</summary>
        CustomTargetEvent,
    }

    [Authored] public EventStyles EventStyle;
    [Authored] public string CustomEventName = "";
    [Authored] public float InvocationInterval;

    public EventList<AnimSequencer.EventData> Event { get; } = new();

    public override void Cache(ObjectActionMap resetMap) { }
    public override void Prepare(ObjectActionMap preparationMap) { }
    public override void Perform(float time, TweenSequence sequence) => InsertCallback(time, sequence, Raise);

    void Raise()
    {
        if (!Enum.IsDefined(EventStyle)) throw new ArgumentOutOfRangeException(nameof(EventStyle), EventStyle, null);
        var data = new AnimSequencer.EventData(Sequencer, Step, Sequencer != null ? Sequencer.Time : 0);
        if (EventStyle == EventStyles.CustomTargetEvent) Event.Invoke(data);
        else if (CustomEventName.Length == 0) return;
        else if (EventStyle == EventStyles.CustomStringEvent) AnimSequencer.TriggerEvent(CustomEventName, data);
        else if (EventStyle == EventStyles.CustomStringEventWithInterval)
            AnimSequencer.TriggerEventWithInterval(CustomEventName, InvocationInterval, data);
        else AnimSequencer.TriggerEventOverDuration(CustomEventName, Step.Duration, data);
    }
}
