using System.Collections;

namespace Kestrine.Play.Notes.Visuals;

/// <summary>Provides the visuals for notes. The loading coroutines run one step per frame.</summary>
public interface IInteractionVisualFactory
{
    IEnumerator Initialise(List<Interaction> interactions);
    IEnumerator PrepareVisualsForInteractions(List<Interaction> interactions);
    /// <summary>Updates the visuals after the notes were created again.</summary>
    void UpdateVisualChangesForInteractions(List<Interaction> interactions);
    /// <summary>Returns null if no visual is available.</summary>
    InteractionVisual? GetInteractionVisual(Interaction interaction);
    void ReturnInteractionVisual(InteractionVisual visual);
    IInteractionCollectableVisual? GetInteractionStarVisual();
    IInteractionCollectableVisual? GetInteractionTotaliserEventVisual();
    void ReturnInteractionStarVisual(IInteractionCollectableVisual visual);
}

/// <summary>
/// A star or an event tile on a note, which moves with the note. It shows that it was collected or missed, and then returns itself to its
/// pool.
/// </summary>
public interface IInteractionCollectableVisual : IDisposable
{
    void Setup();
    void SetupForInteraction(InteractionVisual interactionVisual);
    void InteractionInputStart();
    void ShowCollection(double songTime, int starIndex);
    void ShowMissed(double songTime, int starIndex);
    void Cleanup();
    void UpdateVisual(double songTime);
    SceneObject SceneObject { get; }
    void SetStreakColors(GameStreakColors gameStreakColors);
    float Alpha { get; set; }
}
