using Kestrine.Game.Widgets;

namespace Kestrine.Play.Hud;

/// <summary>Seen where an event counts its plays: one that is ended early is used up, too.</summary>
public sealed class EventPlayAddon : BasicRefreshAddon
{
    [Inject] readonly GameSetup gameSetup = null!;

    public override void Refresh() =>
        Object.Active = gameSetup.AssociatedLiveOpsEvent is LiveOpsLeaderboardEventTemplate or LiveOpsSongShuffleEventTemplate;
}
