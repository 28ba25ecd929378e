namespace PlayerYear;

// How the player spends gems and coins.
public sealed partial class Player
{
    /// <summary>The number of coins that the player keeps for cosmetics. Only coins above it are exchanged for gems.</summary>
    const int CoinsForTreats = 8000;

    void GoShopping()
    {
        if (Device.Get<ReactivationBundleSystem>().GetClaimableReactivationBundle() is { } welcome)
            Device.Do(new ClaimReactivationBundle_MorvicAudit(Root) { reactivationBundle = welcome });
        Device.Do(new ShopSystemRefresh_MorvicAudit(Root));
        Device.Do(new UpdateShopSystems_MorvicAudit(Root));
        CompareOffers();
        // The season pass comes first, as long as there is enough time to use it.
        if (Device.Get<UserSeasons>().ActiveSeasonTimeLeft > TimeSpan.FromDays(14)
            && Device.Get<PremiumSeasonPassShopSystem>().GetActiveShopItem() is { } pass) Buy(pass);
        if (Device.Get<FeaturedSongSystem>().GetActiveShopItem() is { } song && !Device.Get<UserBeatmaps>().IsOwned(song.Beatmap))
            Buy(song);
        foreach (var box in Device.Get<ThemedBoxesShopSystem>().GetShopItemsNow())
            if (Spend(box.Template.cost)) Device.Do(new BuyShopThemedBox_MorvicAudit(Root) { themeBox = box.Template });
        var shop = Device.Get<ShopSystem>();
        foreach (var item in shop.GetCurrentShopItems().ToList())
            // A purchase can remove later offers of this list: those of songs disappear when the player has bought the last song.
            if (shop.GetShopItemForTemplate(item.GetTemplate()) != null && item.WithinMaxPurchases() && CanUse(item)
                && Spend(item.GetPurchasable()?.GetCost(), item.GetFirstCurrencyReward() == null ? 0 : CoinsForTreats))
            {
                Device.Do(new BuyShopItem_MorvicAudit(Root) { ToBuy = item.GetTemplate(), RewardSource = RewardSource.ShopItemList });
                Diary.NoteTaken(item.GetTemplate()!.idLabel);
            }
        LookAtRewards();
    }

    void Buy(IShopItem offer)
    {
        if (offer.PurchaseDataWrapper?.GameCurrencyPurchaseData is { } purchase && Spend(purchase.cost))
            Device.Do(new MakeGameCurrencyPurchase_MorvicAudit(Root) { purchaseData = purchase });
    }

    /// <summary>
    /// Whether each of the item's rewards still gives the player something. If the item has a wishlist box, this also fills the wishlist,
    /// as the shop requires.
    /// </summary>
    bool CanUse(LegacyShopItem item) => item.GetPurchasable()?.GetRewards()?.Rewards.All(reward =>
        Device.Get<IRewardSystem>().HasContentToBeRewarded(reward)
            && (reward is not GachaBoxRewardTemplate box || !box.GachaBox.TestIsWishlistBox() || MakeWishes())) == true;

    /// <summary>Whether the player can and wants to pay this much. A few gems are always kept for continuing a failed song.</summary>
    bool Spend(CurrencyAmountTO? cost, int coinsToKeep = 0)
    {
        if (cost is not { amount: > 0 }) return true;
        var currencies = Device.Get<UserCurrencies>();
        var isHard = cost.currency == currencies.HardCurrencyDefinition;
        var reserve = isHard ? 30 : coinsToKeep;
        if (currencies.GetActualValue(cost.currency) - reserve < cost.amount) return false;
        if (isHard) Diary.GemsSpent += cost.amount;
        return true;
    }
}
