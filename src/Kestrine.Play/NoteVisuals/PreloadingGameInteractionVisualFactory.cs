/*
 * Builds one visual per note ahead of time and keeps it under the note's ID. Initialise loads the
 * templates and has to finish before PrepareVisualsForInteractions, which instantiates from them.
 * During the play, GetInteractionVisual and ReturnInteractionVisual only switch objects on and
 * off. Stars and event tiles still come from a pool. If notes change,
 * UpdateVisualChangesForInteractions replaces the visuals that no longer fit.
 */
using System.Collections;
using Kestrine.Play.NoteVisuals.Ribbons;
using Quillon.UI.Pools;

namespace Kestrine.Play.NoteVisuals;

/// <summary>Creates a visual for each note while the play loads. During the play, visuals are only shown and hidden.</summary>
public sealed class PreloadingGameInteractionVisualFactory : IInteractionVisualFactory, IDiDestroyedHandler
{
    /// <summary>
    /// Spreads the instantiation over several frames, so that loading doesn't block for the whole
    /// song.
    /// </summary>
    const int VisualsPerFrame = 20;

    readonly VantorFactory vantorFactory;
    readonly GameInteractionData gameInteractionData;
    readonly IRhythmGameSplineVisualPool splineVisualPool;
    readonly PooledVisuals pooled;
    readonly Dictionary<int, InteractionVisual> interactionVisualsByInteractionID = [];
    /// <summary>
    /// Holds only the kinds whose template was loaded. Add reads it to decide whether a note can
    /// get a visual.
    /// </summary>
    readonly Dictionary<GameInteractionType, Template> templates = [];

    public PreloadingGameInteractionVisualFactory(
        KestrinePooling gameObjectPool, VantorFactory vantorFactory, GameInteractionData gameInteractionData,
        IRhythmGameSplineVisualPool splineVisualPool, IDiDestroyer destroyer)
    {
        this.vantorFactory = vantorFactory;
        this.gameInteractionData = gameInteractionData;
        this.splineVisualPool = splineVisualPool;
        pooled = new(gameObjectPool, vantorFactory, gameInteractionData);
        destroyer.AddDestroyable(this);
    }

    public IEnumerator Initialise(List<Interaction> interactions)
    {
        foreach (var kind in gameInteractionData.GetKindsToPrepare(interactions))
            yield return vantorFactory.LoadAsyncCoroutine<Template>(gameInteractionData.CurrentInteractionSet.GetTemplate(kind), template =>
            {
                // A failed load leaves the kind out. Its notes then get no visual, and
                // GetInteractionVisual warns and returns null for them.
                if (template) templates[kind] = template;
            });
        yield return pooled.FillCollectables(stars: 5, eventTiles: 5);
        splineVisualPool.Setup([.. interactions.OfType<ISwitchHoldInteraction>()]);
    }

    public IEnumerator PrepareVisualsForInteractions(List<Interaction> interactions)
    {
        var count = 0;
        foreach (var interaction in interactions)
        {
            if (!Add(interaction)) continue;
            count++;
            // Counts only visuals that were created. With 45 of them, the coroutine pauses after
            // the 20th and the 40th.
            if (count % VisualsPerFrame == 0) yield return null;
        }
    }

    public void UpdateVisualChangesForInteractions(List<Interaction> interactions)
    {
        // The ribbons are set up again for the whole list before any visual is replaced.
        splineVisualPool.Setup([.. interactions.OfType<ISwitchHoldInteraction>()]);
        foreach (var interaction in interactions)
        {
            if (interactionVisualsByInteractionID.TryGetValue(interaction.Info.Id, out var visual))
            {
                // A visual that still fits is kept as it is and isn't set up again.
                if (Fits(visual, interaction)) continue;
                // The entry has to go before Add is called below, because Dictionary.Add throws if
                // the ID is still present.
                interactionVisualsByInteractionID.Remove(interaction.Info.Id);
                visual.Cleanup();
                visual.Dispose();
                visual.Object.Destroy();
            }
            Add(interaction);
        }
    }

    /// <summary>
    /// Compares the note's class with the visual's class. For example, a tap that has become a hold
    /// no longer fits its TapInteractionVisual. Each note type not named here is expected to have a
    /// switch-hold-flick visual.
    /// </summary>
    static bool Fits(InteractionVisual visual, Interaction interaction) => interaction switch
    {
        TapInteraction => visual is TapInteractionVisual,
        HoldInteraction => visual is HoldInteractionVisual,
        FlickInteraction => visual is FlickInteractionVisual,
        HoldFlickInteraction => visual is HoldFlickInteractionVisual,
        SwitchHoldInteraction => visual is SwitchHoldInteractionVisual,
        _ => visual is SwitchHoldFlickInteractionVisual,
    };

    /// <summary>
    /// Returns false, without storing anything, if the kind has no template or the prefab yields no
    /// visual.
    /// </summary>
    bool Add(Interaction interaction)
    {
        if (!templates.TryGetValue(interaction.Info.InteractionType, out var template)) return false;
        var visual = vantorFactory.InstantiateFromPrefab<InteractionVisual>(template.Original);
        if (!visual) return false;
        // Allocation comes before the set-up, because the set-up builds meshes in parts that are
        // initialised here.
        visual.DoAllocations();
        visual.SetupForInteraction(interaction);
        // The finished visual stays hidden until GetInteractionVisual asks for it.
        visual.Object.Active = false;
        // IDs have to be unique. Preparing the same note twice would throw here.
        interactionVisualsByInteractionID.Add(interaction.Info.Id, visual);
        return true;
    }

    public InteractionVisual? GetInteractionVisual(Interaction interaction)
    {
        if (!interactionVisualsByInteractionID.TryGetValue(interaction.Info.Id, out var visual))
        {
            Logger.WarnCh(
                "Interaction", "No interaction preloaded for interaction id ", interaction.Info.Id, " of type ",
                interaction.Info.InteractionType);
            return null;
        }
        // The visual was already set up for this note in Add, so showing the object is all that is
        // left.
        visual.Object.Active = true;
        return visual;
    }

    /// <summary>Only hides the visual, since its note may become visible again after a rewind.</summary>
    public void ReturnInteractionVisual(InteractionVisual visual)
    {
        if (visual) visual.Object.Active = false;
    }

    public IInteractionCollectableVisual? GetInteractionStarVisual() => pooled.GetStar();
    public IInteractionCollectableVisual? GetInteractionTotaliserEventVisual() => pooled.GetEventTile();
    public void ReturnInteractionStarVisual(IInteractionCollectableVisual visual) =>
        GameObjectPool.Release(visual.Exists() ? visual.SceneObject : null);

    public void OnDiDestroyed()
    {
        foreach (var visual in interactionVisualsByInteractionID.Values)
        {
            visual.Cleanup();
            visual.Dispose();
        }
        // Empties the dictionary so that a repeated call can't dispose a note's visual twice.
        interactionVisualsByInteractionID.Clear();
        pooled.Dispose();
    }
}
