using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Season;

/// <summary>Somebody who has just got the pass sees at once what it gives.</summary>
public sealed class NewSeasonPass(
    UserTransactions userTransactions, TransactionStepRewarderHelper rewardHelper, ScreenManager screenManager, UIContainer uiContainer) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.SeasonPremiumPass;

    public IEnumerator? TryShow() =>
        userTransactions.GetUnseenSteps<SeasonPremiumPassUnlockTransansactionStep>().FirstOrDefault() is { } step ? Show(step) : null;

    IEnumerator Show(SeasonPremiumPassUnlockTransansactionStep step)
    {
        rewardHelper.SendTransactionStepSeenAudit(step);
        // It was bought in the season's dialog, which has shown it already.
        if (uiContainer.GetScreen<SeasonDialog>() is { } open && open && open.State != ScreenState.Inactive) yield break;
        // The player may come back when its season is over.
        if (step.IsValidNow) yield return screenManager.ShowDialog<SeasonDialog>();
    }
}
