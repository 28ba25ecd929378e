using System.Collections;
using Kestrine.Game.UI.Animation.Chains;

namespace Kestrine.Game.Widgets.Currencies;

/// <summary>A show and a hide animation, of which only one plays at a time.</summary>
public static class MotionPair
{
    public static void Play(FlowMotion? wanted, FlowMotion? opposite, bool instant)
    {
        if (opposite && opposite.IsPlaying) opposite.Skip();
        if (!wanted) return;
        wanted.PlayFromStart();
        if (instant) wanted.Skip();
    }

    /// <summary>Makes a step of another sequence play the show animation.</summary>
    public static void Connect(CoroutineChainStep? step, FlowMotion? show, FlowMotion? hide)
    {
        if (!step || !show) return;
        step.ActionCall = PlayToEnd;
        step.SkipCallback = _ => show.Skip();

        IEnumerator PlayToEnd()
        {
            Play(show, hide, instant: false);
            while (show.IsPlaying) yield return null;
        }
    }
}
