namespace Kestrine.Game.UI.Controls;

/// <summary>Sets the drag threshold to a length on the physical screen, whatever its resolution. Shorter movements count as taps.</summary>
public sealed class PhysicalDragThreshold : Component
{
    const float kInchToCM = 2.54f;
    const float kFallbackDPI = 326;
    const float DefaultLengthInCM = 0.25f;

    [Inject(Optional = true)] EventDispatcher? eventSystem = null;
    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfigHandle = null;

    protected override void OnStarted()
    {
        if (!eventSystem)
            eventSystem = Get<EventDispatcher>();
        Apply();
        Display.Resized += Apply;
    }

    protected override void OnDestroyed() => Display.Resized -= Apply;

    void Apply() => Apply(eventSystem, gameConfigHandle?.Data);

    public static void Apply(EventDispatcher? eventSystem, GameConfig? gameConfig)
    {
        var dpi = Display.Dpi > 0 ? Display.Dpi : kFallbackDPI;
        var length = gameConfig is { UIConfig.dragThresholdInCM: > 0.01f and var configured } ? configured : DefaultLengthInCM;
        if (eventSystem)
            eventSystem.DragThreshold = (int)(dpi / kInchToCM * length);
    }
}
