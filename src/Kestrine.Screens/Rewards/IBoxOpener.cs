using System.Collections;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Rewards;

/// <summary>Has the stage on which boxes open. Those among a player's rewards are shown there.</summary>
public interface IBoxOpener
{
    /// <summary>Ends when the stage has gone, and what the boxes paid is on its way to the bar.</summary>
    IEnumerator Show(IReadOnlyList<GachaBoxBoxProvider> boxes, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination = default);
}
