using System.Text;

namespace Quillon.UI.Shading;

/// <summary>A debug mode for all lit materials, in which only one component of their colours is shown.</summary>
public static class GlobalShaderDefines
{
    public enum DebugMode { None, Albedo, Normals, Light, Specular, Reflectivity, Smoothness, Fog }

    /// <summary>The debug mode at the game's start, read from content/shaders/DefaultGlobalShaderDefines.txt if that exists.</summary>
    sealed class Defaults(DebugMode debugMode) : Asset
    {
        public const string Id = "DefaultGlobalShaderDefines";

        static Defaults() => Assets.Register<Defaults>(
            static (_, file) => new(Enum.Parse<DebugMode>(Encoding.UTF8.GetString(file), ignoreCase: true)), "shaders", ".txt");

        public void SetupKeywords() => SetDebugMode(debugMode);
    }

    const string Keyword = "_DEBUG";
    static readonly int modeId = Shader.Property("DEBUG_MODE");

    public static DebugMode Mode { get; private set; }

    static GlobalShaderDefines() => Engine.Resetting += static () => Mode = DebugMode.None;

    public static void SetupDefault()
    {
        if (Assets.Has<Defaults>(Defaults.Id) && Assets.Load<Defaults>(Defaults.Id) is { } defaults && defaults) defaults.SetupKeywords();
    }

    public static void SetDebugMode(DebugMode mode)
    {
        Mode = mode;
        Shader.SetGlobal(modeId, (float)mode);
        Shader.SetKeyword(Keyword, mode != DebugMode.None);
    }
}

/// <summary>
/// Switches the debug mode: a tap shows the next component of the colours; a long press shows the normal colours, or the last component
/// again.
/// </summary>
public sealed class PBRDebugModeToggle : Component
{
    const double LongPressSeconds = 2;
    // The touch of the first finger. Other fingers are ignored.
    Touch? press;
    GlobalShaderDefines.DebugMode lastSeen = GlobalShaderDefines.DebugMode.Albedo;

    protected override void OnUpdate()
    {
        foreach (var touch in Input.TouchEvents)
        {
            if (touch.Phase == TouchPhase.Began) press ??= touch;
            if (touch.IsDown || press is not { } began || began.Id != touch.Id) continue;
            press = null;
            if (touch.Phase == TouchPhase.Ended) Switch(isLongPress: touch.Time - began.Time > LongPressSeconds);
        }
    }

    protected override void OnDisabled() => press = null;

    void Switch(bool isLongPress)
    {
        var isShown = GlobalShaderDefines.Mode != GlobalShaderDefines.DebugMode.None;
        if (isShown) lastSeen = GlobalShaderDefines.Mode;
        var next = GlobalShaderDefines.Mode + 1;
        if (isLongPress) next = isShown ? GlobalShaderDefines.DebugMode.None : lastSeen;
        GlobalShaderDefines.SetDebugMode(Enum.IsDefined(next) ? next : GlobalShaderDefines.DebugMode.None);
    }
}
