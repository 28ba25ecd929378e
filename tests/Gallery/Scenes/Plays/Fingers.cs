/*
 * Logs the engine's pause, focus, quit and resize events as well as typed text, and moves one glow
 * sprite per touch. Build makes the camera, subscribes the log lines and turns text input on.
 * Update first injects its own touches when a time step is set, then reads the touches and finds
 * or makes a light by touch id.
 */
namespace Gallery.Scenes.Plays;

/// <summary>A light under every finger. All other input is written to the log.</summary>
public sealed class Fingers : GalleryScene
{
    readonly Dictionary<int, SceneObject> lights = [];
    Camera camera = null!;

    public override float Duration => 1;

    public override void Build()
    {
        camera = AddCamera(new(0, 0, -10));
        Engine.Paused += paused => EngineLog.Info(paused ? "paused" : "going on");
        Engine.FocusChanged += focused => EngineLog.Info(focused ? "has the focus" : "lost the focus");
        Engine.Quitting += () => EngineLog.Info("quitting");
        Display.Resized += () => EngineLog.Info($"{Display.Width} x {Display.Height}");
        Input.TextInputActive = true;
    }

    public override void Update(float time)
    {
        // Two fingers draw circles, so that the film strip has something to show.
        if (Time.Step != null)
        {
            for (var finger = 1; finger <= 2; finger++)
            {
                // The factor is -1 for finger 1 and 1 for finger 2, so they circle in opposite
                // directions around (180, 180) and (180, 360).
                var (sin, cos) = MathF.SinCos(time * 5 * (finger * 2 - 3));
                Input.Inject(
                    finger, time == 0 ? TouchPhase.Began : TouchPhase.Moved, new Vector2(180, 180 * finger) + new Vector2(cos, sin) * 100);
            }
        }
        if (Input.TypedText.Length > 0) EngineLog.Info($"typed {Input.TypedText}");
        foreach (var touch in Input.Touches)
        {
            if (!lights.TryGetValue(touch.Id, out var light))
            {
                lights[touch.Id] = light = new("Light");
                light.Add<SpriteRenderer>(
                    r => (r.Sprite, r.Size, r.Color) = (Assets.Load<Sprite>("ui/glow"), new(3, 3), Color.FromRgba(0xFFC14DFF)));
            }
            // The depth of 10 equals the camera's distance from z = 0.
            light.Position = camera.ScreenToWorld(new(touch.Position, 10));
            // A light whose touch ends is hidden but stays in the dictionary, ready for the same
            // id.
            light.Active = touch.Phase is not (TouchPhase.Ended or TouchPhase.Canceled);
        }
    }
}
