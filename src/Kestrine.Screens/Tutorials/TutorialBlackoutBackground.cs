using System.Collections;

namespace Kestrine.Screens.Tutorials;

/// <summary>Darkens the whole screen except the part that a tutorial explains.</summary>
public sealed class TutorialBlackoutBackground : UIScreen, IIgnoresBackButton
{
    [Authored] FlowMotion animateIn = null!;
    [Authored] FlowMotion animateOut = null!;

    public override bool ShouldLockInteractionDuringTransition => false;

    protected override IEnumerator TransitionIn() => Play(animateIn, animateOut);
    protected override IEnumerator TransitionOut() => Play(animateOut, animateIn);

    /// <summary>Plays an animation. If the opposite animation is still playing, it is completed first.</summary>
    static IEnumerator Play(FlowMotion motion, FlowMotion other)
    {
        if (other.IsPlaying) other.Skip();
        yield return motion.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }
}
