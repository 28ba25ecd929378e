namespace Kestrine.Game.UI.Objects;

/// <summary>
/// Copies of one template for a panel that is refilled: <see cref="ResetIndex"/>, then <see cref="GetNext"/> for each item, then
/// <see cref="HideRemaining"/>.
/// </summary>
public sealed class LocalPrefabPool<T> where T : Component
{
    readonly List<T> objects = [];
    readonly VantorFactory vantorFactory;
    readonly T prefab;
    readonly SceneObject? parent;

    /// <param name="parent">The template's own place, unless given.</param>
    public LocalPrefabPool(VantorFactory vantorFactory, T prefab, SceneObject? parent = null)
    {
        (this.vantorFactory, this.prefab) = (vantorFactory, prefab);
        this.parent = parent ? parent : prefab.Object.Parent;
        // One that lies in the panel itself mustn't be seen.
        if (prefab.Object.Parent != null)
            prefab.Object.Active = false;
    }

    public int NumVisibleItems { get; private set; }

    /// <summary>Also those that are handed out while somebody goes through them.</summary>
    public IEnumerable<T> GetVisibleItems
    {
        get
        {
            for (var i = 0; i < NumVisibleItems; i++)
                yield return objects[i];
        }
    }

    public void ResetIndex() => NumVisibleItems = 0;

    public T GetNext()
    {
        if (NumVisibleItems == objects.Count)
            objects.Add(vantorFactory.InstantiateFromPrefab(prefab, parent)!);
        var next = objects[NumVisibleItems++];
        next.Object.Active = true;
        return next;
    }

    public void HideRemaining()
    {
        for (var i = NumVisibleItems; i < objects.Count; i++)
            GameObjectUtils.SetActiveIfExists(objects[i], false);
    }

    public void HideAll()
    {
        ResetIndex();
        HideRemaining();
    }
}
