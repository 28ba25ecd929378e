namespace Quillon.UI.Layout;

public enum OrientationLayoutMode { None, Portrait, Landscape }

/// <summary>Applies one layout while the window is higher than wide, and another while it is wider than high.</summary>
/// <typeparam name="T">The data of a saved layout.</typeparam>
public abstract class AbstractOrientationLayout<T> : Component where T : class, new()
{
    /// <summary>The layouts for both orientations. If one is null, nothing changes in that orientation.</summary>
    [Authored] protected T? portrait = null, landscape = null;

    OrientationLayoutMode mode;

    public static bool IsPortrait => Display.Width < Display.Height;

    public static OrientationLayoutMode GetMatchingMode() =>
        IsPortrait ? OrientationLayoutMode.Portrait : OrientationLayoutMode.Landscape;

    public T? GetData(OrientationLayoutMode mode) => mode switch
    {
        OrientationLayoutMode.Portrait => portrait,
        OrientationLayoutMode.Landscape => landscape,
        _ => null,
    };

    public bool IsModeSaved(OrientationLayoutMode mode) => GetData(mode) != null;

    protected override void OnStarted() => Apply(GetMatchingMode());

    protected override void OnUpdate()
    {
        if (GetMatchingMode() is var matching && matching != mode) Apply(matching);
    }

    public void Apply(OrientationLayoutMode wanted)
    {
        if (GetData(wanted) is not { } data) return;
        mode = wanted;
        Apply(data);
    }

    /// <summary>Saves the current layout for the window's current orientation.</summary>
    public void Save()
    {
        if (IsPortrait) SaveTo(portrait ??= new());
        else SaveTo(landscape ??= new());
    }

    protected abstract void Apply(T data);
    protected abstract void SaveTo(T data);
}

/// <summary>Changes the place, size and scale of its object when the window becomes higher than wide, or wider than high.</summary>
public sealed class OrientationLayout : AbstractOrientationLayout<OrientationLayout.SavedLayout>
{
    public sealed class SavedLayout
    {
        [Authored] public Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f);
        [Authored] public Vector2 anchoredPosition = default, sizeDelta = default;
        [Authored] public Vector3 localScale = Vector3.One;
    }

    protected override void Apply(SavedLayout data)
    {
        Object.LocalScale = data.localScale;
        Rect.Pivot = data.pivot;
        Rect.AnchorMin = data.anchorMin;
        Rect.AnchorMax = data.anchorMax;
        Rect.SizeDelta = data.sizeDelta;
        Rect.AnchoredPosition = data.anchoredPosition;
    }

    protected override void SaveTo(SavedLayout data)
    {
        data.localScale = Object.LocalScale;
        data.pivot = Rect.Pivot;
        data.anchorMin = Rect.AnchorMin;
        data.anchorMax = Rect.AnchorMax;
        data.sizeDelta = Rect.SizeDelta;
        data.anchoredPosition = Rect.AnchoredPosition;
    }
}
