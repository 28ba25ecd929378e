/*
 * Keeps copies of a template on a stack while they are unused and makes another when the stack
 * runs out. Fill loads the template, so it must come before Get, which otherwise returns null. The
 * collectable pool joins two such pools and uses their lists of everything made to sort returns
 * and to dispose.
 */
using System.Collections;

namespace Kestrine.Game.Play.Visuals;

/// <summary>Copies of one template that are shown again and again. Whatever is new is prepared once.</summary>
sealed class VisualPool<T>(VantorFactory vantorFactory, Func<T, SceneObject> getObject, Action<T> prepare) where T : class
{
    readonly Stack<T> free = [];
    Template? template;

    /// <summary>Everything that was ever made.</summary>
    public List<T> All { get; } = [];

    public IEnumerator Fill(VantorAsset? asset, int count)
    {
        if (asset == null || count == 0) yield break;
        yield return vantorFactory.LoadAsyncCoroutine<Template>(asset, loaded => template = loaded);
        // Return parks each new copy switched off. The loop ends early if a copy can't be made.
        for (int i = 0; i < count && Create() is { } made; i++) Return(made);
    }

    /// <summary>Null when there is no template.</summary>
    public T? Get()
    {
        if (!free.TryPop(out T? one)) one = Create();
        if (one != null) getObject(one).Active = true;
        return one;
    }

    T? Create()
    {
        if (!template || vantorFactory.InstantiateFromPrefab<T>(template.Original) is not { } made) return null;
        prepare(made);
        All.Add(made);
        return made;
    }

    public void Return(T one)
    {
        // A copy pushed twice would be lent to two notes at once.
        if (!one.Exists() || free.Contains(one)) return;
        getObject(one).Active = false;
        free.Push(one);
    }
}

/// <summary>Stars and event tiles: a few serve a whole play.</summary>
sealed class CollectableVisualPool(VantorFactory vantorFactory, GameInteractionData gameInteractionData) : IDisposable
{
    public VisualPool<IInteractionCollectableVisual> Stars { get; } = new(vantorFactory, visual => visual.SceneObject, visual => visual.Setup());
    public VisualPool<IInteractionCollectableVisual> EventTiles { get; } = new(vantorFactory, visual => visual.SceneObject, visual => visual.Setup());

    public IEnumerator Fill(int stars, int eventTiles)
    {
        yield return Stars.Fill(gameInteractionData.CurrentInteractionSet?.star, stars);
        // With a count of 0 the template isn't even loaded, so other songs get null for an event
        // tile.
        yield return EventTiles.Fill(gameInteractionData.CurrentInteractionSet?.totaliserEventTile, gameInteractionData.IsTotaliserEventSong ? eventTiles : 0);
    }

    /// <summary>
    /// Whatever isn't among the event tiles goes to the stars, so callers needn't know the kind.
    /// </summary>
    public void Return(IInteractionCollectableVisual visual) => (EventTiles.All.Contains(visual) ? EventTiles : Stars).Return(visual);

    public void Dispose()
    {
        // Lent copies are disposed too, since the lists keep them.
        foreach (IInteractionCollectableVisual visual in Stars.All.Concat(EventTiles.All)) visual.Dispose();
    }
}
