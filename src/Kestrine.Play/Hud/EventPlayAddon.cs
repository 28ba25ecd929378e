using Kestrine.Game.Widgets;

namespace Kestrine.Play.Hud;

/// <summary>
/// Tells what the player loses by ending an event's song early: one of the event's plays, or all that was collected in the song.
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
