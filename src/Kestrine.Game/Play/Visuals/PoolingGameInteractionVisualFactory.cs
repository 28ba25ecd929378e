/*
 * Lends out note visuals from one pool per kind of note, and stars and event tiles from a pool of
 * their own. Initialise has to run as a coroutine before the first note asks, since it loads the
 * templates that the pools copy. Each new visual is entered in a table with its kind, by which a
 * returned one finds its pool again and destruction finds everything that was made.
 */
using System.Collections;
using Kestrine.Game.Play.Visuals.Ribbons;

namespace Kestrine.Game.Play.Visuals;

/// <summary>Keeps a few visuals of each kind, which are set up for a note whenever one comes into view.</summary>
public sealed class PoolingGameInteractionVisualFactory : IInteractionVisualFactory, IDiDestroyedHandler
{
    readonly GameInteractionData gameInteractionData;
    readonly IRhythmGameSplineVisualPool splineVisualPool;
    readonly CollectableVisualPool collectables;
    readonly Dictionary<GameInteractionType, VisualPool<InteractionVisual>> pools;
    readonly Dictionary<InteractionVisual, GameInteractionType> kinds = [];

    public PoolingGameInteractionVisualFactory(
        VantorFactory vantorFactory, GameInteractionData gameInteractionData, IRhythmGameSplineVisualPool splineVisualPool, IDiDestroyer destroyer)
    {
        (this.gameInteractionData, this.splineVisualPool) = (gameInteractionData, splineVisualPool);
        collectables = new(vantorFactory, gameInteractionData);
        // Each kind gets a pool, even one that no note uses; it stays without a template until
        // filled. The last callback runs once for each new copy, not each time it is lent, so the
        // table's Add meets no visual twice.
        pools = Enum.GetValues<GameInteractionType>().ToDictionary(kind => kind, kind => new VisualPool<InteractionVisual>(vantorFactory, visual => visual.Object, visual =>
        {
            visual.DoAllocations();
            kinds.Add(visual, kind);
        }));
        destroyer.AddDestroyable(this);
    }

    public IEnumerator Initialise(List<Interaction> interactions)
    {
        // Taps are appended so that their pool is filled even for a song without any. Notes of
        // kinds A, A and B give A, B and Tap, with 9, 9 and 30 copies.
        foreach (GameInteractionType kind in interactions.Select(note => note.Info.InteractionType).Append(GameInteractionType.Tap).Distinct())
            yield return pools[kind].Fill(gameInteractionData.CurrentInteractionSet.GetTemplate(kind), kind == GameInteractionType.Tap ? 30 : 9);
        yield return collectables.Fill(stars: 2, eventTiles: 5);
        UpdateVisualChangesForInteractions(interactions);
    }

    public IEnumerator PrepareVisualsForInteractions(List<Interaction> interactions) { yield break; }

    public void UpdateVisualChangesForInteractions(List<Interaction> interactions) =>
        splineVisualPool.Setup([.. interactions.OfType<ISwitchHoldInteraction>()]);

    public T? GetInteractionVisual<T>(Interaction interaction) where T : InteractionVisual => pools[interaction.Info.InteractionType].Get() as T;

    public void ReturnInteractionVisual(InteractionVisual visual)
    {
        // A visual that these pools did not make is ignored.
        if (kinds.TryGetValue(visual, out GameInteractionType kind)) pools[kind].Return(visual);
    }

    public IInteractionCollectableVisual? GetInteractionStarVisual() => collectables.Stars.Get();
    public IInteractionCollectableVisual? GetInteractionTotaliserEventVisual() => collectables.EventTiles.Get();
    public void ReturnInteractionStarVisual(IInteractionCollectableVisual visual) => collectables.Return(visual);

    public void OnDiDestroyed()
    {
        // The keys include visuals that are still lent out, which the pools' free stacks would
        // miss.
        foreach (InteractionVisual visual in kinds.Keys) visual.Dispose();
        kinds.Clear();
        collectables.Dispose();
    }
}
