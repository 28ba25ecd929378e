using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Journey;

/// <summary>
/// Shows the new venue to which the player's stars have brought them. Until they have seen it, they stay in the previous venue.
/// </summary>
public sealed class VenueUnlocked(
    UserTransactions userTransactions, StarMilestonesScreenController starMilestonesScreenController, HomePopups homePopups) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.VenueUnlocked;

    public IEnumerator? TryShow() =>
        !homePopups.DisableVenueUnlockUI && userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().Any()
            ? starMilestonesScreenController.ShowCoroutine() : null;
}
