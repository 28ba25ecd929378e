using Vantor.Graphics;

namespace Vantor.UI;

public enum CanvasMode : byte { Overlay, Camera, World }

/// <summary>Draws the UI below its object. A nested one hides or re-orders its part while its objects stay active.</summary>
public sealed class Canvas : Component
{
    /// <summary>Enabled canvases that draw for themselves: outermost ones, and those with an order of their own.</summary>
    internal static readonly List<Canvas> Drawn = [];

    CanvasRenderer? renderer;
    CanvasScaler? scaler;
    CanvasMode mode;
    bool overridesOrder;

    [Authored]
    public CanvasMode Mode
    {
        get => mode;
        set
        {
            // Only after a change: copies get their fields before their parent, and a nested canvas would take itself for an outermost one.
            if (mode == value) return;
            mode = value;
            Fit();
        }
    }

    /// <summary>The camera that shows the canvas, unless it's an overlay. Null for the main camera.</summary>
    [Authored] public Camera? Camera { get; set; }
    [Authored] public float PlaneDistance { get; set; } = 100;
    /// <summary>Higher is in front. On nested canvases it counts only with <see cref="OverridesOrder"/>.</summary>
    [Authored] public int Order { get; set; }

    [Authored]
    public bool OverridesOrder
    {
        get => overridesOrder;
        set
        {
            if (overridesOrder == value) return;
            overridesOrder = value;
            if (renderer == null && !IsActiveAndEnabled) return;
            OnDisabled();
            OnEnabled();
        }
    }

    public Canvas Root
    {
        get
        {
            var root = this;
            while (Above(root) is { } above && above) root = above;
            return root;
        }
    }

    /// <summary>Pixels per local unit.</summary>
    public float ScaleFactor => Root.scale;
    float scale = 1;

    /// <summary>Builds all layouts and meshes now that would otherwise wait for the end of the frame.</summary>
    public static void ForceUpdate() => Layouts.Update();

    /// <summary>Null while another canvas draws this one's part.</summary>
    public CanvasRenderer? Renderer => renderer;
    internal Camera? ViewingCamera =>
        Mode == CanvasMode.Overlay ? null
        : Camera ? Camera
        : Graphics.Camera.Main;

    internal static Canvas? Above(Component from)
    {
        var parent = from.Object.Parent;
        return parent ? parent.GetInParents<Canvas>(true) : null;
    }

    /// <summary>Has the canvas that draws this object update its drawing order.</summary>
    internal static void MarkOrder(SceneObject at)
    {
        for (var o = at; o; o = o.Parent)
        {
            if (o.Get<Canvas>() is { } canvas && canvas && canvas.renderer != null)
            {
                canvas.renderer.OrderChanged = true;
                return;
            }
        }
    }

    internal override void OnAttached()
    {
        if (!Object.Rect) Object.Add<UIRect>();
    }

    protected override void OnCreated() => Fit();

    protected override void OnEnabled()
    {
        var above = Above(this);
        if (!above || overridesOrder)
        {
            renderer = new(this);
            Drawn.Add(this);
            Drawing.Add(renderer);
        }
        if (above) MarkOrder(above.Object);
    }

    protected override void OnDisabled()
    {
        if (renderer != null)
        {
            Drawing.Remove(renderer);
            Drawn.Remove(this);
            renderer = null;
        }
        if (Above(this) is { } above && above) MarkOrder(above.Object);
    }

    protected override void OnParentChanged()
    {
        if (!IsActiveAndEnabled) return;
        OnDisabled();
        OnEnabled();
        Fit();
    }

    /// <summary>Covers the screen, or what the camera sees of the canvas's plane.</summary>
    internal void Fit()
    {
        if (!Object || !Object.Rect || Mode == CanvasMode.World || Above(this)) return;
        var camera = ViewingCamera;
        var pixels = camera ? camera.PixelRect.Size : new Vector2(Display.Width, Display.Height);
        if (!scaler) scaler = Get<CanvasScaler>();
        var oldScale = scale;
        scale = scaler && scaler.Enabled ? scaler.GetScale(pixels) : 1;
        // Images choose their sprites by the pixels that they cover.
        if (scale != oldScale)
            foreach (var image in Object.GetAllInChildren<Image>(true)) image.MarkMesh();

        var rect = Rect;
        rect.AnchorMin = rect.AnchorMax = Vector2.Zero;
        rect.Pivot = new(0.5f);
        if (!camera) Stand(new(pixels / 2, 0), Quaternion.Identity, scale);
        else
        {
            var height = camera.Orthographic
                ? 2 * camera.OrthographicSize : 2 * PlaneDistance * MathF.Tan(camera.FieldOfView * MathF.PI / 360);
            var eye = camera.Object;
            Stand(eye.Position + eye.Forward * PlaneDistance, eye.Rotation, scale * height / pixels.Y);
        }
        // Set last, since components that hear of the new size may place themselves in the world.
        rect.SizeDelta = pixels / scale;
    }

    void Stand(Vector3 position, Quaternion rotation, float localScale)
    {
        // Called every frame: an unchanged placement must not count as a move.
        if (Object.LocalScale != new Vector3(localScale)) Object.LocalScale = new(localScale);
        if (Object.Rotation != rotation) Object.Rotation = rotation;
        if (Vector3.DistanceSquared(Object.Position, position) > 1e-8f) Object.Position = position;
    }
}
