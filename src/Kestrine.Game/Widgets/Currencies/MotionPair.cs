using System.Collections;
using Kestrine.Game.UI.Animation.Chains;

namespace Kestrine.Game.Widgets.Currencies;

/// <summary>A way in and a way out, of which only one is ever under way.</summary>
public static class MotionPair
{
    public static void Play(FlowMotion? wanted, FlowMotion? opposite, bool instant)
    {
        if (opposite && opposite.IsPlaying) opposite.Skip();
        if (!wanted) return;
        wanted.PlayFromStart();
        if (instant) wanted.Skip();
    }

    /// <summary>Lets a sequence of somebody else's play the way in.</summary>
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
