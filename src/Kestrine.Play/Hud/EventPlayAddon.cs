using Kestrine.Game.Widgets;

namespace Kestrine.Play.Hud;

/// <summary>
/// What it costs to end an event's song early: one of the plays that the event counts, or all that was collected for it.
/// </summary>
public sealed class EventPlayAddon : BasicRefreshAddon
{
    [Inject] readonly GameSetup gameSetup = null!;

    [Authored] TamberText text = null!;

    public override void Refresh()
    {
        Object.Active = gameSetup.AssociatedLiveOpsEvent != null;
        text.SetLoc(gameSetup.AssociatedLiveOpsEvent is LiveOpsTotaliserEventTemplate ? "pause-confirm-tour" : "pause-confirm-event");
    }
}
