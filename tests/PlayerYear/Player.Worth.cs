namespace PlayerYear;

// Estimates whether offers are worth their price, in gems, and counts what can still be won.
public sealed partial class Player
{
    /// <summary>The number of gems that most players pay for a song, and for a song from their wishlist.</summary>
    const double Song = 80, WishedSong = 100;
    /// <summary>The price in gems of each song in a showdown's pack.</summary>
    const double SongOfShowdown = 60;
    const double CardsInBox = 3;
    /// <summary>The level that the player is expected to reach in their first season.</summary>
    const int FirstSeasonsLevel = 10;

    int lastSeasonsLevel = FirstSeasonsLevel;
    double? coin;

    /// <summary>The fraction of a gem that the shop gives for a coin.</summary>
    double Coin => coin ??= Config.GameConfig.Purchasables.OfType<InGameCurrencyPurchasableTemplate>()
        .Where(sold => sold.Cost?.currency == Device.Get<UserCurrencies>().SoftCurrencyDefinition)
        .Max(sold => sold.Rewards?.Rewards is [CurrencyRewardTemplate gems] ? gems.Amount / (double)sold.Cost!.amount : 0);

    /// <summary>
    /// Returns an amount's worth in gems. It is rounded: otherwise, gems that are bought with coins would seem to be worth slightly less
    /// than their price.
    /// </summary>
    double Worth(CurrencyAmountTO cost) =>
        cost.currency == Device.Get<UserCurrencies>().HardCurrencyDefinition ? cost.amount : Math.Round(cost.amount * Coin, 6);

    /// <summary>
    /// Returns a reward's worth to the player, given what they own already. For new cosmetics it is <paramref name="wear"/>, since their
    /// real worth is a matter of taste.
    /// </summary>
    double Worth(BaseRewardTemplate? reward, double wear) => reward switch
    {
        null => 0,
        CurrencyRewardTemplate { Currency: { } currency } money when currency == Device.Get<UserCurrencies>().SoftCurrencyDefinition =>
            money.Amount * WorthOfCoin(),
        CurrencyRewardTemplate { Currency: { } currency } money => Worth(new(Root) { currency = currency, amount = money.Amount }),
        HardGatePassRewardTemplate => wear,
        GachaBoxRewardTemplate { GachaBox.DropCards: { fixedCards.Length: 0 } } => CardsInBox * WorthOfCard(),
        GachaBoxRewardTemplate { GachaBox.DropCards: { fixedCards: [var first, ..] } } =>
            first.card?.currency is { } currency ? Worth(new(Root) { currency = currency, amount = first.count }) : 0,
        _ when !Device.Get<IRewardSystem>().HasContentToBeRewarded(reward) =>
            Config.GameConfig.CaseSettings.songRewardReplacements.Sum(instead => Worth(instead, wear)),
        GachaBoxRewardTemplate { GachaBox: { } box } when box.TestIsWishlistBox() => WishedSong,
        GachaBoxRewardTemplate or SeasonSongRewardTemplate => Song,
        _ => wear,
    };

    /// <summary>
    /// Returns the highest worth that the reward can have in a pack: the gems that it would cost alone. For coins, these are the gems that
    /// the shop gives for them.
    /// </summary>
    double PriceAlone(BaseRewardTemplate? reward) => reward switch
    {
        CurrencyRewardTemplate { Currency: { } currency } money => Worth(new(Root) { currency = currency, amount = money.Amount }),
        GachaBoxRewardTemplate { GachaBox: { BeatmapPicker: not null } box } when !box.TestIsWishlistBox() => SongOfShowdown,
        GachaBoxRewardTemplate { GachaBox: { } box } => Config.GameConfig.Purchasables.OfType<InGameCurrencyPurchasableTemplate>()
            .Where(sold => sold is { Cost: not null, Rewards.Rewards: [GachaBoxRewardTemplate alone] } && alone.GachaBox == box)
            .Select(sold => Worth(sold.Cost!)).DefaultIfEmpty(double.PositiveInfinity).Min(),
        _ => double.PositiveInfinity,
    };

    /// <summary>
    /// Returns the worth of a coin. Coins fill record boxes, so each is worth its share of the cards in a box. After all songs were won,
    /// coins can only be exchanged for gems.
    /// </summary>
    double WorthOfCoin() => Device.Get<GachaBoxSystem>().GetNumCampaignSongsLeftMinusAllocated() < 1 ? Coin
        : CardsInBox * WorthOfCard() / Device.Get<CampaignGachaBoxesSystem>().GetActiveSlots().Max(static slot => slot.requiredAmount);

    /// <summary>Returns the average worth of a card from a box. A card for a song is worth its share of that song.</summary>
    double WorthOfCard()
    {
        var cases = Device.Get<CasesSystem>();
        var dropped = Array.FindAll(Config.GameConfig.CaseSettings.allCardBoxes, cases.CanGetMoreCasesOfType);
        return dropped.Sum(box => box.pickWeight * (box.card!.currency is { } currency
            ? Worth(new(Root) { currency = currency, amount = (int)box.dropCountMultiplier })
            : Song / Device.Get<UserCases>().GetCardCountRequiredToOpenCase(box))) / dropped.Sum(static box => box.pickWeight);
    }

    /// <summary>Compares the price of each offer in the shop, and of the prize wheel's spins, with its worth.</summary>
    void CompareOffers()
    {
        var shop = Device.Get<ShopSystem>();
        // Skips offers whose content the player already owns, since the shop doesn't sell them again.
        foreach (var item in shop.GetCurrentShopItems().Where(item => item.WithinMaxPurchases() && !shop.OwnsContentOf(item)))
            if (item.GetPurchasable() is { } sold && sold.GetCost() is { amount: > 0 } cost)
                Compare(item.GetTemplate()!.idLabel, cost, sold.GetRewards()?.Rewards ?? []);
        foreach (var bundle in Device.Get<LiveOpsBundlesSystem>().ShopItemsList)
            if (bundle.Template is GenericLiveOpsBundleTemplate { pricePoint: SkuMappingGameCurrency { currency: { } cost } } sold)
                Compare(sold.idLabel, cost, sold.rewards);
        foreach (var box in Device.Get<ThemedBoxesShopSystem>().GetShopItemsNow())
            Diary.NoteOffer(box.Template.idLabel, Worth(box.Template.cost!), box.Template.pickCount * SongOfShowdown, Device.Now);
        var seasons = Device.Get<UserSeasons>();
        if (Device.Get<PremiumSeasonPassShopSystem>().GetActiveShopItem()
            ?.SeasonTemplate.premiumPassPricePoint is SkuMappingGameCurrency { currency: { } pass })
            Compare("season-pass", pass, [.. Enumerable.Range(0, Math.Max(lastSeasonsLevel, seasons.LevelIndex + 1))
                .Select(level => seasons.FindRewardToShow(seasons.CreateRewardPointer(level, UserSeasons.RewardType.Premium)))], wear: 25);
        if (Device.Get<UserLiveOpsEvents>().FindAnyTyped<LiveOpsLeaderboardEvent>()?.Template.gachaRewards is { } wheel)
            foreach (var offer in Config.GameConfig.LiveOpsLeaderboardEventSettings.buySpinCountAndCosts)
                Diary.NoteOffer("a spin", offer.price / (double)offer.count, WorthOfSpin(wheel), Device.Now);
    }

    void Compare(string name, CurrencyAmountTO cost, BaseRewardTemplate?[] rewards, double? wear = null) =>
        Diary.NoteOffer(name, Worth(cost),
            rewards.Sum(reward => Math.Min(Worth(reward, wear ?? Worth(cost)), PriceAlone(reward))), Device.Now);

    /// <summary>Returns the average worth of a spin after all special prizes were won.</summary>
    double WorthOfSpin(TieredGachaRewardsSet wheel) =>
        wheel.repeatableTiers.Sum(tier => tier.weight * tier.rewards.Average(reward => Worth(reward, 0)))
            / wheel.repeatableTiers.Sum(static tier => tier.weight);

    /// <summary>Counts what the player can still win on the star road and in the season, and buy with coins.</summary>
    internal ToWin LookAhead()
    {
        var (stars, seasons) = (Device.Get<UserCurrencies>().ActualStarCurrencyAmount, Device.Get<UserSeasons>());
        return new(Device.Get<UserStarMilestones>().StarMilestones.Count(milestone => milestone.starsRequired > stars),
            seasons.HasActiveSeason ? seasons.MaxLevelIndex - seasons.LevelIndex : 0, CountGoodsForCoins());
    }

    /// <summary>Counts what the player can still buy with coins, except currencies.</summary>
    int CountGoodsForCoins()
    {
        var shop = Device.Get<ShopSystem>();
        return shop.GetCurrentShopItems().Count(item => item.WithinMaxPurchases() && !shop.OwnsContentOf(item)
            && item.GetFirstCurrencyReward() == null
            && item.GetPurchasable()?.GetCost()?.currency == Device.Get<UserCurrencies>().SoftCurrencyDefinition);
    }
}

/// <summary>
/// The number of rewards that the player hasn't reached yet on the star road and in the season, and of goods to buy with coins.
/// </summary>
public readonly record struct ToWin(int OnRoad, int InSeason, int ForCoins);
