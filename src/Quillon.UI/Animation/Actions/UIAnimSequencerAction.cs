namespace Quillon.UI.Animation.Actions;

/// <summary>Plays another sequencer, or all sequencers with a tag.</summary>
public sealed class UIAnimSequencerAction : UIAnimAction
{
    /// <summary>Determines which sequencers are played, and when they start.</summary>
    public enum EventStyles
    {
        /// <summary>Plays all sequencers with the tag, starting in the same frame.</summary>
        CustomStringSequence,
        /// <summary>Plays all sequencers with the tag. They start one after another, at fixed intervals.</summary>
        CustomStringSequenceWithInterval,
        /// <summary>Plays all sequencers with the tag. Their starts are spread over the step's duration.</summary>
        CustomStringSequneceOverDuration,
        /// <summary>Plays only the given sequencer.</summary>
        CustomTargetSequence,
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
