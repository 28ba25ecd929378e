using System.Collections;

namespace Kestrine.Play.Notes.Visuals;

/// <summary>Lends notes their visuals. The loading coroutines run one step per frame.</summary>
public interface IInteractionVisualFactory
{
    IEnumerator Initialise(List<Interaction> interactions);
    IEnumerator PrepareVisualsForInteractions(List<Interaction> interactions);
    /// <summary>Updates the visuals after the notes were rebuilt.</summary>
    void UpdateVisualChangesForInteractions(List<Interaction> interactions);
    /// <summary>Null when there is none.</summary>
    InteractionVisual? GetInteractionVisual(Interaction interaction);
    void ReturnInteractionVisual(InteractionVisual visual);
    IInteractionCollectableVisual? GetInteractionStarVisual();
    IInteractionCollectableVisual? GetInteractionTotaliserEventVisual();
    void ReturnInteractionStarVisual(IInteractionCollectableVisual visual);
}

/// <summary>A star or an event tile that rides on a note. Once it shows that it was collected or missed, it returns itself.</summary>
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
