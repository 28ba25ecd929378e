/*
 * Satisfies the visual factory's interface with empty answers: the two coroutines end on their
 * first step, requests for a visual give null, and updates and returns are ignored, so code that
 * runs with it must cope with notes that have no visual.
 */
using System.Collections;

namespace Kestrine.Play.Tests;

/// <summary>Provides no visuals, for tests that only need the notes.</summary>
sealed class NoInteractionVisuals : IInteractionVisualFactory
{
    public IEnumerator Initialise(List<Interaction> interactions) { yield break; }
    public IEnumerator PrepareVisualsForInteractions(List<Interaction> interactions) { yield break; }
    public void UpdateVisualChangesForInteractions(List<Interaction> interactions) { }
    public InteractionVisual? GetInteractionVisual(Interaction interaction) => null;
    public void ReturnInteractionVisual(InteractionVisual visual) { }
    public IInteractionCollectableVisual? GetInteractionStarVisual() => null;
    public IInteractionCollectableVisual? GetInteractionTotaliserEventVisual() => null;
    public void ReturnInteractionStarVisual(IInteractionCollectableVisual visual) { }
}
