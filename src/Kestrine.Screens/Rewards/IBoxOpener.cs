using System.Collections;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Rewards;

/// <summary>Opens the player's new boxes on a stage.</summary>
public interface IBoxOpener
{
    /// <summary>
    /// Opens boxes. The routine ends when the stage has closed, and the currencies from the boxes have started flying to the bar.
    /// </summary>
    IEnumerator Show(IReadOnlyList<GachaBoxBoxProvider> boxes, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination = default);
}
