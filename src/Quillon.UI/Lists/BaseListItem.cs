namespace Quillon.UI.Lists;

/// <summary>A row that shows one value, and refreshes itself when the value is replaced.</summary>
public abstract class BaseListItem<T> : Component, IListItem, IPoolableGameObject
{
    T? config;

    public int Index { get; set; }
    public Action<IListItem, int>? SigSelected { get; set; }
    public Action<IListItem>? SigDirty { get; set; }
    public Action<IListItem>? SigResized { get; set; }
    public UIRect RectTransform => Rect;
    public SceneObject gameObject => Object;
    public T? Config { get => config; set => SetConfig(value); }

    bool HasConfig => config is not null;

    public virtual void SetConfig(T? config)
    {
        if (EqualityComparer<T>.Default.Equals(config, this.config)) return;
        if (HasConfig && IsActiveAndEnabled) RemoveListeners();
        this.config = config;
        if (HasConfig && IsActiveAndEnabled) AddListeners();
        Refresh();
    }

    protected override void OnEnabled()
    {
        if (HasConfig) AddListeners();
    }

    protected override void OnDisabled()
    {
        if (HasConfig) RemoveListeners();
    }

    protected virtual void AddListeners() { }
    protected virtual void RemoveListeners() { }
    public virtual void Clear() => SetConfig(default);
    /// <summary>Shows the row's value, or nothing if there is none.</summary>
    public abstract void Refresh();

    public void SetDirty()
    {
        Refresh();
        SigDirty?.Invoke(this);
    }

    public void Select() => Select(0);
    public virtual void Select(int actionId) => SigSelected?.Invoke(this, actionId);

    public void ForceResize() => SigResized?.Invoke(this);

    protected override void OnRectChanged()
    {
        if (IsActiveAndEnabled && !EqualityComparer<T>.Default.Equals(config, default)) ForceResize();
    }

    public void OnPoolAwake() { }
    public void OnPoolSleep() => Clear();
}
