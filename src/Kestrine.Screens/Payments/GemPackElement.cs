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
    /// <summary>Buys in the menus, and shows what was bought. Null during a play.</summary>
    [Inject(Optional = true)] readonly ShopItemPurchaseHandlerV2? purchaseHandler = null;

    [Authored] RewardElement reward = null!;
    [Authored] UIButtonText buyButton = null!;
    [Authored] ShopItemElementHighlight? highlight = null;

    ShopOffer? offer;
    CurrencyTotalizerElement? counter;
    bool isBuying;

    /// <summary>Raised after an attempt to buy, successful or not.</summary>
    public event Action? Decided;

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
            // Home would show the gems only once the dialog that they were bought for has gone.
            IsOpenedInPlace = true,
        };
        reward.Setup(rewards.FirstOrDefault());
        buyButton.ShowPrice(offer.Product.GetLocalisedPrice() ?? "");
    }

    void Buy()
    {
        if (isBuying || offer == null) return;
        if (purchaseHandler != null) purchaseHandler.Buy(offer, reward.Rect, _ => Decided?.Invoke());
        else coroutineRunner.StartCoroutine(BuyInSong(offer));
    }

    /// <summary>A song has no currency bar, so the gems fly to the dialog's counter.</summary>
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
        Decided?.Invoke();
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
