namespace Kestrine.Screens.Events;

/// <summary>Calls for a touch on the panel in front only, so that of several events one is the first to see.</summary>
public sealed class EventCallButton : Component
{
    [Authored] Image face = null!;
    [Authored] Sprite calling = null!, quiet = null!;

    EventElement? panel;

    protected override void OnStarted() => panel = GetInParents<EventElement>(includeInactive: true);

    protected override void OnUpdate() => face.Sprite = panel is { IsInFront: false } ? quiet : calling;
}
