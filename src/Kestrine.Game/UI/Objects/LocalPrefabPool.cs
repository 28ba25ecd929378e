namespace Kestrine.Game.UI.Objects;

/// <summary>
/// Reuses copies of one template in a panel that is refilled. Call <see cref="ResetIndex"/>, then <see cref="GetNext"/> for each item, then
/// <see cref="HideRemaining"/>.
/// </summary>
public sealed class LocalPrefabPool<T> where T : Component
{
    readonly List<T> objects = [];
    readonly VantorFactory vantorFactory;
    readonly T? prefab;
    readonly SceneObject? parent;

    /// <param name="prefab">The template to copy. If null, the panel stays empty.</param>
    /// <param name="parent">The parent of the copies. By default, the template's own parent.</param>
    public LocalPrefabPool(VantorFactory vantorFactory, T? prefab, SceneObject? parent = null)
    {
        this.vantorFactory = vantorFactory;
        this.prefab = prefab;
        this.parent = parent;
        if (!prefab || !prefab.Object.Parent) return;
        // The original is hidden, since it is a child of the visible panel.
        prefab.Object.Active = false;
        if (!parent)
            this.parent = prefab.Object.Parent;
    }

    public int NumVisibleItems { get; private set; }

    /// <summary>The visible items, including those that are added while the caller iterates over them.</summary>
    public IEnumerable<T> GetVisibleItems
    {
        get
        {
            for (var i = 0; i < NumVisibleItems; i++)
                yield return objects[i];
        }
    }

    public void ResetIndex() => NumVisibleItems = 0;

    public T? GetNext()
    {
        if (!prefab) return null;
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
