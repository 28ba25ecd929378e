using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.HardGates;

/// <summary>What the dialog offers to the player.</summary>
public sealed class CampaignBoxesFullHardGateDialogState : TypedFlowMultiToggle<CampaignBoxesFullHardGateDialogState.State>
{
    public enum State
    {
        HardGated = 0, CantAffordSkip = 1, HasGatePassShopOffer = 2, ShowWatchAdToUnblock = 3, ShowWatchAdButLocked = 4,
        ShowFallbackBackButton = 5,
    }

    public void Show(bool isGated, bool hasPass, bool canWatch, bool mayWatchLater)
    {
        Setup();
        this[State.HardGated] = isGated;
        this[State.HasGatePassShopOffer] = isGated && hasPass;
        this[State.ShowWatchAdToUnblock] = isGated && canWatch;
        this[State.ShowWatchAdButLocked] = isGated && !canWatch && mayWatchLater;
        this[State.ShowFallbackBackButton] = isGated && !canWatch && !mayWatchLater;
    }
}

/// <summary>Tells the player that no song can start while all boxes are full. They can open a box, or buy a pass for some time.</summary>
public abstract class FullBoxesDialog : UIDialog, IUnsolicitedOffer
{
    [Inject] readonly Kestrine.Rules.Boxes.HardGates hardGates = null!;
    [Inject] readonly HardGatesClient hardGatesClient = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UIContainer uiContainer = null!;
    [Inject] readonly Signal<FtueTriggerEvent> triggerSignal = null!;
    [Inject] readonly ShopItemPurchaseMessagePopupsV2 messages = null!;
    [Inject] protected readonly TransactionStepRewarderHelper transactionRewardHelper = null!;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;

    [Authored] RewardElement? hardGatePass = null;
    /// <summary>Buys the pass. If null, no pass is offered.</summary>
    [Authored] UIButtonText? buyButton = null;
    [Authored] TamberText? balanceText = null;
    [Authored] UIButton watchAdButton = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton? backButton = null;
    /// <summary>Replaces the back button when no pass is for sale.</summary>
    [Authored] UIButton? onlyButton = null;
    /// <summary>A picture of the full boxes. Shown if no pass is offered.</summary>
    [Authored] SceneObject? boxes = null;
    [Authored] CampaignBoxesFullHardGateDialogState? state = null;

    /// <summary>The pass on offer. Null if there is none that the player could pay for.</summary>
    ShopOffer? pass;
    bool isPaying, wasHardGatedAtStart;
    /// <summary>Continues with what the player wanted to play.</summary>
    Action? onConfirm;
    Action? onBought;

    [Inject]
    void Listen()
    {
        buyButton.TryAddListener(Buy);
        watchAdButton.AddListener(WatchAd);
        AddExits([backButton, onlyButton, .. closeButtons]);
    }

    /// <param name="onConfirm">Called after the dialog has closed, if the player may go on playing.</param>
    /// <param name="onBought">Called instead of onConfirm after a pass was bought.</param>
    public void Setup(Action onConfirm, Action? onBought = null)
    {
        this.onConfirm = onConfirm;
        this.onBought = onBought ?? onConfirm;
        wasHardGatedAtStart = hardGates.IsUserHardGated();

        var item = wasHardGatedAtStart ? hardGatesClient.FindEligibleHardGatePassShopItemsOrRefreshShop()?.FirstOrDefault() : null;
        pass = buyButton && item != null ? Offer(item) : null;
        ShowPass();
        GameObjectUtils.SetActiveIfExists(backButton, pass != null || !onlyButton);
        GameObjectUtils.SetActiveIfExists(onlyButton, pass == null);
        GameObjectUtils.SetActiveIfExists(boxes, pass == null);

        var canWatch = wasHardGatedAtStart && videoAdShowHelper is { CanShowHardGateAd: true };
        // If no ad is available now, the button stays visible but locked, to show that there will be ads again later.
        watchAdButton.Object.Active =
            canWatch || wasHardGatedAtStart && videoAdShowHelper != null && hardGates.HardGateWatchAdToPlayEnabled;
        watchAdButton.Interactable = canWatch;
        if (state) state.Show(wasHardGatedAtStart, pass != null, canWatch, hardGates.HardGateWatchAdToPlayEnabled);

        if (canWatch)
            videoAdShowHelper!.TrackOffer(VideoAdInProgressType.HardGateUnblock, VideoAdType.RewardedAd, item?.GetTemplate()?.idLabel);
        triggerSignal.Dispatch(new(FtueTriggerEventType.OnCampaignBoxNoProgressShown));
    }

    void ShowPass()
    {
        GameObjectUtils.SetActiveIfExists(hardGatePass, pass != null);
        GameObjectUtils.SetActiveIfExists(buyButton, pass != null);
        GameObjectUtils.SetActiveIfExists(balanceText, pass?.Cost != null);
        if (pass == null || !buyButton) return;
        if (hardGatePass) hardGatePass.Setup(pass.Rewards.FirstOrDefault());
        if (pass.Product is { } product) buyButton.ShowPrice(product.GetLocalisedPrice() ?? "");
        else if (pass.Cost is { } cost) buyButton.ShowPrice(cost.currency, cost.amount);
        ShowBalance();
    }

    void ShowBalance()
    {
        if (!this || !balanceText || pass?.Cost is not { } cost) return;
        balanceText.SetLoc(TamberLang.GetTranslator("continue-balance").Bind("amount", userCurrencies.GetActualValue(cost.currency))
            .Bind("currency", cost.currency?.NameLoc));
    }

    ShopOffer? Offer(LegacyShopItem item)
    {
        BuyShopItem_MorvicAudit purchase = new(gameConfig!.Root) { ToBuy = item.GetTemplate(), RewardSource = RewardSource.ShopItemList };
        ShopOffer offer = new(item, purchase, item.GetPurchasable()?.GetCost())
        {
            Product = buyingHelperIAPV2.FindProduct(item), Rewards = item.GetPurchasable()?.GetRewards()?.Rewards ?? [],
            TrafficSource = IAPTrafficSource.UnlimitedPlayPopup,
        };
        return offer.Product != null || offer.Cost != null ? offer : null;
    }

    void Buy()
    {
        if (!CanClose() || isPaying || pass == null
            || !buyingHelper.CanAffordOrShowDialog(pass.Cost, pass.TrafficSource, _ => ShowBalance())) return;
        if (pass.Product != null)
        {
            coroutineRunner.StartCoroutine(BuyForMoney(pass));
            return;
        }

        var bought = morvicClient.ExecuteAndCaptureEvent<Transaction>(pass.Purchase).Value;
        // Only the price is marked as seen now. The home screen shows what was bought.
        transactionRewardHelper.SendTransactionStepsSeenAudit(
            bought?.FindUnseenStepsOfType<CurrencyTransactionStep>().Where(static step => step.AmountGained < 0));
        if (uiContainer.GetScreen(typeof(CurrencyHUD)) is CurrencyHUD hud && hud) hud.UpdateCurrencyToLastSeenValue(pass.Cost?.currency);

        if (bought != null) OnHardGatePurchaseSuccess(bought);
        else messages.ShowOfferGone();
        Close(bought != null ? onBought : null);
    }

    /// <summary>Buys the pass for money. If the player cancels, the dialog stays open.</summary>
    IEnumerator BuyForMoney(ShopOffer offer)
    {
        isPaying = true;
        try
        {
            yield return buyingHelperIAPV2.MakePurchase(offer, bought =>
            {
                OnHardGatePurchaseSuccess(bought);
                Close(onBought);
            });
        }
        finally { isPaying = false; }
    }

    /// <summary>Shows an ad that lets the player start one song with full boxes. The song begins after the ad.</summary>
    void WatchAd()
    {
        if (!CanClose() || videoAdShowHelper is not { CanShowHardGateAd: true }) return;
        Close();
        videoAdShowHelper.ShowVideoAdHardGateUnblock(() =>
        {
            Logger.Info("Watched ad to unblock hardgate");
            onConfirm?.Invoke();
        }, static () => Logger.Info("Cancelled ad watch to unblock hardgate"));
    }

    protected virtual void OnHardGatePurchaseSuccess(Transaction bought) { }

    /// <summary>Closes the dialog as soon as a box has been opened, or the player has received a pass in any other way.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && wasHardGatedAtStart && !hardGates.IsUserHardGated()) Close();
    }
}

/// <summary>The dialog for the menus, shown when the player wants to start a song.</summary>
public sealed class CampaignBoxesFullHardGateDialog : FullBoxesDialog;

/// <summary>The dialog for a play, shown when the player wants to repeat the song. The menus aren't available then.</summary>
public sealed class CampaignBoxesFullHardGateDialogRhythmGame : FullBoxesDialog
{
    /// <summary>Marks the pass as seen: the player uses it at once, and the home screen would only show it long afterwards.</summary>
    protected override void OnHardGatePurchaseSuccess(Transaction bought) =>
        transactionRewardHelper.SendAllTransactionStepsSeenAudit(bought);
}
