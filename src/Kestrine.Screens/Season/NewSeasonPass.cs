/*
 * Picks up unseen steps that unlock the season's pass, marks them as seen, and then opens either
 * the season dialog or an apology. SeasonDialog marks valid steps itself when it welcomes the pass
 * holder, so those don't open it again from here.
 */
using System.Collections;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Season;

/// <summary>
/// Shows the rewards of the season's pass to players who have just got it. If they got the pass after the season had ended, they can
/// contact customer support.
/// </summary>
public sealed class NewSeasonPass(
    UserTransactions userTransactions, TransactionStepRewarderHelper rewardHelper, ScreenManager screenManager,
    SeasonsFrontEnd seasonsFrontEnd, Signal<ShowPopupWithButtonsEvent> popupSignal) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.SeasonPremiumPass;

    public IEnumerator? TryShow()
    {
        List<SeasonPremiumPassUnlockTransansactionStep> steps =
            [.. userTransactions.GetUnseenSteps<SeasonPremiumPassUnlockTransansactionStep>()];
        if (steps.Count == 0) return null;
        var late = steps.FindAll(static step => !step.IsValidNow);
        // Late steps go first, and the others stay unseen for a later call. With one late step and
        // one valid step, this call apologises, and a later one can open the dialog.
        rewardHelper.SendTransactionStepsSeenAudit(late.Count > 0 ? late : steps);
        return late.Count > 0 ? Apologise() : screenManager.ShowDialog<SeasonDialog>();
    }

    IEnumerator Apologise()
    {
        var isOpen = true;
        var isWriting = false;
        popupSignal.Dispatch(new()
        {
            DescriptionLoc = TamberLang.GetTranslator("season-failed-premium-claim-body"),
            ButtonALoc = TamberLang.GetTranslator("season-failed-premium-claim-supportbtn"),
            ActionA = () =>
            {
                // Set before the call, so that a callback that runs at once isn't overwritten,
                // which would keep the loop below waiting forever.
                isWriting = true;
                seasonsFrontEnd.OpenCustomSupport(() => isWriting = false);
            },
            ButtonBLoc = TamberLang.GetTranslator("season-failed-premium-claim-closebtn"), OnClose = () => isOpen = false,
        });
        while (isOpen || isWriting) yield return null;
    }
}
