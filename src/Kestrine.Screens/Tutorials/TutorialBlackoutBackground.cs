using System.Collections;

namespace Kestrine.Screens.Tutorials;

/// <summary>Darkens what a lesson doesn't speak of.</summary>
public sealed class TutorialBlackoutBackground : UIScreen, IIgnoresBackButton
{
    [Authored] FlowMotion animateIn = null!;
    [Authored] FlowMotion animateOut = null!;

    public override bool ShouldLockInteractionDuringTransition => false;

    protected override IEnumerator TransitionIn() => Play(animateIn, animateOut);
    protected override IEnumerator TransitionOut() => Play(animateOut, animateIn);

    /// <summary>Never both at once, however soon one follows the other.</summary>
    static IEnumerator Play(FlowMotion motion, FlowMotion other)
    {
        if (other.IsPlaying) other.Skip();
        yield return motion.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }
}
