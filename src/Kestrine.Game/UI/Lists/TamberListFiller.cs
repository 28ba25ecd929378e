using Quillon.UI.Lists;

namespace Kestrine.Game.UI.Lists;

/// <summary>A scrolling list with a configuration for each row. Rows come from the context's pool.</summary>
public abstract class TamberListFiller<TElement, TConfig> : BaseListFiller<TElement> where TElement : BaseListItem<TConfig>
{
    [Inject] readonly KestrinePooling kestrinePool = null!;

    [Authored] FlowListScroll flowListScroll = null!;

    List<TConfig> configs = [];

    public Action<TElement>? SigItemFilled;

    public IReadOnlyList<TConfig> Configs => configs;
    /// <summary>The rows that are currently visible.</summary>
    public List<TElement> ActiveElements { get; } = [];
    public FlowListScroll GetFlowList() => flowListScroll;
    public bool Scrolling => flowListScroll.IsAutoScrolling;
    public virtual float ContentHeight => flowListScroll.Content is { } content && content ? content.Height : 0;
    public float ViewportHeight => flowListScroll.Window.Height;
    public float ScrollableHeight => ContentHeight - ViewportHeight;
    public float VerticalNormalizedPosition => flowListScroll.NormalizedPosition.Y;

    /// <summary>Returns the height of all rows, according to their templates.</summary>
    public float GetScrollHeight()
    {
        var height = flowListScroll.PaddingTop + flowListScroll.PaddingBottom;
        for (var i = 0; i < configs.Count; i++) height += GetItemPrefab(i)!.Rect.SizeDelta.Y + (i > 0 ? flowListScroll.Spacing : 0);
        return height;
    }

    [Inject]
    void Listen()
    {
        SharePool(kestrinePool);
        SigItemSpawned += HandleItemSpawned;
        SigItemDespawned += HandleItemDespawned;
        PostInject();
    }

    protected virtual void PostInject() { }
    protected virtual void HandleItemSpawned(TElement element) => ActiveElements.Add(element);
    protected virtual void HandleItemDespawned(TElement element) => ActiveElements.Remove(element);

    /// <summary>
    /// Sets the configurations of all rows. The list isn't copied: after changing it, call <see cref="BaseListFiller{T}.SetDirty"/>.
    /// </summary>
    public virtual void Setup(List<TConfig> configs) => this.configs = configs;

    public void Clear()
    {
        Setup([]);
        SetDirty();
    }

    public void ClearAndForceRefresh()
    {
        Clear();
        flowListScroll.RefreshContent();
    }

    protected override int GetItemCount() => configs.Count;

    protected override void FillItem(int index, TElement element)
    {
        if (index < 0 || index >= configs.Count)
        {
            Logger.WarnCh(
                "UI", "Trying to access a config in TamberListFiller that is out of range. index =", index, ", configs count:",
                configs.Count);
            return;
        }
        element.Config = configs[index];
        SigItemFilled?.Invoke(element);
    }

    public override void DespawnBaseItem(IListItem item)
    {
        // When the game quits, the rows are destroyed anyway.
        if (!Engine.IsQuitting) base.DespawnBaseItem(item);
    }

    public TConfig? GetConfig(int index) => index >= 0 && index < configs.Count ? configs[index] : default;
    public int GetConfigIndex(TConfig config) => configs.IndexOf(config);

    /// <summary>Redraws the visible rows, after their content has changed.</summary>
    public void RefreshActiveElements()
    {
        foreach (var element in ActiveElements)
            if (element)
                element.Refresh();
    }
}
