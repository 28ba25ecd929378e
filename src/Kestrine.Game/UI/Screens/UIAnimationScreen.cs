using System.Collections;

namespace Kestrine.Game.UI.Screens;

/// <summary>Moves in and out by animations of its template.</summary>
public abstract class UIAnimationScreen : UIScreen
{
    [Authored] protected FlowMotion? EnterAnimation = null;
    [Authored] protected FlowMotion? CloseAnimation = null;

    protected override IEnumerator TransitionIn() => Play(EnterAnimation);
    protected override IEnumerator TransitionOut() => Play(CloseAnimation);

    protected static IEnumerator Play(FlowMotion? animation)
    {
        if (animation)
            yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
        else
            yield return null;
    }
}
