namespace Gallery.Scenes.Toolkit;

/// <summary>
/// Three panels: on a canvas in front of the camera, on one that turns in the world, and on one that covers everything. A panel grows for a
/// moment when it is tapped.
/// </summary>
public sealed class Canvases : GalleryScene
{
    readonly List<Canvas> canvases = [];
    readonly Dictionary<SceneObject, float> jumps = [];

    public override void Build()
    {
        var camera = AddCamera(new(0, 0, -10));
        new SceneObject("Events").Add<EventDispatcher>();
        foreach (var mode in (ReadOnlySpan<CanvasMode>)[CanvasMode.Camera, CanvasMode.World, CanvasMode.Overlay])
        {
            var o = new SceneObject($"{mode}");
            o.Add<CanvasScaler>().ReferenceSize = new(720, 1280);
            var canvas = o.Add<Canvas>();
            (canvas.Mode, canvas.Camera, canvas.PlaneDistance) = (mode, camera, 20);
            if (mode == CanvasMode.World)
            {
                canvas.Rect.SizeDelta = new(720, 1280);
                o.LocalPosition = default;
                o.LocalScale = new(0.008f);
            }
            var panel = Interface.AddImage(canvas, "Panel", 110, 80 + canvases.Count * 390, 500, 340, Interface.Panel, Interface.Round);
            Interface.AddLabel(panel, $"{mode}", 70, Interface.Porcelain);
            panel.Object.Add<Button>().Clicked += () => jumps[panel.Object] = 1;
            canvases.Add(canvas);
        }
    }

    public override void Update(float time)
    {
        canvases[1].Object.LocalAngles = new(0, MathF.Sin(time * 3) * 60, 0);
        foreach (var (panel, jump) in jumps.ToArray())
        {
            panel.LocalScale = new(1 + 0.3f * jump);
            jumps[panel] = Math.Max(0, jump - 0.03f);
        }
        // Taps each panel while the one in the world is turned.
        if (Duration <= 0 || time is < 1 or > 1.02f) return;
        foreach (var canvas in canvases)
        {
            var at = canvas.Object.Children[0].Rect!.ScreenArea.Center;
            Input.Inject(200, TouchPhase.Began, at);
            Input.Inject(200, TouchPhase.Ended, at);
        }
    }
}
