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
}
