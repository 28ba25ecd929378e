using System.Collections;

namespace Kestrine.Game.UI.Screens;

/// <summary>A screen whose template has animations for entering and closing.</summary>
public abstract class UIAnimationScreen : UIScreen
{
    [Authored] protected FlowMotion? EnterAnimation = null;
    [Authored] protected FlowMotion? CloseAnimation = null;

    protected override IEnumerator TransitionIn() => Play(EnterAnimation);
    protected override IEnumerator TransitionOut() => Play(CloseAnimation);

    /// <summary>
    /// Hides the screen while it prepares to enter. Otherwise it would be visible meanwhile, and blink as the animation begins.
    /// </summary>
    /// <param name="preparation">If null, the screen stays hidden for one frame.</param>
    protected IEnumerator Unseen(IEnumerator? preparation)
    {
        var group = Object.AddMissingComponent<CanvasGroup>();
        group.Alpha = 0;
        try { yield return preparation; }
        finally
        {
            if (group) group.Alpha = 1;
        }
    }

    protected static IEnumerator Play(FlowMotion? animation)
    {
        if (animation)
            yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
        else
            yield return null;
    }
}
