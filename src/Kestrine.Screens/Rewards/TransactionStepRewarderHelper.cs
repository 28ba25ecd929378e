using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.PlayerName;

namespace Kestrine.Screens.Rewards;

/// <summary>Marks rewards as seen in the player's profile, and shows rewards that no other class shows.</summary>
public sealed class TransactionStepRewarderHelper
{
    const string Channel = "Rewarding";

    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject(Optional = true)] readonly Signal<RefreshCampaignGachaBoxVisuals>? boxesChanged = null;

    /// <summary>
    /// Marks a reward as seen, and shows it. If the game is closed meanwhile, the player has the reward anyway, and it isn't shown again.
    /// </summary>
    public IEnumerator ShowReward(TransactionStep step)
    {
        SendTransactionStepSeenAudit(step);
        // Coins that don't come from a song fill the boxes without an animation, so the boxes have to be refreshed.
        if (step is CampaignGachaBoxSlotTransactionStep or CurrencyTransactionStep) boxesChanged?.Dispatch(default);

        if (step is PlayerNameChangeTransactionStep)
        {
            // The transaction also contains the currency with which the player pays for the new name. It isn't shown as a second gift.
            SendTransactionStepsSeenAudit(step.ParentTransaction.FindUnseenStepsOfType<CurrencyTransactionStep>().Where(gain =>
                gain is { AmountGained: > 0, Currency: { } currency }
                && currency.id == gameConfig.ShopSettings.PlayerNameChangeSettings?.currency?.id));
            yield return ShowNameChange(isGift: step.Source != RewardSource.PlayerNameChange);
        }
        // Rewards from a pack aren't shown here, but further below.
        else if (step is CallingCardUnlockedTransactionStep { CallingCard: { } card, ParentStep: not GenericBoxTransactionStep })
            yield return screenManager.ShowDialog<CallingCardUnlockedDialog>(dialog => dialog.Setup(card));
        else if (step is EmojiUnlockedTransactionStep { Emoji: { } emoji, ParentStep: not GenericBoxTransactionStep })
            yield return screenManager.ShowDialog<EmoteUnlockedDialog>(dialog => dialog.Setup(emoji));
        else if (step.CanShowReward() && ToReward(step) is { } reward)
            yield return screenManager.ShowDialog<GenericRewardScreen>(FindOwnScreen(step), vantorFactory, screen => screen.Setup(
                reward, step is CosmeticRewardTransactionStep drawn ? drawn.StepTO!.cosmeticGachaBoxRewardTemplate ?? ToBox(reward) : null,
                gain: step as CurrencyTransactionStep, text: step.GetGenericString(gameConfig)));
        // Some steps need no screen: grades are shown in the results, coins in the boxes that they fill, and gifts and boxes by their
        // contents.
        else if (step.CanShowReward()
            && step is not (CurrencyTransactionStep or GradeAchievedTransactionStep or CampaignGachaBoxSlotTransactionStep
                or DeepLinkRewardCollectionTransactionStep or RewardGiftedTransactionStep or FeaturedSongTransactionStep
            or GenericBoxTransactionStep or GachaBoxTransactionStep or CardsClaimedTransactionStep
            or GachaBoxCollectionTransactionStep
            or TotalMedalScoreMilestoneTransactionStep))
            Logger.WarnWithCode(
                Channel, ErrorCodes.RewardHelper_NoRewardMapping, "No Transaction Step rewarder for step type:", step.GetType().Name);
    }

    /// <summary>Returns the screen that the configuration defines for a kind of reward. Null if the default screen is used.</summary>
    VantorAsset? FindOwnScreen(TransactionStep step) => step switch
    {
        CurrencyTransactionStep => gameConfig.UIConfig.Screens.CurrencyRewardScreen,
        CampaignGachaBoxSlotTransactionStep => gameConfig.UIConfig.Screens.CampaignGachaBoxSlotRewardScreen,
        CosmeticRewardTransactionStep => gameConfig.UIConfig.Screens.CosmeticRewardDialog,
        CallingCardUnlockedTransactionStep => gameConfig.UIConfig.Screens.CallingCardRewardDialog,
        EmojiUnlockedTransactionStep => gameConfig.UIConfig.Screens.EmojiRewardDialog,
        TrackSkinUnlockedTransactionStep => gameConfig.UIConfig.Screens.TrackSkinRewardDialog,
        ProfileIconUnlockedTransactionStep => gameConfig.UIConfig.Screens.AvatarRewardDialog,
        _ => null,
    };

    /// <summary>Lets the player enter a new name: at once if they have bought the name change, or after a dialog if it is a gift.</summary>
    IEnumerator ShowNameChange(bool isGift)
    {
        if (isGift && gameConfig.CommonCurrencies.PlayerNameChangeCurrency == null) yield break;
        var isWanted = !isGift;
        if (isGift) yield return screenManager.ShowDialog<PlayerNameChange_GiftDialog>(dialog => dialog.Setup(() => isWanted = true));
        if (isWanted) yield return screenManager.ShowDialog<PlayerNameChangeScreen>();
    }

    /// <summary>Returns a step's reward. Null if there is nothing to show for it, or if it no longer exists.</summary>
    public BaseRewardTemplate? ToReward(TransactionStep step) => step switch
    {
        CurrencyTransactionStep { AmountGained: > 0 } gain =>
            new CurrencyRewardTemplate(gameConfig.Root) { Currency = gain.Currency, Amount = gain.AmountGained },
        // If there is no screen for these coins, they are visible only in the box that they fill.
        CampaignGachaBoxSlotTransactionStep { AmountGained: > 0 } gain when FindOwnScreen(step) != null =>
            new CurrencyRewardTemplate(gameConfig.Root)
            {
                Currency = campaignGachaBoxesSystem.CurrencyForCampaignGachaBoxes(), Amount = gain.AmountGained,
            },
        CallingCardUnlockedTransactionStep card => ToReward(card.CallingCard),
        EmojiUnlockedTransactionStep emoji => ToReward(emoji.Emoji),
        TrackSkinUnlockedTransactionStep skin => ToReward(skin.TrackSkin),
        ProfileIconUnlockedTransactionStep icon => ToReward(icon.ProfileIcon),
        CosmeticRewardTransactionStep { StepTO: { } drawn } =>
            ToReward(drawn.callingCard) ?? ToReward(drawn.trackSkin) ?? ToReward(drawn.profileIcon) ?? ToReward(drawn.emoji),
        BasicRewardTransactionStep basic => basic.RewardTemplate,
        _ => null,
    };

    public static BaseRewardTemplate? ToReward(TesselItem? cosmetic) => cosmetic switch
    {
        CallingCardTemplate card => new CallingCardRewardTemplate(card.Root) { callingCard = card },
        EmojiTemplate emoji => new EmojiRewardTemplate(emoji.Root) { emoji = emoji },
        LiveOpsTrackSkinTemplate skin => new TrackSkinRewardTemplate(skin.Root) { trackSkin = skin },
        LiveOpsProfileIconTemplate icon => new ProfileIconRewardTemplate(icon.Root) { profileIcon = icon },
        _ => null,
    };

    /// <summary>Creates a box with this single reward, for a step that doesn't name its box.</summary>
    static CosmeticGachaBoxRewardTemplate ToBox(BaseRewardTemplate drawn) => drawn switch
    {
        CallingCardRewardTemplate { callingCard: { } card } => new(drawn.Root) { banners = [card] },
        TrackSkinRewardTemplate { trackSkin: { } skin } => new(drawn.Root) { trackSkins = [skin] },
        ProfileIconRewardTemplate { profileIcon: { } icon } => new(drawn.Root) { profileIcons = [icon] },
        EmojiRewardTemplate { emoji: { } emoji } => new(drawn.Root) { emotes = [emoji] },
        _ => new(drawn.Root),
    };

    /// <summary>
    /// Returns the currencies that a transaction has changed, without duplicates. This includes changes that the player has already seen.
    /// </summary>
    public static IEnumerable<CurrencyDefinition> GetAllCurrenciesChanged(Transaction? transaction) =>
        transaction?.FindAllStepsOfType<CurrencyTransactionStep>().Select(static step => step.Currency).OfType<CurrencyDefinition>()
            .DistinctBy(static currency => currency.id) ?? [];

    /// <summary>Returns the currencies that the player got in the shop and hasn't seen yet.</summary>
    public List<CurrencyTransactionStep> GetPositiveCurrencySteps() =>
        [.. GetShopCurrencySteps().Where(static step => step.AmountGained > 0)];

    /// <summary>Returns the player's payments in the shop that they haven't seen yet.</summary>
    public List<CurrencyTransactionStep> GetNegativeCurrencySteps() =>
        [.. GetShopCurrencySteps().Where(static step => step.AmountGained < 1)];

    IEnumerable<CurrencyTransactionStep> GetShopCurrencySteps() =>
        userTransactions.GetSteps<CurrencyTransactionStep>([RewardSource.ShopItemList, RewardSource.VideoAdFreeGems])
            .Where(static step => !step.Seen);

    public void SendAllTransactionStepsSeenAudit(Transaction? transaction)
    {
        if (transaction != null)
            morvicClient.Execute(new MarkTransactionSeen_MorvicAudit(gameConfig.Root) { uid = transaction.TransactionTo.uid });
    }

    public void SendTransactionStepSeenAudit(TransactionStep? step) => SendTransactionStepsSeenAudit(step == null ? [] : [step]);

    public void SendTransactionStepsSeenAudit(IEnumerable<TransactionStep>? steps)
    {
        List<int> uids = [.. steps?.Where(static step => !step.Seen).Select(static step => step.Uid) ?? []];
        while (uids.Remove(0))
            Logger.WarnCh("Transactions", "Trying to mark a step seen but the transaction hasn't had Complete() called on it yet.");
        if (uids.Count > 0) morvicClient.Execute(new MarkTransactionStepSeen_MorvicAudit(gameConfig.Root) { uids = [.. uids.Distinct()] });
    }
}
