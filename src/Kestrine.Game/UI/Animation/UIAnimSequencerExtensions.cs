using System.Collections;

namespace Kestrine.Game.UI.Animation;

public static class UIAnimSequencerExtensions
{
    /// <summary>Plays the animation forwards, and waits until it ends. If it is null, there is no wait.</summary>
    public static IEnumerator PlaySequenceUntilEnd(this FlowMotion? sequencer) =>
        sequencer ? sequencer.PlayCoroutine(SequenceEventActions.PlayForward) : Enumerable.Empty<object>().GetEnumerator();
}
