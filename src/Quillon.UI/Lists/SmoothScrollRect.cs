using System.Text.Json;

namespace Quillon.UI.Lists;

/// <summary>
/// Settings for how lists continue to glide after a drag. They are loaded from content/ui/FlowListConfig.json, if that exists.
/// </summary>
public sealed class FlowListConfig : Asset
{
    public const string ConfigName = "FlowListConfig";
    static readonly JsonSerializerOptions Fields = new() { IncludeFields = true, PropertyNameCaseInsensitive = true };

    static FlowListConfig() =>
        Assets.Register<FlowListConfig>(static (_, file) => JsonSerializer.Deserialize<FlowListConfig>(file, Fields)!, "ui", ".json");

    /// <summary>
    /// Loads the settings. Returns null, without a warning, if the game has no such file: its lists then scroll like the engine's own.
    /// </summary>
    internal static FlowListConfig? Load() => Assets.Has<FlowListConfig>(ConfigName) ? Assets.Load<FlowListConfig>(ConfigName) : null;

    public bool EnableSmoothScrolling, OverrideDeceleration = true, ExtrapolateVelocity = true, EnableTouchEndBoost = true;
    public float GlobalDeceleration = 0.08f, ExtrapolationMultiplier = 0.9f, TouchUpMaxVelocityBoost = 2;
    public int NumFramesToExtrapolate = 5;
}

/// <summary>A scroll view that can continue a finger's acceleration or slowdown after the finger is lifted.</summary>
public class SmoothScrollRect : ScrollView
{
    Vector2[] velocityHistory = [];
    int velocityHistoryIndex;

    static FlowListConfig? config;
    static bool hasLookedForConfig;

    static SmoothScrollRect() => Engine.Resetting += static () =>
    {
        config = null;
        hasLookedForConfig = false;
    };

    /// <summary>The settings for all lists. Null if they scroll like the engine's own.</summary>
    public static FlowListConfig? Config
    {
        get
        {
            if (!hasLookedForConfig) Config = FlowListConfig.Load();
            return config;
        }
        set
        {
            config = value;
            hasLookedForConfig = true;
        }
    }

    static bool IsSmoothing => Config is { EnableSmoothScrolling: true };

    protected override void OnCreated()
    {
        if (!Config) return;
        velocityHistory = new Vector2[Math.Max(1, Config.NumFramesToExtrapolate)];
        if (IsSmoothing && Config.OverrideDeceleration) DecelerationRate = Config.GlobalDeceleration;
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (!IsSmoothing || velocityHistory.Length == 0) return;
        velocityHistoryIndex = (velocityHistoryIndex + 1) % velocityHistory.Length;
        velocityHistory[velocityHistoryIndex] = Velocity;
    }

    public override void OnEndDrag(PointerEvent e)
    {
        var wasDragged = IsDragged;
        base.OnEndDrag(e);
        // The list's speed is only adjusted if the finger has dragged this list.
        if (wasDragged && !IsDragged) ApplyDragEndSmoothing();
    }

    protected virtual void ApplyDragEndSmoothing()
    {
        if (Config is not { EnableSmoothScrolling: true } settings || velocityHistory.Length == 0) return;
        var oldest = velocityHistory[(velocityHistoryIndex + 1) % velocityHistory.Length];
        if (settings.ExtrapolateVelocity) Velocity += (Velocity - oldest) * settings.ExtrapolationMultiplier;
        if (settings.EnableTouchEndBoost) Velocity *= settings.TouchUpMaxVelocityBoost;
    }
}
