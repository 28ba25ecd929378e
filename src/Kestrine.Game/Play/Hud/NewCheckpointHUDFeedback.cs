/*
 * Moves the visuals to the world point that belongs to the given screen position, then plays the
 * animation from its start and waits on it.
 */
using System.Collections;

namespace Kestrine.Game.Play.Hud;

/// <summary>Celebrates a checkpoint where its star was collected.</summary>
public sealed class NewCheckpointHUDFeedback : Component
{
    [Inject] readonly GameCanvas gameCanvas = null!;

    [Authored] FlowMotion animation = null!;
    [Authored] UIRect visuals = null!;

    public IEnumerator Play(Vector3 screenPosition)
    {
        visuals.Object.Position = gameCanvas.ScreenToWorldPoint(screenPosition);
        yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }
}
