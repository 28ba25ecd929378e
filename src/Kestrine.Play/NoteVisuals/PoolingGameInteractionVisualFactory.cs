/*
 * Supplies note visuals from a pool, so that a few objects serve a whole song. Initialise has to
 * run as a coroutine before the play and fills the pool for the kinds of note that occur. Later,
 * GetInteractionVisual takes out an object and ReturnInteractionVisual gives it back for the next
 * note.
 */
using System.Collections;
using Kestrine.Play.NoteVisuals.Ribbons;
using Quillon.UI.Pools;

namespace Kestrine.Play.NoteVisuals;

/// <summary>Creates only a few visuals of each kind. When a note comes into view, it gets one of them.</summary>
public sealed class PoolingGameInteractionVisualFactory : IInteractionVisualFactory, IDiDestroyedHandler
{
    readonly GameInteractionData gameInteractionData;
    readonly IRhythmGameSplineVisualPool splineVisualPool;
    readonly PooledVisuals pooled;

    public PoolingGameInteractionVisualFactory(
        KestrinePooling gameObjectPool, VantorFactory vantorFactory, GameInteractionData gameInteractionData,
        IRhythmGameSplineVisualPool splineVisualPool, IDiDestroyer destroyer)
    {
        this.gameInteractionData = gameInteractionData;
        this.splineVisualPool = splineVisualPool;
        pooled = new(gameObjectPool, vantorFactory, gameInteractionData);
        destroyer.AddDestroyable(this);
    }

    public IEnumerator Initialise(List<Interaction> interactions)
    {
        // Taps get 30 objects and each other kind 9. A kind without a template is passed on as
        // null, which Fill skips.
        foreach (var kind in gameInteractionData.GetKindsToPrepare(interactions))
            yield return pooled.Fill(gameInteractionData.CurrentInteractionSet.GetTemplate(kind), kind == GameInteractionType.Tap ? 30 : 9);
        yield return pooled.FillCollectables(stars: 2, eventTiles: 5);
        UpdateVisualChangesForInteractions(interactions);
    }

    /// <summary>
    /// Nothing is prepared per note, because a visual is bound to its note only after it has been
    /// taken from the pool.
    /// </summary>
    public IEnumerator PrepareVisualsForInteractions(List<Interaction> interactions) { yield break; }

    /// <summary>
    /// The ribbon pool is given only the switch holds. Other changes to notes need no work here,
    /// since the kind is read anew on each request.
    /// </summary>
    public void UpdateVisualChangesForInteractions(List<Interaction> interactions) =>
        splineVisualPool.Setup([.. interactions.OfType<ISwitchHoldInteraction>()]);

    /// <summary>
    /// The note only decides which template is used. The caller still has to set the visual up for
    /// it, and gets null if there is no template.
    /// </summary>
    public InteractionVisual? GetInteractionVisual(Interaction interaction) =>
        pooled.Get<InteractionVisual>(gameInteractionData.CurrentInteractionSet.GetTemplate(interaction.Info.InteractionType));

    public void ReturnInteractionVisual(InteractionVisual visual) => GameObjectPool.Release(visual ? visual.Object : null);

    public IInteractionCollectableVisual? GetInteractionStarVisual() => pooled.GetStar();
    public IInteractionCollectableVisual? GetInteractionTotaliserEventVisual() => pooled.GetEventTile();
    public void ReturnInteractionStarVisual(IInteractionCollectableVisual visual) =>
        GameObjectPool.Release(visual.Exists() ? visual.SceneObject : null);

    public void OnDiDestroyed() => pooled.Dispose();
}
