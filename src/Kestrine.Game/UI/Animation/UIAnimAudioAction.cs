using Vantor.Animation;

namespace Kestrine.Game.UI.Animation;

/// <summary>Plays a sound when the step begins, and in each of its loops.</summary>
public sealed class UIAnimAudioAction : UIAnimAction
{
    [Authored] bool playBackwards = true;
    [Authored] uint audioEventId = 0;
    /// <summary>If this object is inactive, no sound is played.</summary>
    [Authored] SceneObject? muteIfNotActive = null;

    public override void Cache(ObjectActionMap resetMap) { }
    public override void Prepare(ObjectActionMap preparationMap) { }

    public override void Perform(float time, TweenSequence sequence)
    {
        var loops = Step.LoopSettings.Enabled ? Math.Max(Step.LoopSettings.LoopCount, 1) : 1;
        for (var i = 0; i < loops; i++)
            InsertCallback(time + i * Step.Duration, sequence, PerformPlay);
    }

    void PerformPlay()
    {
        if (muteIfNotActive && !muteIfNotActive.ActiveInHierarchy || !(Sequencer is FlowMotion motion && motion))
            return;
        if (playBackwards || !motion.IsPlayingBackwards)
            motion.Post(audioEventId);
    }
}
