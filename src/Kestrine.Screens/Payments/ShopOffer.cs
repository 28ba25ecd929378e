using System.Collections;
using Kestrine.Game.UI.Looks;
using Kestrine.Screens.PlayerName;

namespace Kestrine.Screens.Payments;

/// <summary>Describes any kind of offer for the screens: its contents, its price and its limits.</summary>
public sealed record ShopOffer(IShopItem Item, MorvicCmdAudit Purchase, CurrencyAmountTO? Cost)
{
    /// <summary>Either the id of a text or the text itself.</summary>
    public string Title { get; init; } = "";
    public string Subtitle { get; init; } = "";
    /// <summary>The small print.</summary>
    public string Footer { get; init; } = "";
    public IReadOnlyList<BaseRewardTemplate> Rewards { get; init; } = [];
    /// <summary>The songs that the offer may contain. The player gets <see cref="SongCount"/> of them.</summary>
    public IReadOnlyList<BeatmapTemplate> Songs { get; init; } = [];
    public int SongCount { get; init; }
    /// <summary>
    /// The songs that come too late to be played in their event. If this applies to all songs that the offer may give, the countdown says
    /// so, and this list is empty.
    /// </summary>
    public IReadOnlyList<BeatmapTemplate> LateSongs { get; init; } = [];
    /// <summary>The songs that the player can actually get. Null if they can get all of <see cref="Songs"/>.</summary>
    public IReadOnlyList<BeatmapTemplate>? PossibleSongs { get; init; }
    /// <summary>Whether the offer contains a deluxe song.</summary>
    public bool IsDeluxe { get; init; }
    /// <summary>The songs that appear in <see cref="CarouselSongs"/>. Null if all songs do.</summary>
    public IReadOnlyList<BeatmapTemplate>? IntroducedSongs { get; init; }
    /// <summary>
    /// Songs that are marked and listed first. The others follow, sorted by title. If this is null, all songs keep the order of
    /// <see cref="Songs"/>.
    /// </summary>
    public IReadOnlyList<BeatmapTemplate>? FeaturedSongs { get; init; }
    /// <summary>The songs that are presented one after another, if the offer's template supports this.</summary>
    public IReadOnlyList<BeatmapTemplate> CarouselSongs => Item is not LegacyShopItem pack ? IntroducedSongs ?? Songs
        : pack.GetVisuals() is { BundleBoxImage: not null, CarouselVisibility: not ShopItemCarouselOptions.NeverShow }
            ? pack.GetFirstGachaBoxReward()?.GachaBox?.box.GetCuratedBeatmaps() ?? [] : [];
    /// <summary>The song that the player hopes to get from this offer.</summary>
    public BeatmapTemplate? IntendedSong { get; init; }
    /// <summary>The wishlist box that the offer contains. Null if there is none.</summary>
    public GachaBoxTemplate? WishlistBox { get; init; }
    /// <summary>Whether the rewards are shown on the current screen. Otherwise the home screen opens if there are new songs.</summary>
    public bool IsOpenedInPlace { get; init; }
    /// <summary>Uses an item that the player bought earlier and hasn't used yet. Null if there is no such item.</summary>
    public Func<IEnumerator>? Use { get; init; }
    /// <summary>
    /// Shows an ad before the purchase. Then it calls the first callback, which continues the purchase, or the second if the ad failed.
    /// </summary>
    public Action<Action, Action>? WatchFirst { get; init; }
    /// <summary>
    /// Whether this description is outdated, because an ad has become available or unavailable. Null for offers without ads.
    /// </summary>
    public Func<bool>? HasChanged { get; init; }
    /// <summary>Tells the player after the purchase that they have the item now, if nothing else shows it.</summary>
    public Action? Confirm { get; init; }
    /// <summary>How often the offer can still be bought. Null if there is no limit.</summary>
    public int? PurchasesLeft { get; init; }
    /// <summary>How many times the offer can be bought in total.</summary>
    public int PurchaseLimit { get; init; }
    /// <summary>When an offer that is sold out can be bought again. Null if it can't.</summary>
    public DateTime? Returns { get; init; }
    /// <summary>
    /// When the offer ends. Null if it has no end. The time is read from the item only once: as soon as a recurring pack has ended, its
    /// item returns the end of the next period.
    /// </summary>
    public DateTime? End { get; } = Item.ExpiryTime;
    /// <summary>The countdown's warning animation starts this long before the offer ends.</summary>
    public TimeSpan WarningTime { get; init; }
    /// <summary>Whether the countdown is hidden even if the offer has an end.</summary>
    public bool HidesEnd { get; init; }
    /// <summary>Id of the countdown's text.</summary>
    public string EndLoc { get; init; } = "shop-ends-in";

    /// <summary>The regular price, in the currency of <see cref="Cost"/>. Shown if the cost differs from it.</summary>
    public int? UsualCost { get; init; }
    /// <summary>The store's product, if the offer is paid for with real money.</summary>
    public IAPPurchaseData? Product { get; init; }
    public IAPTrafficSource TrafficSource { get; init; } = IAPTrafficSource.Shop;

    public bool IsFree => Cost is not { amount: > 0 } && Product == null;
    public bool IsSoldOut => PurchasesLeft < 1;
    /// <summary>
    /// Whether the offer has ended. Always false for offers that can be bought again as soon as they end, such as the daily gift.
    /// </summary>
    public bool HasEnded(DateTime now) => now >= End && (Returns == null || Returns > End);
}

/// <summary>Creates the descriptions of offers for the screens.</summary>
public sealed class ShopOffers
{
    const int CoversOnBox = 3;

    [Inject] readonly ThemedBoxesShopSystem themedBoxesShopSystem = null!;
    [Inject] readonly LeaderboardEventBundleBoxSystem leaderboardEventBundleBoxSystem = null!;
    [Inject] readonly LeaderboardEventBundleSettings leaderboardEventBundleSettings = null!;
    [Inject] readonly UserLiveOpsEvents liveOpsEvents = null!;
    [Inject] readonly TotaliserEvtBoosterShopSystem boosters = null!;
    [Inject] readonly LeaderboardEventShopSystem showdownPacks = null!;
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly LiveOpsBundlesSystem bundles = null!;
    [Inject] readonly ShopItemLocHelper shopItemLocHelper = null!;
    [Inject] readonly PlayerNameChangeSystem playerNameChangeSystem = null!;
    [Inject] readonly PlayerNameChangeScreenController playerNameChangeScreenController = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly BuyingHelperIAPV2 buyingHelperIAPV2 = null!;
    [Inject] readonly DailyGiftAd dailyGiftAd = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly LeaderboardEventBundleClientSystem leaderboardEventBundleClientSystem = null!;

    /// <summary>Describes an item for the screens. Returns null if the item isn't on sale.</summary>
    public ShopOffer? Describe(IShopItem item) => item switch
    {
        LegacyShopItem configured => DescribeConfigured(configured),
        ThemedBoxShopItem { Template: { } box } => new(item, new BuyShopThemedBox_MorvicAudit(box.Root) { themeBox = box }, box.cost)
        {
            Title = box.name?.id ?? "", SongCount = box.pickCount, Rewards = box.extraRewards,
            Songs = FindSongs(box),
        },
        LeaderboardEventBundleShopItem { Template: { } showdown } box => DescribeShowdownBox(box, showdown),
        { PurchaseDataWrapper.GameCurrencyPurchaseData: { } purchase } =>
            AddContents(new(item, new MakeGameCurrencyPurchase_MorvicAudit(gameConfig.Root) { purchaseData = purchase }, purchase.cost)),
        _ when buyingHelperIAPV2.FindProduct(item) is { } product =>
            AddContents(new(item, new CompleteIAPPurchase_MorvicAudit(gameConfig.Root) { purchaseData = product }, null)
            {
                Product = product,
            }),
        _ => null,
    };

    /// <summary>
    /// Returns the box's songs. Songs whose covers already appear on previous boxes are listed last, since the boxes are shown side by
    /// side.
    /// </summary>
    List<BeatmapTemplate> FindSongs(ShopThemedBoxTemplate box)
    {
        HashSet<SongTemplate?> shown = [];
        foreach (var before in themedBoxesShopSystem.GetShopItemsNow().TakeWhile(offer => offer.Template != box))
            shown.UnionWith(Order(before.Template).Select(static beatmap => beatmap.Song).Distinct().Take(CoversOnBox).ToList());
        return [.. Order(box)];

        IEnumerable<BeatmapTemplate> Order(ShopThemedBoxTemplate ordered) => themedBoxesShopSystem.GetAllBeatmapsInBundle(ordered)
            .OrderBy(userBeatmaps.IsOwned).ThenBy(beatmap => shown.Contains(beatmap.Song));
    }

    ShopOffer DescribeShowdownBox(LeaderboardEventBundleShopItem box, LiveOpsLeaderboardEventTemplate showdown)
    {
        var beatmaps = leaderboardEventBundleBoxSystem.GetAllBeatmapsInBundle(showdown);
        var late = beatmaps.Except(liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(showdown)?.GetSongsToJoinWith() ?? []).ToList();
        var intended = leaderboardEventBundleClientSystem.IntendedBeatmap;
        var eligible = leaderboardEventBundleBoxSystem.GetEligibleBeatmapsInBundle(showdown).Distinct().ToList();
        var first = FindFirstSongs(showdown, eligible);
        // If all songs come too late for the showdown, only the countdown says so. With a mark on each cover, all songs would look
        // unavailable.
        var isTooLate = eligible.Count > 0 && eligible.TrueForAll(late.Contains);

        return new(box, new BuyLeaderboardEventBundleBox_MorvicAudit(showdown.Root)
        {
            eventTemplate = showdown, optionalIntendedBeatmap = intended,
        }, box.Cost)
        {
            Title = showdown.nameTxt != "" ? showdown.nameTxt : "shop-event-pack",
            // The player gets either the pack or one of the showdown's songs for free. After they have taken the pack, they have to pay for
            // a song.
            EndLoc = isTooLate ? "shop-pack-too-late"
                : leaderboardEventBundleBoxSystem.CanGetSongAsFreeFtueSong() ? "shop-pack-or-song" : "shop-ends-in",
            IntendedSong = intended,
            UsualCost = leaderboardEventBundleSettings.defaultBundleCurrencyCost,
            SongCount = first.Count > 0 ? 1 : Math.Min(leaderboardEventBundleSettings.songCount, eligible.Count),
            PossibleSongs = first.Count > 0 ? first : null,
            Rewards = leaderboardEventBundleBoxSystem.GetOtherRewards(showdown),
            // A free box shows only the songs that it can give, and the showdown's songs that the player already owns.
            Songs = [.. beatmaps.Where(beatmap => first.Count == 0 || first.Contains(beatmap) || userBeatmaps.IsOwned(beatmap))
                .OrderBy(userBeatmaps.IsOwned).ThenBy(late.Contains)],
            LateSongs = isTooLate ? [] : late,
            IsOpenedInPlace = true, PurchasesLeft = leaderboardEventBundleBoxSystem.HasEligibleSongsToGive(showdown) ? null : 0,
        };
    }

    /// <summary>
    /// Returns the songs that a showdown's free box can give. The player gets one of them, so that they can take part. If the list is
    /// empty, the box gives as many songs as usual.
    /// </summary>
    List<BeatmapTemplate> FindFirstSongs(LiveOpsLeaderboardEventTemplate showdown, List<BeatmapTemplate> eligible)
    {
        if (!leaderboardEventBundleBoxSystem.CanGetSongAsFreeFtueSong()) return [];
        return leaderboardEventBundleClientSystem.IntendedBeatmap is { } wanted ? eligible.FindAll(beatmap => beatmap == wanted)
            : liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(showdown)?.WherePlayableNow(eligible) ?? [];
    }

    /// <summary>Adds the ad that lets the player take the daily gift a second time.</summary>
    ShopOffer AddAd(ShopOffer offer, LegacyShopItem item)
    {
        if (!dailyGiftAd.IsDue(item)) return offer;
        var state = dailyGiftAd.GetState(item);
        return offer with
        {
            Purchase = new BuyShopItem_MorvicAudit(gameConfig.Root)
            {
                ToBuy = item.GetTemplate(), RewardSource = RewardSource.VideoAdFreeGems,
            },
            WatchFirst = (onWatched, onFail) => dailyGiftAd.Watch(item, onWatched, onFail),
            HasChanged = () => dailyGiftAd.GetState(item) != state,
            PurchasesLeft = state == DailyGiftAd.State.Ready ? 1 : 0, Returns = dailyGiftAd.GetCooldownEnd(item) ?? offer.Returns,
        };
    }

    ShopOffer? DescribeConfigured(LegacyShopItem item)
    {
        if (item.GetTemplate() is not { } template || item.GetPurchasable() is not { } purchasable) return null;
        var product = buyingHelperIAPV2.FindProduct(item);
        if (purchasable.IsIAP() && product == null) return null;

        var rewards = purchasable.GetRewards()?.Rewards ?? [];
        // Until the songs are chosen, the offer may give any song of its pool.
        var beatmaps = item.GetFirstBeatmapSelection() is not { } selection ? []
            : selection.beatmaps.Count > 0 ? selection.beatmaps : selection.beatmapPool;

        return AddAd(new(
            item, new BuyShopItem_MorvicAudit(template.Root) { ToBuy = template, RewardSource = RewardSource.ShopItemList },
            purchasable.GetCost())
        {
            Product = product, Title = shopItemLocHelper.GetTitleLoc(item)?.ToString() ?? "",
            Subtitle = shopItemLocHelper.GetSubtitleLoc(item)?.ToString() ?? "",
            Footer = shopItemLocHelper.GetFooterLoc(item)?.ToString() ?? "", HidesEnd = template.HideEndTime, Rewards = rewards,
            WarningTime = item.GetVisuals() is { ShowTimerExpiringAnimation: true } visuals ? visuals.ShowTimerExpiringFromEnd : default,
            Songs = beatmaps, IsDeluxe = beatmaps.Exists(IsDeluxe), FeaturedSongs = item.GetFeaturedSongRewardBeatmaps(),
            SongCount = ShopItemLocHelper.CountSongs(item.GetFirstGachaBoxReward()?.GachaBox),
            WishlistBox = item.GetFirstGachaBoxReward()?.GachaBox is { } box && box.TestIsWishlistBox() ? box.box : null,
            PurchasesLeft = shopSystem.OwnsContentOf(item) ? 0
                : item.UnlimitedPurchases() ? null
                : Math.Max(0, item.GetMaxPurchaseCount() - item.GetTimesPurchased()),
            PurchaseLimit = item.GetMaxPurchaseCount(), Returns = template.repeatsDaily ? item.GetShowBeginTimeForNotification() : null,
        }, item);
    }

    ShopOffer AddContents(ShopOffer offer) => offer.Item switch
    {
        FeaturedSongShopItem { Beatmap: { } beatmap } featured => offer with
        {
            Rewards = [.. featured.ExtraRewards.Select(ToTemplate).OfType<BaseRewardTemplate>()],
            Title = beatmap.Song?.SongTitleLoc?.id ?? "", Songs = [beatmap], SongCount = 1,
            PurchasesLeft = userBeatmaps.IsOwned(beatmap) ? 0 : 1,
        },
        LiveOpsBundleShopItem bundle => AddContents(offer, bundle),
        PremiumSeasonPassShopItem => offer with { Title = "shop-season-pass", PurchasesLeft = 1 },
        TotaliserEvtBoosterShopItem booster => AddContents(offer, booster, boosters.GetNumberOfPurchases(booster)) with
        {
            Title = "shop-booster", Rewards = SortRewards(booster, gameConfig.LiveOpsTotaliserEventSettings.boostersCurrency),
            // The boosters are shown on the current screen. The home screen is covered by the tour's dialog, and could show them only after
            // the player has used them.
            IsOpenedInPlace = true,
        },
        LeaderboardEventShopItem pack =>
            AddContents(offer, pack, showdownPacks.GetNumberOfPurchases(pack)) with
            {
                Title = "shop-event-pack", Rewards = SortRewards(pack, pack.Event.spinTicketCost?.currency),
            },
        PlayerNameChangeShopItem { PlayerNameChangeSettings: { } settings } => AddContents(offer, settings),
        _ => offer,
    };

    ShopOffer AddContents(ShopOffer offer, PlayerNameChangeSettings settings)
    {
        if (playerNameChangeScreenController.CanTakeNameNow)
            offer = offer with { Use = playerNameChangeScreenController.ShowCoroutine, Cost = null, Product = null };
        return offer with
        {
            Title = "shop-new-name",
            Rewards = [new CurrencyRewardTemplate(settings.Root) { Currency = settings.currency, Amount = settings.amount }],
            IsOpenedInPlace = true,
            PurchasesLeft = playerNameChangeSystem.IsPlayerNameChangeInCooldown() ? 0 : null,
            Returns = playerNameChangeSystem.IsPlayerNameChangeInCooldown()
                ? playerNameChangeSystem.GetDateTimeOfNextNameChangeAvailable() : null,
        };
    }

    /// <summary>Adds a bundle's contents. After a payment has begun, the contents no longer change.</summary>
    ShopOffer AddContents(ShopOffer offer, LiveOpsBundleShopItem item)
    {
        var payload = item.PurchaseDataWrapper.Payload;
        var rewards = bundles.GetRewards(item.Template, RewardSource.Unknown, payload)?.Rewards ?? [];
        var given = bundles.TryGetBeatmapsFromTrackedPurchase(item) is { Count: > 0 } tracked
            ? tracked : [.. rewards.GetBeatmapRewards().Beatmaps];
        var promised = bundles.TryGetBeatmapPoolFromTrackedPurchase(item) is { Count: > 0 } pool ? pool : null;
        var templates = LiveOpsBundlesSystem.GetRewardTemplates(item.Template, payload) ?? [];

        return offer with
        {
            Title = item.Template.title, PurchasesLeft = 1, PurchaseLimit = 1,
            // Songs are shown by their covers, but other contents of a box must be mentioned.
            Subtitle = Array.Exists(
                templates, static reward => reward is GachaBoxRewardTemplate { GachaBox.DropCards.fixedCards.Length: 0 })
                    ? Lang.Tran("shop-card-box-text") : "",
            // The box's songs depend on the player's venue, and change when the player reaches the next venue.
            Footer = promised == null && !userStarMilestones.GetIsInLastVenueMilestone()
                && Array.Exists(templates, static reward => reward is GachaBoxRewardTemplate box && box.GachaBox.TestDependsOnVenue())
                ? Lang.Tran("shop-pack-songs-change") : "",
            WarningTime = gameConfig.LiveOpsBundleSettings.showTimerExpiringFromEnd,
            Rewards =
            [
                .. templates.Select(reward =>
                    item.IsPurchaseInProgress && reward is CurrencyRewardTemplate { Currency: { } currency, Amount: var amount }
                        ? new CurrencyRewardTemplate(reward.Root)
                        {
                            Currency = currency, Amount = bundles.TryGetTotalCurrencyFromTrackedPurchase(item, currency, amount),
                        } : reward),
            ],
            Songs = promised ?? [.. rewards.GetFullBeatmapPool(gachaBoxSystem).Beatmaps],
            IntroducedSongs = promised ?? [.. rewards.GetBeatmapRewardPool().Beatmaps],
            SongCount = given.Count, IsDeluxe = given.Any(IsDeluxe),
        };
    }

    bool IsDeluxe(BeatmapTemplate beatmap) => beatmap.TestIsProMode(featureFlags);

    /// <summary>Converts a reward to the template that screens show. Null if there is none.</summary>
    static BaseRewardTemplate? ToTemplate(BaseRewardTO reward) => reward switch
    {
        BasicTemplateRewardTO basic => basic.rewardTemplate,
        CurrencyRewardTO { Currency: { } money } =>
            new CurrencyRewardTemplate(reward.Root) { Currency = money.currency, Amount = money.amount },
        GachaBoxRewardTO { GachaBox.box: { } box } => new GachaBoxRewardTemplate(reward.Root) { GachaBox = box },
        UnlimitedPlayRewardTO pass => new HardGatePassRewardTemplate(reward.Root) { duration = pass.unlimitedPlayTime },
        _ => null,
    };

    static ShopOffer AddContents(ShopOffer offer, EventShopItem item, int purchases) => offer with
    {
        Rewards = item.Rewards, PurchaseLimit = item.MaxPurchases,
        PurchasesLeft = item.MaxPurchases < 1 ? null : item.MaxPurchases - purchases,
    };

    /// <summary>Moves the pack's main reward to the front: the event's own currency, or else any currency but gems.</summary>
    BaseRewardTemplate[] SortRewards(EventShopItem pack, CurrencyDefinition? own)
    {
        var gems = gameConfig.CommonCurrencies.HardCurrency;
        var main = pack.Rewards.OfType<CurrencyRewardTemplate>()
            .MinBy(reward => reward.Currency == own ? 0 : reward.Currency == gems ? 2 : 1);
        return main == null ? pack.Rewards : [main, .. pack.Rewards.Where(reward => reward != main)];
    }
}
