using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Season;

/// <summary>Somebody who has just got the pass sees at once what it gives.</summary>
public sealed class NewSeasonPass(
    UserTransactions userTransactions, TransactionStepRewarderHelper rewardHelper, ScreenManager screenManager) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.SeasonPremiumPass;

    public IEnumerator? TryShow() =>
        userTransactions.GetUnseenSteps<SeasonPremiumPassUnlockTransansactionStep>().FirstOrDefault() is { } step ? Show(step) : null;

    IEnumerator Show(SeasonPremiumPassUnlockTransansactionStep step)
    {
        rewardHelper.SendTransactionStepSeenAudit(step);
        // The player may come back when its season is over.
        if (step.IsValidNow) yield return screenManager.ShowDialog<SeasonDialog>();
    }
}
