namespace Quillon.UI.Console.Plugins;

/// <summary>Opens and closes the console with a key.</summary>
public sealed class ZephCToggleOnKey : Component
{
    [Authored] public Key key = Key.Backquote;

    /// <summary>Adds the plugin to the console. Null if there is no console.</summary>
    public static ZephCToggleOnKey? RegisterToConsole() =>
        ZephConsole.Exists ? ZephConsole.instance!.RegisterPlugin<ZephCToggleOnKey>() : null;

    protected override void OnUpdate()
    {
        if (!Input.WentDown(key)) return;
        var console = Get<ZephConsole>()!;
        console.Visible = !console.Visible;
    }
}

/// <summary>Opens the console when a finger is held in the screen's top left corner.</summary>
public sealed class ZephCVisibleOnPress : Component
{
    [Authored] public float secsRequiredToPress = 1;
    /// <summary>The size of the area in which presses count, in pixels.</summary>
    [Authored] public Vector2 pressArea = new(100, 100);

    float secsPressed;

    /// <summary>Adds the plugin to the console. Null if there is no console.</summary>
    public static ZephCVisibleOnPress? RegisterToConsole() =>
        ZephConsole.Exists ? ZephConsole.instance!.RegisterPlugin<ZephCVisibleOnPress>() : null;

    protected override void OnUpdate()
    {
        if (!Input.AnyTouchDown)
        {
            secsPressed = 0;
            return;
        }
        var at = Input.PointerPosition;
        if (at.X >= pressArea.X || at.Y < Display.Height - pressArea.Y) return;
        secsPressed += Time.UnscaledDelta;
        if (secsPressed < secsRequiredToPress) return;
        secsPressed = 0;
        Get<ZephConsole>()!.Visible = true;
    }
}
