using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;

namespace Kestrine.Screens.Totaliser;

/// <summary>Shows the event's icon during the intro of one of its songs, and whether a booster will be used.</summary>
public sealed class TotaliserEvent_IntroOverlay : BaseLiveOpsEventSongIntroOverlay<LiveOpsTotaliserEvent>
{
    [Authored] TotaliserEvent_InfoElement infoElement = null!;
    /// <summary>Has the state "has-booster".</summary>
    [Authored] FlowMultiToggle toggle = null!;

    protected override void Populate(LiveOpsTotaliserEvent game)
    {
        infoElement.Setup(game);
        toggle["has-booster"] = game.NumberBoostersLeft > 0;
    }
}
