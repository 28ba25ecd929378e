/*
 * Builds small records in memory and checks what their members compute from them: sizes, flags,
 * equality, lookups by id and filtered lists. Records that refer to each other by id are created
 * with the same root, through which they find each other. Some tests also turn a record into bytes
 * and back, because a conversion or a field number shows only there.
 */
namespace Kestrine.Model.Tests;

/// <summary>Tests the hand-written members of records. Their other members are generated.</summary>
public class MembersTests
{
    [Theory]
    [InlineData(300, 0, 300, 200, 1.5f)] // the rectangle is empty: the picture's size counts
    [InlineData(100, 50, 300, 200, 2)]
    [InlineData(0, 0, 0, 0, 2)]
    public void A_streamed_image_has_the_aspect_ratio_of_its_visible_part(
        int rectWidth, int rectHeight, int width, int height, float expected)
    {
        // A visible part of 100 by 50 gives 2, whatever the picture's size. Without any size the
        // ratio is 2 as well, and only HasAspectRatioDefined tells the two cases apart.
        var image = new StreamableImage { width = width, height = height, rect = new() { width = rectWidth, height = rectHeight } };
        Assert.Equal((expected, width > 0), (image.AspectRatio, image.HasAspectRatioDefined));
    }

    [Fact]
    public void The_old_do_not_translate_flag_is_converted_when_a_text_is_read()
    {
        var old = new Translation { oldDoNotTranslateForBinaryCompatibility = true, bakeInClient = true };
        // The old flag counts as 2 at once. The 1 is missing here although bakeInClient is set,
        // and is added only on the way through the bytes below.
        Assert.Equal(2u, old.translationFlags);
        Assert.Equal(3u, Quillon.Serialisation.ProtoItem.FromBytes<Translation>(old.ToBytes()).translationFlags);
    }

    [Fact]
    public void Gradients_and_curves_with_equal_content_are_equal()
    {
        // Each call builds new objects, so equality must come from the content. Colours are
        // compared as text, including upper and lower case.
        GradientTO Gradient(string colour) => new() { ColorKeys = [new() { Color = colour }], AlphaKeys = [new() { Alpha = 1 }] };
        Assert.Equal(Gradient("ff0000"), Gradient("ff0000"));
        Assert.NotEqual(Gradient("ff0000"), Gradient("FF0000"));
        AnimationCurveTO Curve(float value) => new() { keyFrames = [new() { value = value }] };
        Assert.Equal(Curve(1), Curve(1));
        Assert.NotEqual(Curve(1), Curve(2));
    }

    [Fact]
    public void Missing_settings_are_created_when_a_configuration_is_registered()
    {
        GameConfig config = new();
        Assert.Null(config.ShopSettings);
        config.ShufflePlaySettings = new(config.Root) { NumPreviousBeatmapsDisplayed = 7 };
        // Registration fills in the settings that are null and keeps those already set, here the
        // one with the 7.
        config.RegisterToRoot(config.Root, true);
        Assert.NotNull(config.ShopSettings);
        Assert.Equal(7, config.ShufflePlaySettings.NumPreviousBeatmapsDisplayed);
    }

    [Fact]
    public void Only_approved_songs_of_the_configured_edition_are_in_the_game()
    {
        var root = new Quillon.Serialisation.TesselRoot();
        GameConfig game = new(root) { SongConfigSettings = new(root) };
        var songs = new SongConfig(root)
        {
            GameSKUs = [new(root) { id = 5 }],
            Songs = [new(root) { id = 1, LegalState = LegalState.Approved }, new(root) { id = 2 },
                new(root) { id = 3, LegalState = LegalState.Approved, sku_id = 5 }],
        };
        // Links a beatmap to its song only by id, so a song that doesn't exist can be given too.
        BeatmapTemplate Beatmap(uint id, uint song, BeatmapAvailability availability) =>
            new(root) { id = id, Song_id = song, availability = availability };
        // Beatmap 2 fails because its song isn't approved, 4 and 5 because of their availability,
        // and 6 because there is no song 9.
        songs.Beatmaps =
        [
            Beatmap(1, 1, BeatmapAvailability.InCampaign), Beatmap(2, 2, BeatmapAvailability.InCampaign),
            Beatmap(3, 3, BeatmapAvailability.ComingSoon), Beatmap(4, 1, BeatmapAvailability.Calibration),
            Beatmap(5, 1, BeatmapAvailability.NotAvailable), Beatmap(6, 9, BeatmapAvailability.InCampaign),
        ];
        // No edition is configured yet, so song 3 counts even though it belongs to edition 5.
        Assert.Equal([1u, 3u], InGame());
        Assert.Equal([4u], TesselModelGameConfigExtensions.GetAllCalibrationBeatmaps(game, songs).Select(beatmap => beatmap.id));
        // With edition 5 set, song 1 drops out because it has no edition. InGame runs the query
        // again, so it sees the change.
        game.SongConfigSettings.gameSku_id = 5;
        Assert.Equal([3u], InGame());

        IEnumerable<uint> InGame() =>
            TesselModelGameConfigExtensions.GetAllBeatmapsInGame(game, songs).Beatmaps.Select(beatmap => beatmap.id);
    }

    [Fact]
    public void A_purchase_has_the_same_store_id_and_type_and_price_as_its_product()
    {
        var root = new Quillon.Serialisation.TesselRoot();
        // The configuration itself isn't needed later: creating it with this root is enough for
        // the purchase to find the product "gems".
        _ = new GameConfig(root)
        {
            IAPSkus = [new(root) { id = "gems", PlayStoreSkuId = "gems.small", skuType = SkuType.InAppPurchase, usdReportingCents = 199 }],
        };
        var purchase = new IAPPurchaseData(root)
        {
            id = "shop-7", iapSku_id = "gems", data = new LiveOpsBundlePurchaseDataPayload(root), SkuDetails = new Details(),
        };
        var copy = purchase.Clone()!;
        Assert.Equal(
            ("shop-7", "gems.small", SkuType.InAppPurchase, 199),
            (copy.GameProductId, copy.PlayStoreSkuId, copy.Type, copy.USDReportingCents));
        // A clone has its own payload but shares the store details with the purchase.
        Assert.Same(purchase.SkuDetails, copy.SkuDetails);
        Assert.NotSame(purchase.data, copy.data);
        // The values are looked up on each read, so an id without a product gives null, Unknown
        // and 0.
        purchase.iapSku_id = "gone";
        Assert.Equal((null, SkuType.Unknown, 0), (purchase.PlayStoreSkuId, purchase.Type, purchase.USDReportingCents));
    }

    [Fact]
    public void A_promotion_can_have_a_product_that_is_not_part_of_the_configuration()
    {
        IAPSkuTemplate sku = new() { id = "gems" };
        Assert.Same(sku, new IAPPromotion { sku = sku }.sku);
    }

    [Fact]
    public void Current_news_stories_are_returned_in_order()
    {
        var now = new DateTime(2026, 12, 23, 0, 0, 0, DateTimeKind.Utc);
        NewsFeedStory Story(uint id, int order, int start, int end) =>
            new() { id = id, order = order, startTime = now.AddDays(start), endTime = now.AddDays(end) };
        var feed = new NewsFeed
        {
            NewsFeedStories = [Story(1, 0, -2, 1), Story(2, 0, 0, 1), Story(3, 5, -3, 1), Story(4, 9, -3, 0), Story(5, 9, 1, 2)],
        };
        // The start is inclusive and the end exclusive: story 2 starts right now and is shown,
        // story 4 ends right now and isn't. A higher order comes first; at equal order, story 2
        // precedes story 1, which starts earlier and has the lower id.
        Assert.Equal([3u, 2u, 1u], feed.ActiveNewsFeedStories(now).Select(story => story.id));
        // Debug mode ignores the times but keeps the order.
        Assert.Equal([5u, 4u, 3u, 2u, 1u], feed.ActiveNewsFeedStories(now, debug: true).Select(story => story.id));
    }

    /// <summary>In saves, the lists of claimed free and premium levels are swapped.</summary>
    [Fact]
    public void Claimed_premium_levels_are_stored_in_the_field_of_the_free_track()
    {
        var season = new PlayerSeasonsTO();
        season.ClaimedLevels(premium: true).Add(2);
        // 0x22 is field 4 with a length (4 * 8 + 2), followed by the length 1 and the level 2.
        Assert.Equal([0x22, 1, 2], season.ToBytes());
    }

    /// <summary>
    /// The tests need only the identity of this object, so its values are fixed.
    /// </summary>
    sealed class Details : ISkuDetails
    {
        public SkuType Type => default;
        public string StoreSkuId => "";
        public string LocalisedTitle => "";
        public string LocalisedDescription => "";
        public string LocalisedPrice => "";
        public decimal PriceAmount => 1;
        public string PriceCurrencyCode => "";
        public bool IsValid => true;
    }
}
