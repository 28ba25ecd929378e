namespace Quillon.UI.Lists;

/// <summary>Fills a list with rows made from a template, of all its data or of what filters let through, sorted if asked.</summary>
public abstract class BaseListFiller<T> : Component, IListFiller where T : Component, IListItem
{
    /// <summary>The row that all are copies of. It is hidden itself.</summary>
    [Authored] protected T? prefab;
    /// <summary>
    /// Maximum number of rows that are copied per frame, or 0 for no limit. Copying is slow: with a limit, a list grows over several frames
    /// instead of holding up the one in which it opens.
    /// </summary>
    [Authored] protected int copiesPerFrame;
    protected GameObjectPool? pool;
    readonly List<Func<int, bool>> filterFuncs = [];
    readonly List<int> indices = [];
    readonly Action<IListItem, int> itemSelected;
    Comparison<int>? sortFunc;
    bool useIndices, ownsPool;
    int copiedCount, copiedInFrame;

    protected BaseListFiller() => itemSelected = (item, actionId) => OnItemSelected((T)item, actionId);

    public event Action<T>? SigItemSpawned, SigItemDespawned;
    public event Action<T, int>? SigItemSelected;
    public Action? SigDirty { get; set; }

    protected override void OnCreated()
    {
        InitialisePool();
        if (prefab) prefab.Object.Active = false;
    }

    protected override void OnDestroyed()
    {
        if (ownsPool) pool!.Dispose();
    }

    protected virtual void InitialisePool()
    {
        if (pool is not null) return;
        // Rows come back to the same list, and go with it.
        pool = new() { ReparentInPool = false };
        ownsPool = true;
    }

    /// <summary>Takes rows from a shared pool from now on. The list's own pool is disposed of.</summary>
    protected void SharePool(GameObjectPool shared)
    {
        if (ownsPool) pool!.Dispose();
        pool = shared;
        ownsPool = false;
    }

    /// <summary>Draws the data of that index into the row.</summary>
    protected abstract void FillItem(int index, T item);
    protected abstract int GetItemCount();
    protected virtual T? GetItemPrefab(int index) => prefab;
    public virtual int GetIndexDeltaAfterUpdate(int index) => 0;
    protected virtual void OnItemSelected(T item, int actionId) => SigItemSelected?.Invoke(item, actionId);

    public void SetDirty() => SigDirty?.Invoke();

    /// <summary>Takes a filter in or out. An item is shown when all filters let it through.</summary>
    public void Filter(bool enable, Func<int, bool>? filter)
    {
        if (filter is null || enable && filterFuncs.Contains(filter)) return;
        if (enable) filterFuncs.Add(filter);
        else filterFuncs.Remove(filter);
        SetDirty();
    }

    public void RemoveFilter(Func<int, bool> filter)
    {
        filterFuncs.Remove(filter);
        SetDirty();
    }

    public void RemoveAllFilters()
    {
        filterFuncs.Clear();
        SetDirty();
    }

    public void Sort(Comparison<int>? sort)
    {
        sortFunc = sort;
        SetDirty();
    }

    public int GetBaseItemCount()
    {
        useIndices = filterFuncs.Count > 0 || sortFunc is not null;
        if (!useIndices) return GetItemCount();
        indices.Clear();
        for (var i = 0; i < GetItemCount(); i++)
        {
            if (IsShown(i)) indices.Add(i);
        }
        if (sortFunc is not null) indices.Sort(sortFunc);
        return indices.Count;
    }

    bool IsShown(int index)
    {
        foreach (var filter in filterFuncs)
        {
            if (!filter(index)) return false;
        }
        return true;
    }

    public void FillBaseItem(int index, IListItem item) => FillItem(useIndices ? indices[index] : index, (T)item);

    public IListItem? SpawnBaseItem(int index, SceneObject parent)
    {
        if (pool is null)
        {
            Logger.Error(FlowListErrors.GameObjectPoolIsNull.Code, $"No game object pool found for list filler '{Name}'!");
            return null;
        }
        var template = GetItemPrefab(index);
        if (copiesPerFrame > 0 && template && !TryCountCopy(template)) return null;
        var item = pool.TryGet(template, parent, false);
        if (!item) return null;
        item.Object.LocalScale = template!.Object.LocalScale;
        item.Index = index;
        item.SigSelected += itemSelected;
        SigItemSpawned?.Invoke(item);
        return item;
    }

    /// <summary>Counts a copy, unless the pool has a row left. Returns false if this frame has had all its copies.</summary>
    bool TryCountCopy(T template)
    {
        if (pool!.GetOrCreatePool(template.Object).AsleepCount > 0) return true;
        if (copiedInFrame != Time.FrameCount)
        {
            copiedInFrame = Time.FrameCount;
            copiedCount = 0;
        }
        return ++copiedCount <= copiesPerFrame;
    }

    public virtual void DespawnBaseItem(IListItem item)
    {
        var row = (T)item;
        row.SigSelected -= itemSelected;
        SigItemDespawned?.Invoke(row);
        GameObjectPool.Release(row.Object);
    }

    public bool CanSpawnItem() => pool is { IsAcceptingReturnedObjects: true };
}
