namespace Quillon.UI.Animation.Actions;

/// <summary>Plays other sequencers: one, or all that bear a tag.</summary>
public sealed class UIAnimSequencerAction : UIAnimAction
{
    /// <summary>Plays all sequencers with the tag (at once, at intervals, or spread over the step's duration), or a given one.</summary>
    public enum EventStyles
    {
        CustomStringSequence, CustomStringSequenceWithInterval, CustomStringSequneceOverDuration, CustomTargetSequence,
    }

    [Authored] EventStyles eventStyle = default;
    [Authored] string eventTag = "";
    [Authored] float invocationInterval = 0;
    [Authored] AnimSequencer? sequencer = null;
    [Authored] SequenceEventActions eventAction = default;

    public override void Cache(ObjectActionMap resetMap) { }
    public override void Prepare(ObjectActionMap preparationMap) { }

    public override void Perform(float time, TweenSequence sequence)
    {
        if (sequencer != null || eventTag.Length > 0) InsertCallback(time, sequence, Trigger);
    }

    void Trigger()
    {
        if (!Enum.IsDefined(eventStyle)) throw new ArgumentOutOfRangeException(nameof(eventStyle), eventStyle, null);
        if (eventStyle == EventStyles.CustomTargetSequence)
        {
            if (sequencer != null) AnimSequencer.TriggerFromEvent(sequencer, eventAction, 1);
        }
        else if (eventTag.Length == 0) return;
        else if (eventStyle == EventStyles.CustomStringSequence) AnimSequencer.TriggerEvent(eventTag, eventAction);
        else if (eventStyle == EventStyles.CustomStringSequenceWithInterval)
            AnimSequencer.TriggerEventWithInterval(eventTag, invocationInterval, eventAction);
        else AnimSequencer.TriggerEventOverDuration(eventTag, Step.Duration, eventAction);
    }
}
