using System.Collections;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Rewards;

/// <summary>Opens the boxes among a player's rewards on its stage.</summary>
public interface IBoxOpener
{
    /// <summary>Opens boxes. Ends when the stage has gone, and the currencies from the boxes are on their way to the bar.</summary>
    IEnumerator Show(IReadOnlyList<GachaBoxBoxProvider> boxes, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination = default);
}
