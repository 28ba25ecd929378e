namespace Quillon.UI.Lists;

/// <summary>How lists glide on after a finger leaves them.</summary>
public sealed class FlowListConfig
{
    public bool EnableSmoothScrolling, OverrideDeceleration = true, ExtrapolateVelocity = true, EnableTouchEndBoost = true;
    public float GlobalDeceleration = 0.08f, ExtrapolationMultiplier = 0.9f, TouchUpMaxVelocityBoost = 2;
    public int NumFramesToExtrapolate = 5;
}

/// <summary>A scroll view that can carry on the way a finger was speeding up or slowing down when it left.</summary>
public class SmoothScrollRect : ScrollView
{
    Vector2[] velocityHistory = [];
    int velocityHistoryIndex;

    /// <summary>One for all lists. Without it they glide as the engine lets them.</summary>
    public static FlowListConfig? Config { get; set; }
    static bool IsSmoothing => Config is { EnableSmoothScrolling: true };

    protected override void OnCreated()
    {
        if (Config is null) return;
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
        base.OnEndDrag(e);
        if (IsSmoothing && velocityHistory.Length > 0) ApplyDragEndSmoothing(Config!);
    }

    void ApplyDragEndSmoothing(FlowListConfig config)
    {
        var oldest = velocityHistory[(velocityHistoryIndex + 1) % velocityHistory.Length];
        if (config.ExtrapolateVelocity) Velocity += (Velocity - oldest) * config.ExtrapolationMultiplier;
        if (config.EnableTouchEndBoost) Velocity *= config.TouchUpMaxVelocityBoost;
    }
}
