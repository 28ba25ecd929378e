namespace Quillon.UI.Console.Plugins;

/// <summary>One key opens the console and closes it.</summary>
public sealed class ZephCToggleOnKey : Component
{
    [Authored] public Key key = Key.Backquote;

    /// <summary>Null without a console.</summary>
    public static ZephCToggleOnKey? RegisterToConsole() =>
        ZephConsole.Exists ? ZephConsole.instance!.RegisterPlugin<ZephCToggleOnKey>() : null;

    protected override void OnUpdate()
    {
        if (!Input.WentDown(key)) return;
        var console = Get<ZephConsole>()!;
        console.Visible = !console.Visible;
    }
}

/// <summary>Opens the console when a finger rests in the screen's top left corner.</summary>
public sealed class ZephCVisibleOnPress : Component
{
    [Authored] public float secsRequiredToPress = 1;
    /// <summary>In pixels.</summary>
    [Authored] public Vector2 pressArea = new(100, 100);

    float secsPressed;

    /// <summary>Null without a console.</summary>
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
