using Kestrine.Game.Widgets;

namespace Kestrine.Play.Hud;

/// <summary>
/// Tells players what they lose if they end an event's song early: one of their tries in the event, or everything collected in the song.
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
