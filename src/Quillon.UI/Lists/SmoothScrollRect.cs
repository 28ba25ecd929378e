using System.Text.Json;

namespace Quillon.UI.Lists;

/// <summary>How lists glide on after a finger leaves them: content/ui/FlowListConfig.json, where there is one.</summary>
public sealed class FlowListConfig : Asset
{
    public const string ConfigName = "FlowListConfig";
    static readonly JsonSerializerOptions Fields = new() { IncludeFields = true, PropertyNameCaseInsensitive = true };

    static FlowListConfig() =>
        Assets.Register<FlowListConfig>(static (_, file) => JsonSerializer.Deserialize<FlowListConfig>(file, Fields)!, "ui", ".json");

    /// <summary>Null, without a warning, if the game has no such file: its lists then glide as the engine's do by default.</summary>
    internal static FlowListConfig? Load() => Assets.Has<FlowListConfig>(ConfigName) ? Assets.Load<FlowListConfig>(ConfigName) : null;

    public bool EnableSmoothScrolling, OverrideDeceleration = true, ExtrapolateVelocity = true, EnableTouchEndBoost = true;
    public float GlobalDeceleration = 0.08f, ExtrapolationMultiplier = 0.9f, TouchUpMaxVelocityBoost = 2;
    public int NumFramesToExtrapolate = 5;
}

/// <summary>A scroll view that can carry on the way a finger was speeding up or slowing down when it left.</summary>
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

    /// <summary>Settings for all lists. Null for the engine's own scrolling.</summary>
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
        // A finger that never held the list doesn't throw it.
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
