namespace Vantor.UI;

/// <summary>Determines the alpha of its object and all descendants, and whether they can be touched or block touches.</summary>
public sealed class CanvasGroup : Component
{
    static readonly List<Control> Below = [];

    float alpha = 1;
    bool interactable = true, ignoresParents;

    /// <summary>The number of changes of any group's alpha so far. Canvases compare it to notice new changes.</summary>
    internal static int AlphaChanges { get; private set; }

    [Authored]
    public float Alpha
    {
        get => alpha;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (alpha == value) return;
            alpha = value;
            AlphaChanges++;
        }
    }

    [Authored]
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value) return;
            interactable = value;
            TellControls();
        }
    }

    [Authored] public bool BlocksTouches { get; set; } = true;

    [Authored]
    public bool IgnoresParents
    {
        get => ignoresParents;
        set
        {
            if (ignoresParents == value) return;
            ignoresParents = value;
            AlphaChanges++;
            TellControls();
        }
    }

    protected override void OnEnabled() => Changed();
    protected override void OnDisabled() => Changed();

    void Changed()
    {
        AlphaChanges++;
        if (!interactable) TellControls();
    }

    void TellControls()
    {
        if (!Object || !Object.ActiveInHierarchy) return;
        Below.Clear();
        Object.GetAllInChildren(Below);
        foreach (var control in Below) control.Refresh();
        Below.Clear();
    }

    /// <summary>Returns the enabled group of an object, or of its nearest ancestor that has one.</summary>
    internal static CanvasGroup? At(SceneObject? from)
    {
        for (var o = from; o; o = o.Parent)
        {
            if (o.Get<CanvasGroup>() is { } group && group && group.Enabled) return group;
        }
        return null;
    }

    CanvasGroup? Above => ignoresParents ? null : At(Object.Parent);

    internal float TotalAlpha
    {
        get
        {
            var total = alpha;
            for (var g = Above; g && total > 0; g = g.Above) total *= g.alpha;
            return total;
        }
    }

    internal static bool LetsInteract(SceneObject at)
    {
        for (var g = At(at); g; g = g.Above) if (!g.interactable) return false;
        return true;
    }

    internal static bool LetsTouch(SceneObject at)
    {
        for (var g = At(at); g; g = g.Above) if (!g.BlocksTouches) return false;
        return true;
    }
}
