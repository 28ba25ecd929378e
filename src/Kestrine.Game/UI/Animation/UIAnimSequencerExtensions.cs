using System.Collections;

namespace Kestrine.Game.UI.Animation;

public static class UIAnimSequencerExtensions
{
    /// <summary>Plays forwards, and ends when the sequence does. Without a sequencer it ends at once.</summary>
    public static IEnumerator PlaySequenceUntilEnd(this FlowMotion? sequencer) =>
        sequencer ? sequencer.PlayCoroutine(SequenceEventActions.PlayForward) : Enumerable.Empty<object>().GetEnumerator();
}
