using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Journey;

/// <summary>The stars have brought the player to a new venue. They move there once they have seen it.</summary>
public sealed class VenueUnlocked(
    UserTransactions userTransactions, StarMilestonesScreenController starMilestonesScreenController, HomePopups homePopups) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.VenueUnlocked;

    public IEnumerator? TryShow() =>
        !homePopups.DisableVenueUnlockUI && userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().Any()
            ? starMilestonesScreenController.ShowCoroutine() : null;
}
