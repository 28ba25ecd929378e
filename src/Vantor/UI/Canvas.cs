using Vantor.Graphics;

namespace Vantor.UI;

public enum CanvasMode : byte { Overlay, Camera, World }

/// <summary>Draws the UI below its object. A nested one hides or re-orders its part while its objects stay active.</summary>
public sealed class Canvas : Component
{
    [Authored] public CanvasMode Mode { get => throw null!; set => throw null!; }
    [Authored] public Camera? Camera { get => throw null!; set => throw null!; }
    [Authored] public float PlaneDistance { get => throw null!; set => throw null!; }
    /// <summary>Higher is in front. On nested canvases it counts only with <see cref="OverridesOrder"/>.</summary>
    [Authored] public int Order { get => throw null!; set => throw null!; }
    [Authored] public bool OverridesOrder { get => throw null!; set => throw null!; }
    public Canvas Root => throw null!;
    /// <summary>Pixels per local unit.</summary>
    public float ScaleFactor => throw null!;
    /// <summary>Builds layouts and meshes that wait for the end of the frame now.</summary>
    public static void ForceUpdate() => throw null!;
}

/// <summary>Scales a root canvas so that it measures its reference size whatever the window.</summary>
public sealed class CanvasScaler : Component
{
    [Authored] public Vector2 ReferenceSize = new(1080, 1920);
    /// <summary>0 matches the width, 1 the height.</summary>
    [Authored] public float Match;
}

/// <summary>Alpha, touchability and blocking for everything below.</summary>
public sealed class CanvasGroup : Component
{
    [Authored] public float Alpha { get => throw null!; set => throw null!; }
    [Authored] public bool Interactable { get => throw null!; set => throw null!; }
    [Authored] public bool BlocksTouches { get => throw null!; set => throw null!; }
    [Authored] public bool IgnoresParents { get => throw null!; set => throw null!; }
}
