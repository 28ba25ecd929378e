using System.Collections;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Shop;

/// <summary>Gems, and their price in money. It sells them in the middle of a song, too, where there is no shop.</summary>
public sealed class GemPackElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly TransactionStepRewarderHelper transactionStepRewarderHelper = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    /// <summary>The menus' own shows what was bought.</summary>
    [Inject(Optional = true)] readonly ShopItemPurchaseHandlerV2? purchaseHandler = null;

    [Authored] RewardElement reward = null!;
    [Authored] UIButtonText buyButton = null!;
    [Authored] SceneObject highlight = null!;

    ShopOffer? offer;
    bool isBuying;

    /// <summary>Bought or not.</summary>
    public event Action? Decided;

    [Inject]
    void Listen() => buyButton.AddListener(Buy);

    public void Setup(LegacyShopItem item, bool isHighlighted, IAPTrafficSource trafficSource)
    {
        highlight.Active = isHighlighted;
        var rewards = item.GetPurchasable()?.GetRewards()?.Rewards ?? [];
        BuyShopItem_MorvicAudit purchase = new(gameConfig.Root) { ToBuy = item.GetTemplate(), RewardSource = RewardSource.ShopItemList };
        offer = new(item, purchase, null)
        {
            Product = buyingHelperIAPV2.FindProduct(item), Rewards = rewards, TrafficSource = trafficSource,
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

    /// <summary>The song waits: whoever asked for the gems shows that they are there.</summary>
    IEnumerator BuyInSong(ShopOffer wanted)
    {
        isBuying = true;
        try { yield return buyingHelperIAPV2.MakePurchase(wanted, transactionStepRewarderHelper.SendAllTransactionStepsSeenAudit); }
        finally { isBuying = false; }
        Decided?.Invoke();
    }
}
