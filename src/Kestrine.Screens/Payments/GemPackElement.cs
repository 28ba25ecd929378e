using System.Collections;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Payments;

/// <summary>Shows a gem pack with its price in money, and sells it. Also used during a song, where there is no shop.</summary>
public sealed class GemPackElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly TransactionStepRewarderHelper transactionStepRewarderHelper = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly FlyingCurrencies flyingCurrencies = null!;
    [Inject] readonly EventBus eventBus = null!;
    /// <summary>Buys offers in the menus, and shows their contents. Null during a play.</summary>
    [Inject(Optional = true)] readonly ShopItemPurchaseHandlerV2? purchaseHandler = null;

    [Authored] RewardElement reward = null!;
    [Authored] UIButtonText buyButton = null!;
    [Authored] ShopItemElementHighlight? highlight = null;

    ShopOffer? offer;
    CurrencyTotalizerElement? counter;
    bool isBuying;

    /// <summary>Raised after an attempt to buy, successful or not.</summary>
    public event Action? PurchaseEnded;

    [Inject]
    void Listen() => buyButton.AddListener(Buy);

    public void Setup(LegacyShopItem item, bool isHighlighted, IAPTrafficSource trafficSource, CurrencyTotalizerElement? gemsCount = null)
    {
        counter = gemsCount;
        if (highlight) highlight.SetHighlighted(isHighlighted);
        var rewards = item.GetPurchasable()?.GetRewards()?.Rewards ?? [];
        BuyShopItem_MorvicAudit purchase = new(gameConfig.Root) { ToBuy = item.GetTemplate(), RewardSource = RewardSource.ShopItemList };
        offer = new(item, purchase, null)
        {
            Product = buyingHelperIAPV2.FindProduct(item), Rewards = rewards, TrafficSource = trafficSource,
            // The gems are shown on the current screen. Otherwise, the home screen would show them, but only after the dialog with the
            // packs has closed.
            IsOpenedInPlace = true,
        };
        reward.Setup(rewards.FirstOrDefault());
        buyButton.ShowPrice(offer.Product.GetLocalisedPrice() ?? "");
    }

    void Buy()
    {
        if (isBuying || offer == null) return;
        if (purchaseHandler != null) purchaseHandler.Buy(offer, reward.Rect, _ => PurchaseEnded?.Invoke());
        else coroutineRunner.StartCoroutine(BuyInSong(offer));
    }

    /// <summary>Buys the pack during a song, where there is no currency bar. The gems fly to the dialog's counter instead.</summary>
    IEnumerator BuyInSong(ShopOffer wanted)
    {
        isBuying = true;
        List<CurrencyTransactionStep> gained = [];
        try
        {
            yield return buyingHelperIAPV2.MakePurchase(wanted, bought =>
            {
                gained.AddRange(bought.FindUnseenStepsOfType<CurrencyTransactionStep>());
                transactionStepRewarderHelper.SendAllTransactionStepsSeenAudit(bought);
            });
            foreach (var step in gained)
                if (counter && step.Currency == counter.Currency) yield return FlyTo(counter, step);
        }
        finally { isBuying = false; }
        PurchaseEnded?.Invoke();
    }

    IEnumerator FlyTo(CurrencyTotalizerElement goal, CurrencyTransactionStep step)
    {
        using var inputLock = eventBus.LockInteraction("RhythmGameContinuePurchase");
        if (CurrencyHUD.ChoosePile(step.Currency!, step.AmountGained) is { } pile)
        {
            Count(0);
            flyingCurrencies.AnimateCurrency(new()
            {
                FlyingCurrencyDefinition = pile, Source = reward.Rect, Destination = goal.IconTransform,
                OnElementFlightEnded = (_, share) => Count(share),
            });
            while (this && flyingCurrencies.AnimatingCurrencies) yield return null;
        }
        Count(1);

        void Count(float share)
        {
            var shown = (int)MathF.Round(step.AmountBefore + step.AmountGained * share);
            if (goal) goal.SetNewValue(shown, CurrencyTotaliserSource.FromAnimation);
        }
    }
}
