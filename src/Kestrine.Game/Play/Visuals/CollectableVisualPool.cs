/*
 * Makes a fixed number of stars and event tiles from two templates and lends them to notes. Fill
 * must have run to its end as a coroutine first; until then, and while a stack is empty, the
 * getters return null, because they make nothing new. A copy is switched on when it is lent, and
 * the list of all copies lets Dispose reach those that are still out on notes.
 */
using System.Collections;

namespace Kestrine.Game.Play.Visuals;

/// <summary>Stars and event tiles that ride on notes. A few serve a whole play.</summary>
sealed class CollectableVisualPool(VantorFactory vantorFactory, GameInteractionData gameInteractionData) : IDisposable
{
    readonly List<IInteractionCollectableVisual> all = [];
    readonly Stack<IInteractionCollectableVisual> stars = [], eventTiles = [];

    /// <summary>
    /// The counts hide the fields of the same names, hence "this" for the stacks.
    /// </summary>
    public IEnumerator Fill(int stars, int eventTiles)
    {
        yield return Fill(this.stars, gameInteractionData.CurrentInteractionSet?.star, stars);
        yield return Fill(this.eventTiles, gameInteractionData.CurrentInteractionSet?.totaliserEventTile, eventTiles);
    }

    IEnumerator Fill(Stack<IInteractionCollectableVisual> pool, VantorAsset? asset, int count)
    {
        if (asset == null || count == 0) yield break;
        yield return vantorFactory.LoadAsyncCoroutine<Template>(asset, template =>
        {
            // A template that did not load makes no copies, and a copy that fails ends the loop
            // with those made so far.
            for (int i = 0; template && i < count; i++)
            {
                if (vantorFactory.InstantiateFromPrefab<IInteractionCollectableVisual>(template.Original) is not { } visual) return;
                visual.Setup();
                visual.SceneObject.Active = false;
                all.Add(visual);
                pool.Push(visual);
            }
        });
    }

    public IInteractionCollectableVisual? GetStar() => Get(stars);
    public IInteractionCollectableVisual? GetEventTile() => Get(eventTiles);

    static IInteractionCollectableVisual? Get(Stack<IInteractionCollectableVisual> pool)
    {
        if (!pool.TryPop(out IInteractionCollectableVisual? visual)) return null;
        visual.SceneObject.Active = true;
        return visual;
    }

    public void Return(IInteractionCollectableVisual visual)
    {
        Stack<IInteractionCollectableVisual> pool = stars;
        if (!visual.Exists() || pool.Contains(visual)) return;
        visual.SceneObject.Active = false;
        pool.Push(visual);
    }

    public void Dispose()
    {
        foreach (IInteractionCollectableVisual visual in all) visual.Dispose();
        all.Clear();
        stars.Clear();
        eventTiles.Clear();
    }
}
