/*
 * Wraps the shared pool for note visuals and collectables. The constructor registers this object
 * as a listener, so each instance that the pool creates is prepared in
 * OnKestrinePoolInstanceCreated and remembered in a list. Fill creates instances ahead of time,
 * Get takes one out, and Dispose releases what was prepared.
 */
using System.Collections;
using Quillon.UI.Pools;

namespace Kestrine.Play.NoteVisuals;

/// <summary>The pool of visuals for notes. Each visual is prepared once, when the pool creates it.</summary>
sealed class PooledVisuals : IKestrinePoolingListener, IDisposable
{
    readonly KestrinePooling pool;
    readonly GameInteractionData gameInteractionData;
    /// <summary>
    /// Holds each prepared visual, whether it is in use or free, so that Dispose reaches them all.
    /// </summary>
    readonly List<IDisposable> made = [];

    public PooledVisuals(KestrinePooling pool, VantorFactory vantorFactory, GameInteractionData gameInteractionData)
    {
        this.pool = pool;
        this.gameInteractionData = gameInteractionData;
        // Free and used visuals are in the same container, which is active. So visuals needn't be moved, and all of their parts are
        // initialised while the play loads.
        var container = vantorFactory.InstantiateGameObject("PooledVisuals");
        pool.AwakeContainer = container;
        pool.SleptContainer = container;
        pool.AddPoolingListener(this);
    }

    public void OnKestrinePoolInstanceCreated(PooledGameObject instance)
    {
        if (instance.TryGet(out InteractionVisual? visual))
        {
            visual.DoAllocations();
            made.Add(visual);
        }
        if (instance.TryGet(out CollectableVisual? collectable))
        {
            collectable.Setup();
            made.Add(collectable);
        }
        // Builds the animations now, including those on inactive children, instead of at their
        // first use.
        foreach (var motion in instance.GetAllInChildren<AnimSequencer>(includeInactive: true)) motion.Create(invokeReset: false);
    }

    public IEnumerator Fill(VantorAsset? asset, int count)
    {
        // A set may lack a template. The coroutine then ends without creating anything.
        if (asset != null) yield return pool.PrePoolCoroutine(asset, count);
    }

    public IEnumerator FillCollectables(int stars, int eventTiles)
    {
        yield return Fill(gameInteractionData.CurrentInteractionSet?.star, stars);
        if (gameInteractionData.IsTotaliserEventSong)
            yield return Fill(gameInteractionData.CurrentInteractionSet?.totaliserEventTile, eventTiles);
    }

    /// <summary>
    /// Null means that the set has no such asset or that the pool gave nothing, so callers have to
    /// check the result.
    /// </summary>
    public T? Get<T>(VantorAsset? asset) where T : Component => asset == null ? null : pool.TryGetC<T>(asset);
    public CollectableVisual? GetStar() => Get<CollectableVisual>(gameInteractionData.CurrentInteractionSet?.star);
    public CollectableVisual? GetEventTile() => Get<CollectableVisual>(gameInteractionData.CurrentInteractionSet?.totaliserEventTile);

    public void Dispose()
    {
        // The listener goes first, so that no new instance joins the list while it is being
        // disposed.
        pool.RemovePoolingListener(this);
        foreach (var visual in made) visual.Dispose();
        made.Clear();
    }
}
