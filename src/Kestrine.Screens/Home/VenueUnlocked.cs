using System.Collections;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Home;

/// <summary>The stars have brought the player to a new venue. They move there once they have seen it.</summary>
public sealed class VenueUnlocked(UserTransactions userTransactions, ScreenManager screenManager, TransactionStepRewarderHelper rewardHelper) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.VenueUnlocked;

    public IEnumerator? TryShow() => userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().FirstOrDefault() is { } step ? Show(step) : null;

    IEnumerator Show(VenueUnlockedTransactionStep step)
    {
        if (step.Venue is { } venue)
            yield return screenManager.ShowDialog<GenericRewardScreen>(screen => screen.Setup(new VenueRewardTemplate(venue.Root) { Venue = venue }));
        rewardHelper.SendTransactionStepSeenAudit(step);
    }
}
