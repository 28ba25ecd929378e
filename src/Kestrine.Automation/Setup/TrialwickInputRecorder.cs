using System.Globalization;

namespace Kestrine.Automation.Setup;

/// <summary>Records the tester's taps as lines of a script. <see cref="RecordTouchInput"/> has to be called once per frame.</summary>
public abstract class TrialwickInputRecorder
{
    enum MouseState { None, Down, Up }

    MouseState mouseState;
    /// <summary>The object that was hit when the finger came down. When the finger lifts, the tap may have closed it already.</summary>
    SceneObject? touched;
    double timeOfLastTouch;

    public void StartRecording(List<string> stepsToAdd) => timeOfLastTouch = Time.Unscaled;

    public void StopRecording(List<string> stepsToAdd) => AddWait(stepsToAdd);

    /// <summary>Records this frame's touches. Returns whether they added a line.</summary>
    public bool RecordTouchInput(List<string> stepsToAdd)
    {
        Vector2 at = default;
        foreach (var touch in Input.TouchEvents)
        {
            at = touch.Position;
            if (touch.Phase == TouchPhase.Began)
            {
                mouseState = MouseState.Down;
                touched = Finger.FindHit(at);
            }
            else if (touch.Phase == TouchPhase.Ended && mouseState == MouseState.Down) mouseState = MouseState.Up;
        }

        if (mouseState != MouseState.Up) return false;
        mouseState = MouseState.None;
        var before = stepsToAdd.Count;

        // If the finger was lifted outside the touched object, it was no tap.
        if (touched && touched.Rect!.ContainsScreenPoint(at))
        {
            AddWait(stepsToAdd);
            stepsToAdd.Add(GetTapGameStep(touched) ?? GetTapStep(touched));
        }

        timeOfLastTouch = Time.Unscaled;
        return stepsToAdd.Count > before;
    }

    void AddWait(List<string> stepsToAdd)
    {
        if (Time.Unscaled - timeOfLastTouch is > 0 and var elapsed) stepsToAdd.Add(GetWaitStep(elapsed));
    }

    /// <summary>Returns the line for one of the game's own controls. Null for other objects.</summary>
    protected virtual string? GetTapGameStep(SceneObject touchedObject) => null;

    static string GetTapStep(SceneObject touchedObject) =>
        touchedObject.GetInParents<Toggle>() is { } toggle ? GetToggleStep(toggle.Object)
        : touchedObject.GetInParents<Button>() is { } button ? GetPressStep(button.Object)
        : $"// Unknown Hit Object: {TrialwickObjectPath.Describe(touchedObject)}\n";

    protected static string GetToggleStep(SceneObject toggle) => $"and toggle \"{TrialwickObjectPath.Describe(toggle)}\"";
    protected static string GetPressStep(SceneObject button) => $"and press button \"{TrialwickObjectPath.Describe(button)}\"";

    public static string GetWaitStep(double seconds)
    {
        var whole = (long)seconds;
        var milliseconds = (int)(seconds % 1 * 1000);
        return string.Create(CultureInfo.InvariantCulture,
            $"and wait {(whole > 0 ? $"{whole} seconds " : "")}{(milliseconds > 0 ? $"{milliseconds} milliseconds" : "")}");
    }
}

public sealed class GameTrialwickInputRecorder : TrialwickInputRecorder
{
    protected override string? GetTapGameStep(SceneObject touchedObject) =>
        touchedObject.GetInParents<UIToggle>() is { } toggle ? GetToggleStep(toggle.Object)
        : touchedObject.GetInParents<UIButton>() is { } button ? GetPressStep(button.Object) : null;
}
