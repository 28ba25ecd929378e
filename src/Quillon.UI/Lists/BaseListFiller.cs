namespace Quillon.UI.Lists;

/// <summary>Fills a list with rows that are made from a template. The data can be filtered and sorted.</summary>
public abstract class BaseListFiller<T> : Component, IListFiller where T : Component, IListItem
{
    /// <summary>The template of all rows, which is hidden itself.</summary>
    [Authored] protected T? prefab;
    /// <summary>
    /// The maximum number of rows that are copied per frame, or 0 for no limit. Copying is slow: with a limit, a list is filled over
    /// several frames, and the frame in which it opens isn't delayed.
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
        // The pool leaves unused rows where they are, since only this list uses them. They are destroyed together with the list.
        pool = new() { ReparentInPool = false };
        ownsPool = true;
    }

    /// <summary>Makes the list use a shared pool. Its own pool is disposed of.</summary>
    protected void SharePool(GameObjectPool shared)
    {
        if (ownsPool) pool!.Dispose();
        pool = shared;
        ownsPool = false;
    }

    /// <summary>Shows the data with this index in the row.</summary>
    protected abstract void FillItem(int index, T item);
    protected abstract int GetItemCount();
    protected virtual T? GetItemPrefab(int index) => prefab;
    public virtual int GetIndexDeltaAfterUpdate(int index) => 0;
    protected virtual void OnItemSelected(T item, int actionId) => SigItemSelected?.Invoke(item, actionId);

    public void SetDirty() => SigDirty?.Invoke();

    /// <summary>Adds or removes a filter. An item is shown if it passes all filters.</summary>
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

    /// <summary>
    /// Returns whether a row can be provided in this frame: the pool has an unused one, or the template may be copied once more. Counts the
    /// copies.
    /// </summary>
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
