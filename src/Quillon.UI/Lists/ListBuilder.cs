namespace Quillon.UI.Lists;

/// <summary>A short list, in which all rows exist at the same time. They are arranged by the content's layout.</summary>
public sealed class ListBuilder : Component
{
    [Authored] SceneObject? content;
    readonly List<IListItem> items = [];
    IListFiller? listFiller;
    bool isGrowing;

    public SceneObject Content => content ? content : Object;
    public IReadOnlyList<IListItem> Items => items;

    protected override void OnCreated()
    {
        listFiller = Get<IListFiller>();
        if (listFiller.Exists()) listFiller.SigDirty += RefreshList;
    }

    protected override void OnStarted() => RefreshList();

    protected override void OnDestroyed()
    {
        if (listFiller is not null) listFiller.SigDirty -= RefreshList;
    }

    /// <summary>Continues adding rows, since a filler may create only a limited number per frame.</summary>
    protected override void OnUpdate()
    {
        if (isGrowing) RefreshList();
    }

    public void RefreshList()
    {
        isGrowing = false;
        if (!listFiller.Exists())
        {
            // Only the filler could return the rows to their pool.
            items.Clear();
            return;
        }

        var count = listFiller.GetBaseItemCount();
        for (var i = 0; i < count; i++)
        {
            if (i == items.Count && SpawnListItem(i) is null)
            {
                isGrowing = listFiller.CanSpawnItem();
                return;
            }
            listFiller.FillBaseItem(i, items[i]);
        }

        while (items.Count > count) DespawnListItem(items[^1]);
    }

    public void Clear()
    {
        isGrowing = false;
        while (listFiller.Exists() && items.Count > 0) DespawnListItem(items[^1]);
    }

    public IListItem? SpawnListItem(int index)
    {
        if (!listFiller.Exists() || listFiller.SpawnBaseItem(index, Content) is not { } item) return null;
        var row = item.RectTransform.Object;
        row.LocalPosition = Vector3.Zero;
        row.LocalRotation = Quaternion.Identity;
        row.LocalScale = Vector3.One;
        row.SiblingIndex = int.MaxValue;
        items.Add(item);
        return item;
    }

    public void DespawnListItem(IListItem item)
    {
        items.Remove(item);
        if (listFiller.Exists()) listFiller.DespawnBaseItem(item);
    }
}
