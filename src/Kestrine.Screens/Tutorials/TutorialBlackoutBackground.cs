using System.Collections;

namespace Kestrine.Screens.Tutorials;

/// <summary>Darkens everything but the part of the screen that a tutorial explains.</summary>
public sealed class TutorialBlackoutBackground : UIScreen, IIgnoresBackButton
{
    [Authored] FlowMotion animateIn = null!;
    [Authored] FlowMotion animateOut = null!;

    public override bool ShouldLockInteractionDuringTransition => false;

    protected override IEnumerator TransitionIn() => Play(animateIn, animateOut);
    protected override IEnumerator TransitionOut() => Play(animateOut, animateIn);

    /// <summary>Plays an animation. The opposite one is ended first if it is still playing.</summary>
    static IEnumerator Play(FlowMotion motion, FlowMotion other)
    {
        if (other.IsPlaying) other.Skip();
        yield return motion.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }
}
