/*
 * Turns the reward step inside a gift into a picture, a state and a text, and settles the step
 * when the dialog closes. FindReward looks at only the first unseen child of a gift, and returns
 * it if ToTemplate can convert it. Setup uses the same conversion, so a step from FindReward has a
 * template to show. Setup must run before the dialog closes, because TransitionOut works on the
 * step that it stored.
 */
using System.Collections;

namespace Kestrine.Screens.Rewards;

/// <summary>Has a state for each kind of gift. Wishlist boxes use the same state as all other boxes.</summary>
public sealed class DeeplinkGenericRewardStates : TypedFlowMultiToggle<DeeplinkGenericRewardStates.State>
{
    public enum State { Currency = 0, Song = 1, GachaBox = 2, WishlistNeedMoreLikedSongs = 3, HardGatePass = 4 }

    /// <summary>
    /// A hard gate pass has no arm of its own: it reaches the last one, as does null.
    /// </summary>
    public void Show(BaseRewardTemplate? reward)
    {
        Setup();
        Choose(reward switch
        {
            CurrencyRewardTemplate => State.Currency,
            BeatmapRewardTemplate => State.Song,
            GachaBoxRewardTemplate => State.GachaBox,
            _ => State.HardGatePass,
        }, State.Currency, State.HardGatePass);
    }
}

/// <summary>
/// Shows a gift that the player got by a link or from the server. Currencies fly from here to the bar. Songs and boxes are shown separately
/// afterwards.
/// </summary>
public sealed class PromoRewardClaimDialog : UIDialog
{
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;

    [Authored] RewardElement? rewardElement = null;
    [Authored] UIButton? claimButton = null;
    [Authored] TamberText? textLabel = null;
    [Authored] DeeplinkGenericRewardStates? rewardState = null;

    TransactionStep accompanyingRewardTransactionStep = null!;

    [Inject]
    void Listen() => AddExits(claimButton);

    /// <summary>Returns the reward that a gift contains. Null if the step isn't a gift, or if its reward is shown in another way.</summary>
    public static TransactionStep? FindReward(TransactionStep step) =>
        step is DeepLinkRewardCollectionTransactionStep or RewardGiftedTransactionStep
            && step.GetUnseenChildTransactionSteps() is [var reward, ..] && ToTemplate(reward) != null ? reward : null;

    /// <summary>
    /// Null here makes FindReward reject the step, so a currency step with an AmountGained of 0
    /// opens no dialog. Both kinds of box step become the same template, which is why Show can't
    /// tell a wishlist box from another box.
    /// </summary>
    static BaseRewardTemplate? ToTemplate(TransactionStep step) => step switch
    {
        CurrencyTransactionStep { AmountGained: > 0, Currency: { } currency } gain =>
            new CurrencyRewardTemplate(currency.Root) { Currency = currency, Amount = gain.AmountGained },
        SongAddedTransactionStep { Beatmap: { } beatmap } => new BeatmapRewardTemplate(beatmap.Root) { Beatmap = beatmap },
        GachaBoxTransactionStep { GachaBox.box: { } box } => new GachaBoxRewardTemplate(box.Root) { GachaBox = box },
        LikeSongsToOpenWishlistTransactionStep { GachaBox.box: { } box } => new GachaBoxRewardTemplate(box.Root) { GachaBox = box },
        BasicRewardTransactionStep { RewardTemplate: HardGatePassRewardTemplate pass } => pass,
        _ => null,
    };

    public void Setup(TransactionStep reward)
    {
        Logger.LogCh("DeeplinkRewards", "Generic reward dialog, show:", reward.GetType().Name);
        accompanyingRewardTransactionStep = reward;
        var present = ToTemplate(reward);
        if (rewardElement) rewardElement.Setup(present);
        if (rewardState) rewardState.Show(present);
        if (claimButton is UIButtonText labelled) labelled.SetLoc("deeplink-reward-dialog-button-claim");
        if (!textLabel) return;
        // The parent step decides the text: a gift's own message is shown as it is, a gift without
        // one gets a standard text, and a step with another parent, such as a deep link, gets the
        // link text.
        if (reward.ParentStep is not RewardGiftedTransactionStep gift) textLabel.SetLoc("deeplink-reward-dialog-text");
        else if (gift.Message is { } message) textLabel.SetLocalisedText(message);
        else textLabel.SetLoc("dialog-gift-received");
    }

    /// <summary>
    /// The base transition comes last, so the dialog stays until the currencies have landed.
    /// </summary>
    protected override IEnumerator TransitionOut()
    {
        if (accompanyingRewardTransactionStep is CurrencyTransactionStep gain)
        {
            // Without a reward element, the currencies start from the dialog's own rectangle.
            yield return currencyCollector.CollectCurrencies(rewardElement ? rewardElement.Rect : Object.Rect, [gain]);
            yield return currencyCollector.WaitUntilLanded();
        }
        // Song and box steps aren't reported as seen here, since they are still to be shown after
        // this dialog.
        if (accompanyingRewardTransactionStep is CurrencyTransactionStep or BasicRewardTransactionStep)
            rewardHelper.SendTransactionStepSeenAudit(accompanyingRewardTransactionStep);
        yield return base.TransitionOut();
    }
}
