using Vantor.Graphics;

namespace Vantor.UI;

public enum CanvasMode : byte { Overlay, Camera, World }

/// <summary>
/// Draws the UI elements among its object's descendants. A nested canvas can hide its elements or change their drawing order, while their
/// objects stay active.
/// </summary>
public sealed class Canvas : Component
{
    /// <summary>The enabled canvases that draw themselves: outermost ones, and those with an order of their own.</summary>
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
            // An unchanged mode must not call Fit. When a nested canvas is copied, its mode is set before its parent, so Fit would treat
            // the copy as an outermost canvas.
            if (mode == value) return;
            mode = value;
            Fit();
        }
    }

    /// <summary>The camera that shows the canvas, unless it's an overlay. Null for the main camera.</summary>
    [Authored] public Camera? Camera { get; set; }
    [Authored] public float PlaneDistance { get; set; } = 100;
    /// <summary>
    /// The drawing order. Canvases with a higher order are in front. On nested canvases, it only has an effect with <see
    /// cref="OverridesOrder"/>.
    /// </summary>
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

    /// <summary>The number of screen pixels per local unit.</summary>
    public float ScaleFactor => Root.scale;
    float scale = 1;

    /// <summary>Updates all layouts and meshes now, instead of at the end of the frame.</summary>
    public static void ForceUpdate() => Layouts.Update();

    /// <summary>Draws the canvas. Null if another canvas draws its content.</summary>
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

    /// <summary>Makes the canvas that draws this object update its drawing order.</summary>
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

    /// <summary>Gives the canvas the size of the screen, or of the area that its camera sees at the canvas's distance.</summary>
    internal void Fit()
    {
        if (!Object || !Object.Rect || Mode == CanvasMode.World || Above(this)) return;
        var camera = ViewingCamera;
        var pixels = camera ? camera.PixelRect.Size : new Vector2(Display.Width, Display.Height);
        if (!scaler) scaler = Get<CanvasScaler>();
        var oldScale = scale;
        scale = scaler && scaler.Enabled ? scaler.GetScale(pixels) : 1;
        // The images' meshes are updated, since images choose their sprites by the number of pixels that they cover.
        if (scale != oldScale)
            foreach (var image in Object.GetAllInChildren<Image>(true)) image.MarkMesh();

        var rect = Rect;
        rect.AnchorMax = Vector2.Zero;
        rect.AnchorMin = Vector2.Zero;
        rect.Pivot = new(0.5f);
        if (!camera) Stand(new(pixels / 2, 0), Quaternion.Identity, scale);
        else
        {
            var height = camera.Orthographic
                ? 2 * camera.OrthographicSize : 2 * PlaneDistance * MathF.Tan(camera.FieldOfView * MathF.PI / 360);
            var eye = camera.Object;
            Stand(eye.Position + eye.Forward * PlaneDistance, eye.Rotation, scale * height / pixels.Y);
        }
        // Set last, since components that are notified of the new size may place themselves in the world.
        rect.SizeDelta = pixels / scale;
    }

    void Stand(Vector3 position, Quaternion rotation, float localScale)
    {
        // This is called every frame, and an unchanged position must not count as a movement.
        if (Object.LocalScale != new Vector3(localScale)) Object.LocalScale = new(localScale);
        if (Object.Rotation != rotation) Object.Rotation = rotation;
        if (Vector3.DistanceSquared(Object.Position, position) > 1e-8f) Object.Position = position;
    }
}
