namespace Quillon.UI.Shading;

/// <summary>What developers set for all lit things at once: a view of one part of their colour alone.</summary>
public static class GlobalShaderDefines
{
    public enum DebugMode { None, Albedo, Normals, Light, Shadow, Fog }

    const string Keyword = "_DEBUG";
    static readonly int modeId = Shader.Property("DEBUG_MODE");

    public static DebugMode Mode { get; private set; }

    static GlobalShaderDefines() => Engine.Resetting += static () => Mode = DebugMode.None;

    public static void SetDebugMode(DebugMode mode)
    {
        Mode = mode;
        Shader.SetGlobal(modeId, (float)mode);
        Shader.SetKeyword(Keyword, mode != DebugMode.None);
    }
}

/// <summary>A tap shows the next part of what makes up the colours, a long press all of them again, or the first part.</summary>
public sealed class PBRDebugModeToggle : Component
{
    const double LongPressSeconds = 2;
    double pressed;

    protected override void OnUpdate()
    {
        foreach (var touch in Input.TouchEvents)
        {
            if (touch.Phase == TouchPhase.Began) pressed = touch.Time;
            if (touch.Phase != TouchPhase.Ended) continue;
            var next = GlobalShaderDefines.Mode + 1;
            if (touch.Time - pressed > LongPressSeconds)
                next = GlobalShaderDefines.Mode == GlobalShaderDefines.DebugMode.None ? next : GlobalShaderDefines.DebugMode.None;
            GlobalShaderDefines.SetDebugMode(Enum.IsDefined(next) ? next : GlobalShaderDefines.DebugMode.None);
        }
    }
}
