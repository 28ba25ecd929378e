/*
 * Checks when the shop's offers appear, when they can be bought and when they go away. Tests
 * adjust the offers that `ShopTest` has built, call `Begin`, set a balance with `Give` and run the
 * commands from `Buy`, then compare balances and owned songs. Where a test moves `Now` and then
 * reads the shop's list, it runs a refresh command in between. A test that compares `Error` with
 * zero accepts any error code, while `Refuses` names the expected one.
 */
namespace Kestrine.Rules.Tests.Shop;

public class ShopItemTests : ShopTest
{
    [Fact]
    public void A_one_time_offer_is_sold_once_for_its_full_price()
    {
        Begin();
        // `Give` sets the balance and doesn't add to it: 49 is one less than the price, and the 50
        // given next replaces it.
        Give(Hard, 49);
        Refuses(ErrorCodes.CanNotAfford, Buy(OnceOnly));
        Give(Hard, 50);
        Do(Buy(OnceOnly));
        Assert.Equal((0, 500), (Balance(Hard), Balance(Soft)));
        // The player can afford the offer again, so the refusal after the restart can only come
        // from the purchase limit.
        Give(Hard, 50);
        Reload();
        Refuses(ErrorCodes.BuyShopItemCannotPurchaseItem, Buy(OnceOnly));
        Assert.Equal(50, Balance(Hard));
    }

    [Fact]
    public void An_offer_that_has_ended_cannot_be_bought_even_after_a_restart()
    {
        OnceOnly.ShowEndTime = Now.AddMinutes(1);
        Begin();
        Give(Hard, 50);
        // The offer ended a minute ago and no refresh has run since, so the purchase itself has to
        // notice the end time.
        Now = Now.AddMinutes(2);
        Refuses(ErrorCodes.BuyShopItemCannotPurchaseItem, Buy(OnceOnly));
        Reload();
        Refuses(ErrorCodes.BuyShopItemCannotPurchaseItem, Buy(OnceOnly));
    }

    /// <summary>The client checks the daily gift again at the shop's refresh time.</summary>
    [Fact]
    public void The_daily_gift_returns_at_the_start_of_the_next_day_even_if_the_game_stays_open()
    {
        Begin();
        Do(Buy(DailyGift));
        Refuses(ErrorCodes.BuyShopItemCannotPurchaseItem, Buy(DailyGift));
        var next = Get<ShopSystem>().GetNextNewShopItemDisplayTime();
        // The days start at 08:00, so this is 24 December at 08:00, the first start of a day after
        // the current time.
        Assert.Equal(Anchor.AddDays(23), next);

        // A refresh one millisecond too early must not bring the gift back, but one at exactly
        // `next` must.
        Now = next.AddMilliseconds(-1);
        Do(new ShopSystemRefresh_MorvicAudit(Root));
        Refuses(ErrorCodes.BuyShopItemCannotPurchaseItem, Buy(DailyGift));
        Now = next;
        Do(new ShopSystemRefresh_MorvicAudit(Root));
        Do(Buy(DailyGift));
        // The gift of 20 was received twice.
        Assert.Equal(40, Balance(Hard));
        Assert.Equal(next.AddDays(1), Get<ShopSystem>().GetNextNewShopItemDisplayTime());
    }

    /// <summary>A gift that returns every day has no end date, but its condition can end it before the day is over.</summary>
    [Theory]
    [InlineData(30, 23)]
    [InlineData(-1, -1)]
    public void A_daily_gift_ends_with_the_day_or_earlier_if_its_condition_is_no_longer_met(int daysLeft, int expected)
    {
        // This date is long past, yet it must not end the gift: for an item that repeats daily it
        // counts as no end date.
        DailyGift.ShowEndTime = DateTime.UnixEpoch;
        Begin();
        // With 30 days left, the end of the day comes first and is expected. With -1, the
        // condition ended yesterday, which is earlier than the end of the day.
        var hideTime = Now.AddDays(daysLeft);
        DailyGift.ShowRequirements = new(Root)
        {
            requirements =
            [
                new RequireTimeSinceProfileCreated(Root)
                {
                    // The condition holds while the profile is younger than this duration, so it
                    // stops holding exactly at `hideTime`. For a profile created 10 days ago and
                    // 30 days left, the duration is 40 days.
                    comparer = ComparisonOperator.LessThan,
                    durationSinceProfileCreation = hideTime - Get<IMorvicPlayerData>().ProfileCreationTime,
                },
            ],
        };
        // A negative `expected` isn't used as a number of days; it selects `hideTime` as the
        // result.
        Assert.Equal(expected < 0 ? hideTime : Anchor.AddDays(expected), Get<ShopSystem>().GetShowEndTime(DailyGift));
    }

    [Fact]
    public void A_box_from_the_shop_gives_a_new_song_each_time_until_no_song_is_left()
    {
        Begin();
        Give(Hard, 1000);
        // Odd counts buy `LatePack` and even ones `SongPack`. Each purchase must raise the number
        // of owned songs by exactly one, so a song that is drawn twice, even by the other box,
        // fails the test at once.
        for (var count = 1; count <= Beatmaps.Length; count++)
        {
            Do(Buy(count % 2 == 0 ? SongPack : LatePack));
            Assert.Equal(count, Beatmaps.Count(Owns));
        }
        var balance = Balance(Hard);
        // Eight songs mean four purchases of each pack: 1000 - 360 - 160 = 480. The refused
        // purchases below must leave this balance as it is.
        Assert.Equal(1000 - 4 * 90 - 4 * 40, balance);
        foreach (var pack in new[] { SongPack, LatePack }) Assert.NotEqual(0, Execute(Buy(pack)).Error);
        Assert.Equal(balance, Balance(Hard));
    }

    /// <summary>Earlier, an item only gave the songs that were available when the item first appeared.</summary>
    [Fact]
    public void A_sold_out_box_returns_when_more_songs_become_available()
    {
        FirstVenue.numCampaignSongs = 2;
        Begin();
        // This pays for exactly three packs. If the refused purchase took the price, the last 90
        // would be missing when the box returns.
        Give(Hard, 270);
        Do(Buy(SongPack));
        Do(Buy(SongPack));
        Assert.NotEqual(0, Execute(Buy(SongPack)).Error);
        FirstVenue.numCampaignSongs = 4;
        Reload();
        Begin();
        Do(Buy(SongPack));
        Assert.Equal(3, Beatmaps.Count(Owns));
    }

    /// <summary>The next venue still has songs, but the player hasn't reached it.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_pack_with_coins_is_not_sold_when_its_box_has_no_song_left(bool appearsLater)
    {
        var pack = CreateItem(6, "pack", 40, new GachaBoxRewardTemplate(Root) { GachaBox = SongBox },
            new CurrencyRewardTemplate(Root) { Currency = Soft, Amount = 300 });
        // In one case the pack is already on sale when its songs run out; in the other it would
        // first appear afterwards. Two hours later its begin time has passed in both cases, so
        // only the empty box can keep it away.
        pack.ShowBeginTime = appearsLater ? Now.AddHours(1) : Now;
        Config.ShopItems = [pack];
        FirstVenue.numCampaignSongs = 2;
        Begin();
        Give(Hard, 40);
        // These are the two campaign songs of the first venue, which leaves the box nothing to
        // give. The coins alone must not keep the pack on sale.
        Win(Beatmaps[..2]);
        Now = Now.AddHours(2);
        Do(new ShopSystemRefresh_MorvicAudit(Root));
        Assert.Empty(Get<ShopSystem>().GetCurrentShopItems());
        Assert.NotEqual(0, Execute(Buy(pack)).Error);
        Assert.Equal(40, Balance(Hard));
    }

    /// <summary>Earlier, when few songs were left, the shop also hid boxes of cards, which contain no songs.</summary>
    [Fact]
    public void The_shop_can_hide_boxes_for_which_too_few_songs_are_left()
    {
        var cards = CreateItem(6, "cards", 10, new GachaBoxRewardTemplate(Root) { GachaBox = CardBox });
        Config.ShopItems = [SongPack, cards];
        Config.GachaBoxSettings.GachaBoxPriority = [CardBox];
        SongBox.BeatmapPicker!.PullCount = 4;
        // The box draws four songs. Two remaining songs are 50 percent of that, which is still
        // enough; one is 25 percent, and the pack is hidden.
        Config.ShopSettings.ShowBundlesIfOwnOverPercentLeftAmount = 50;
        Config.FeatureFlags.ShowBundlesIfOwnOverPercentLeft = new(Root) { matches = [new(Root)] };
        Begin();
        // Six of the eight songs are owned now, so two are left. The next `Win` leaves only one.
        Win(Beatmaps[2..]);
        Assert.Equal([SongPack, cards], Get<ShopSystem>().GetCurrentShopItems().Select(item => item.GetTemplate()));
        Win([Beatmaps[1]]);
        Assert.Equal([cards], Get<ShopSystem>().GetCurrentShopItems().Select(item => item.GetTemplate()));
    }

    /// <summary>Earlier, the player paid for a wishlist box before the game noticed that it would stay empty.</summary>
    [Fact]
    public void A_wishlist_box_is_not_sold_before_songs_are_liked()
    {
        Config.WishlistSettings.minimumNumLikedBeatmapsToOpenWishlistBox = 1;
        Begin();
        Give(Hard, 40);
        // The player has enough money here, so the refusal comes from the missing liked song.
        Refuses(ErrorCodes.BuyShopItemShopSystemPurchaseFailed, Buy(WishlistPack));
        Do(new UpdateLikedBeatmaps_MorvicAudit(Root) { toAdd = [Beatmaps[3]] });
        Do(Buy(WishlistPack));
        Reload();
        // Only the second attempt was charged. If the first had taken the 40 too, the purchase
        // after the like couldn't have been paid.
        Assert.Equal(0, Balance(Hard));
        Assert.True(Owns(Beatmaps[3]));
    }

    [Fact]
    public void Songs_that_the_player_owns_are_not_sold_again()
    {
        var item = CreateItem(6, "one song", 10, new BeatmapRewardTemplate(Root) { Beatmap = Beatmaps[0] });
        // Zero means that the number of purchases isn't limited. Together with a balance for two
        // purchases, this leaves the owned song as the only reason to refuse the second one.
        item.MaximumPurchaseCount = 0;
        Config.ShopItems = [item];
        Begin();
        Give(Hard, 20);
        Do(Buy(item));
        Refuses(ErrorCodes.BuyShopItemCannotPurchaseItem, Buy(item));
    }

    /// <summary>Earlier, only the shop's screen refused to sell a cosmetic that the player already owns.</summary>
    [Fact]
    public void Owned_cosmetics_are_not_sold_again()
    {
        EmojiTemplate emoji = new(Root) { id = 1, idLabel = "smile" };
        Config.Emojis = [emoji];
        var item = CreateItem(6, "smile", 10, new EmojiRewardTemplate(Root) { emoji = emoji });
        item.MaximumPurchaseCount = 0;
        Config.ShopItems = [item];
        Begin();
        Give(Hard, 20);
        Do(Buy(item));
        Refuses(ErrorCodes.BuyShopItemCannotPurchaseItem, Buy(item));
        Assert.Equal(10, Balance(Hard));
    }

    /// <summary>Earlier, when a one-time offer was hidden, the game forgot that the player had bought it.</summary>
    [Fact]
    public void A_one_time_offer_cannot_be_bought_again_after_it_was_hidden_for_a_while()
    {
        // The offer gives 500 coins itself, and the comparison includes 500, so the purchase alone
        // doesn't hide it. The 501 coins set below do.
        OnceOnly.ShowRequirements = new(Root)
        {
            requirements = [new RequireCurrency(Root) { currency = Soft, value = 500, comparer = ComparisonOperator.LessThanOrEqual }],
        };
        Begin();
        Give(Hard, 100);
        Do(Buy(OnceOnly));
        Give(Soft, 501);
        Do(new ShopSystemRefresh_MorvicAudit(Root));
        Assert.Null(Get<ShopSystem>().GetShopItemForTemplate(OnceOnly));
        // The condition is met again, so the offer returns to the list. Being listed isn't enough
        // to buy it: its single purchase still counts.
        Give(Soft, 0);
        Reload();
        Do(new ShopSystemRefresh_MorvicAudit(Root));
        Assert.NotNull(Get<ShopSystem>().GetShopItemForTemplate(OnceOnly));
        Refuses(ErrorCodes.BuyShopItemCannotPurchaseItem, Buy(OnceOnly));
    }

    [Fact]
    public void Shop_items_and_their_alerts_appear_and_disappear_at_their_configured_times()
    {
        OnceOnly.ShowBeginTime = Now.AddHours(1);
        OnceOnly.ShowEndTime = Now.AddHours(2);
        Begin();
        var shop = Get<ShopSystem>();
        Assert.Null(shop.GetShopItemForTemplate(OnceOnly));
        Assert.Equal(OnceOnly.ShowBeginTime, shop.GetNextNewShopItemDisplayTime());

        Now = OnceOnly.ShowBeginTime;
        // `Assert.Single` below must see only the event of the next refresh, not those from the
        // start.
        Events.Clear();
        Do(new ShopSystemRefresh_MorvicAudit(Root));
        Assert.Equal(OnceOnly, Assert.Single(Events.OfType<ShopSystemItemsUpdatedEvent>()).ItemsAdded!.Single().GetTemplate());
        Assert.Contains("h_2", Profile.roosters!.queryStrings);
        Assert.Contains("o_1", Profile.roosters!.queryStrings);

        // The end time is exclusive and the begin time inclusive: the offer is there at exactly
        // `ShowBeginTime` and gone at exactly `ShowEndTime`.
        Now = OnceOnly.ShowEndTime;
        Do(new ShopSystemRefresh_MorvicAudit(Root));
        Assert.Null(shop.GetShopItemForTemplate(OnceOnly));
        Assert.DoesNotContain("h_2", Profile.roosters!.queryStrings);
    }
}
