namespace Quillon.UI.Animation.Chains;

/// <summary>Determines when a chain continues with its next step.</summary>
public enum ContinueMode { ContinueAutomatically, ContinueOnAnyInput, ContinueOnButton, ContinueOnEvent, ContinueAfterTime }

static class ChainInput
{
    /// <summary>Whether a finger or the mouse was pressed in this frame.</summary>
    public static bool WentDown
    {
        get
        {
            foreach (var touch in Input.TouchEvents) if (touch.Phase == TouchPhase.Began) return true;
            return false;
        }
    }

    public static void Listen(Button? button, Action clicked)
    {
        if (button != null) button.Clicked += clicked;
    }

    public static void Switch(SceneObject?[] on, SceneObject?[] off)
    {
        foreach (var o in on) if (o != null) o.Active = true;
        foreach (var o in off) if (o != null) o.Active = false;
    }
}
