namespace Kestrine.Screens.Events;

/// <summary>A button that is highlighted only on the panel in front, so that one of several events stands out.</summary>
public sealed class EventButtonHighlight : Component
{
    [Authored] Image face = null!;
    [Authored] Sprite calling = null!, quiet = null!;

    EventElement? panel;

    protected override void OnStarted() => panel = GetInParents<EventElement>(includeInactive: true);

    protected override void OnUpdate() => face.Sprite = panel is { IsInFront: false } ? quiet : calling;
}
