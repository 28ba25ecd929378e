namespace PlayerYear;

// Whether offers are worth their price, and whether something is still to be won. All of it in gems.
public sealed partial class Player
{
    /// <summary>What most players pay for a song, in gems, and for one from their wishlist.</summary>
    const double Song = 80, WishedSong = 100;
    /// <summary>The price of a song in a showdown's pack.</summary>
    const double SongOfShowdown = 60;
    const double CardsInBox = 3;
    /// <summary>The level that the player is expected to reach in their first season.</summary>
    const int FirstSeasonsLevel = 10;

    int lastSeasonsLevel = FirstSeasonsLevel;
    double? coin;

    /// <summary>The worth of a spare coin: the gems that the shop gives for it.</summary>
    double Coin => coin ??= Config.GameConfig.Purchasables.OfType<InGameCurrencyPurchasableTemplate>()
        .Where(sold => sold.Cost?.currency == Device.Get<UserCurrencies>().SoftCurrencyDefinition)
        .Max(sold => sold.Rewards?.Rewards is [CurrencyRewardTemplate gems] ? gems.Amount / (double)sold.Cost!.amount : 0);

    /// <summary>
    /// Returns an amount's worth in gems. Rounded, since gems that are bought with coins would otherwise seem to be worth slightly less
    /// than their price.
    /// </summary>
    double Worth(CurrencyAmountTO cost) =>
        cost.currency == Device.Get<UserCurrencies>().HardCurrencyDefinition ? cost.amount : Math.Round(cost.amount * Coin, 6);

    /// <summary>
    /// Returns a reward's worth to the player, given what they own already. New cosmetics count as much as they cost, since their worth is
    /// a matter of taste.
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
    /// Returns the shop's price for the reward alone; for coins, the gems that they can be changed into. In a pack, a reward is worth no
    /// more than that.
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
    /// Returns the worth of a coin. Coins fill boxes, each of which holds at least a box of cards. Once all songs are won, they can only be
    /// changed into gems.
    /// </summary>
    double WorthOfCoin() => Device.Get<GachaBoxSystem>().GetNumCampaignSongsLeftMinusAllocated() < 1 ? Coin
        : CardsInBox * WorthOfCard() / Device.Get<CampaignGachaBoxesSystem>().GetActiveSlots().Max(static slot => slot.requiredAmount);

    /// <summary>Returns the average worth of a card from a box: its share of a song, as long as boxes drop cards for songs.</summary>
    double WorthOfCard()
    {
        var cases = Device.Get<CasesSystem>();
        var dropped = Array.FindAll(Config.GameConfig.CaseSettings.allCardBoxes, cases.CanGetMoreCasesOfType);
        return dropped.Sum(box => box.pickWeight * (box.card!.currency is { } currency
            ? Worth(new(Root) { currency = currency, amount = (int)box.dropCountMultiplier })
            : Song / Device.Get<UserCases>().GetCardCountRequiredToOpenCase(box))) / dropped.Sum(static box => box.pickWeight);
    }

    /// <summary>All that the shop and the wheel show now.</summary>
    void CompareOffers()
    {
        var shop = Device.Get<ShopSystem>();
        // Offers of what the player owns are left out, since the shop marks them.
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

    /// <summary>Returns the average worth of a spin once all special prizes are won.</summary>
    double WorthOfSpin(TieredGachaRewardsSet wheel) =>
        wheel.repeatableTiers.Sum(tier => tier.weight * tier.rewards.Average(reward => Worth(reward, 0)))
            / wheel.repeatableTiers.Sum(static tier => tier.weight);

    /// <summary>What lies ahead on the star road and in the season, and what coins still buy.</summary>
    internal ToWin LookAhead()
    {
        var (stars, seasons) = (Device.Get<UserCurrencies>().ActualStarCurrencyAmount, Device.Get<UserSeasons>());
        return new(Device.Get<UserStarMilestones>().StarMilestones.Count(milestone => milestone.starsRequired > stars),
            seasons.HasActiveSeason ? seasons.MaxLevelIndex - seasons.LevelIndex : 0, CountGoodsForCoins());
    }

    /// <summary>Gems don't count: they only buy something else.</summary>
    int CountGoodsForCoins()
    {
        var shop = Device.Get<ShopSystem>();
        return shop.GetCurrentShopItems().Count(item => item.WithinMaxPurchases() && !shop.OwnsContentOf(item)
            && item.GetFirstCurrencyReward() == null
            && item.GetPurchasable()?.GetCost()?.currency == Device.Get<UserCurrencies>().SoftCurrencyDefinition);
    }
}

/// <summary>How many rewards the player hasn't reached yet, and for how many goods they can still save coins.</summary>
public readonly record struct ToWin(int OnRoad, int InSeason, int ForCoins);
