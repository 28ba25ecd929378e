/*
 * Checks bundles against the rules for their type and records each problem as a fatal failure,
 * going on after a failure so that one run can report several. ValidateLiveOpsBundle picks the
 * test by the bundle's type. The curated, cards and dynamic tests first check the common fields
 * with TestBaseLiveOpsBundleTemplate, then count the rewards with GenerateRewardSummary and judge
 * the counts with TestRewards. One result object is passed through all these steps and returned,
 * so the failures of many bundles collect in it.
 */
namespace Kestrine.Rules.Shop;

/// <summary>
/// Finds bundles that the game can't show or sell. Bundles are configured while players have the game, so they can't all be tested before.
/// </summary>
public static class LiveOpsBundleValidation
{
    /// <summary>
    /// The largest width or height that is still accepted: 1024 passes and 1025 fails.
    /// </summary>
    const int MaxDimension = 1024;

    /// <summary>
    /// Counts reward entries, not amounts: a single reward of 500 hard currency is a HardCurrency
    /// of 1.
    /// </summary>
    readonly record struct RewardSummary(int Songs, int Cards, int HardCurrency, int HardGates, int Others);

    public static LiveOpsValidationResult CreateResult() => LiveOpsValidationResult.Create("LiveOpsBundleTester");

    public static LiveOpsValidationResult ValidateLiveOpsBundles(
        IEnumerable<BaseLiveOpsBundleTemplate?>? bundles, GameConfig gameConfig, BeatmapUsageData allPlayableBeatmaps,
        LiveOpsValidationResult? result,
        LiveOpsBundleConfig liveOpsBundleConfig, KestrineTime time)
    {
        // A result that the caller passes in is added to, so several runs can share one. A null
        // list of bundles adds nothing to it.
        result ??= CreateResult();
        // Null entries are passed on rather than skipped, because ValidateLiveOpsBundle reports
        // them as failures.
        foreach (var bundle in bundles ?? [])
            ValidateLiveOpsBundle(bundle, gameConfig, allPlayableBeatmaps, result, liveOpsBundleConfig, time);
        return result;
    }

    public static LiveOpsValidationResult ValidateLiveOpsBundle(
        BaseLiveOpsBundleTemplate? bundle, GameConfig gameConfig, BeatmapUsageData allPlayableBeatmaps, LiveOpsValidationResult? result,
        LiveOpsBundleConfig liveOpsBundleConfig, KestrineTime time)
    {
        result ??= CreateResult();
        switch (bundle)
        {
            case null: Fail(result, "Null LiveOpsBundleTemplate"); return result;
            case CuratedLiveOpsBundleTemplate curated:
                return TestCuratedLiveOpsBundle(curated, gameConfig, result, allPlayableBeatmaps, liveOpsBundleConfig, time);
            case CardsLiveOpsBundleTemplate cards:
                return TestCardsLiveOpsBundle(cards, gameConfig, result, allPlayableBeatmaps, liveOpsBundleConfig, time);
            case DynamicGachaLiveOpsBundleTemplate dynamic:
                return TestDynamicGachaLiveOpsBundle(dynamic, gameConfig, result, allPlayableBeatmaps, liveOpsBundleConfig, time);
            case WishlistLiveOpsBundleTemplate wishlist: return TestWishlistLiveOpsBundle(wishlist, gameConfig, result);
            case GenericLiveOpsBundleTemplate generic: return TestGenericLiveOpsBundle(generic, result);
            // A new type of bundle fails here until it has a case of its own above. It also needs
            // an entry in LiveOpsBundleShopItem.FindTile, or the shop leaves it out.
            default: Fail(result, "BaseLiveOpsBundleTemplate not allowed."); return result;
        }
    }

    public static LiveOpsValidationResult TestCuratedLiveOpsBundle(
        CuratedLiveOpsBundleTemplate bundle, GameConfig gameConfig, LiveOpsValidationResult result, BeatmapUsageData allPlayableBeatmaps,
        LiveOpsBundleConfig liveOpsBundleConfig, KestrineTime time)
    {
        var title = GetLiveOpsBundleTitle(bundle);
        TestBaseLiveOpsBundleTemplate(bundle, title, gameConfig, result, liveOpsBundleConfig, time);
        var rewards = GenerateRewardSummary(bundle.rewards, title, allPlayableBeatmaps, gameConfig, result);
        // The number of songs is checked by each test itself, since the rule differs: a curated
        // bundle needs at least one, while cards bundles and the additional rewards of data sets
        // must have none.
        FailIf(rewards.Songs < 1, result, title + " has NO Beatmap rewards");
        TestRewards(rewards, title + " ", isOfCards: false, result);
        return result;
    }

    public static LiveOpsValidationResult TestCardsLiveOpsBundle(
        CardsLiveOpsBundleTemplate bundle, GameConfig gameConfig, LiveOpsValidationResult result, BeatmapUsageData allPlayableBeatmaps,
        LiveOpsBundleConfig liveOpsBundleConfig, KestrineTime time)
    {
        var title = GetLiveOpsBundleTitle(bundle);
        TestBaseLiveOpsBundleTemplate(bundle, title, gameConfig, result, liveOpsBundleConfig, time);
        var rewards = GenerateRewardSummary(bundle.rewards, title, allPlayableBeatmaps, gameConfig, result);
        FailIf(rewards.Songs > 0, result, title + " has beatmap rewards in and shouldn't");
        TestRewards(rewards, title + " ", isOfCards: true, result);
        return result;
    }

    public static LiveOpsValidationResult TestWishlistLiveOpsBundle(
        WishlistLiveOpsBundleTemplate bundle, GameConfig gameConfig, LiveOpsValidationResult result)
    {
        // Fails whatever the bundle contains, so its other fields aren't checked.
        Fail(result, GetLiveOpsBundleTitle(bundle) + " is WishlistLiveOpsBundleTemplate which is not supported.");
        return result;
    }

    /// <summary>Accepts every generic bundle, since it may contain anything.</summary>
    public static LiveOpsValidationResult TestGenericLiveOpsBundle(GenericLiveOpsBundleTemplate bundle, LiveOpsValidationResult result) =>
        result;

    public static LiveOpsValidationResult TestDynamicGachaLiveOpsBundle(
        DynamicGachaLiveOpsBundleTemplate bundle, GameConfig gameConfig, LiveOpsValidationResult result,
        BeatmapUsageData allPlayableBeatmaps, LiveOpsBundleConfig liveOpsBundleConfig, KestrineTime time)
    {
        var title = GetLiveOpsBundleTitle(bundle);
        TestBaseLiveOpsBundleTemplate(bundle, title, gameConfig, result, liveOpsBundleConfig, time);

        FailIf(bundle.gachaBoxTemplate == null, result, title + " has NO GachaBoxTemplate reward");
        FailIf(bundle.gachaBoxTemplate.TestIsCardBox(), result, title + " GachaBoxTemplate gives Cards which is not supported");
        FailIf(
            bundle.gachaBoxTemplate.TestIsWishlistBox(), result, title + " GachaBoxTemplate gives wishlist songs which is not supported");
        FailIf(bundle.dataSets == null, result, title + " has NO datasets reference");
        // If dataSets is null, the comparison is false and only the failure above is recorded. The
        // loop below is then skipped too, because comparing an index with null is also false.
        FailIf(bundle.dataSets?.dataSets.Length == 0, result, title + " has ZERO length dataset entry");

        for (var i = 0; i < bundle.dataSets?.dataSets.Length; i++)
        {
            var dataSet = bundle.dataSets.dataSets[i];
            var dataSetTitle = $"{title} dataset {i}";
            FailIf(dataSet.boxesToGive < 1, result, dataSetTitle + "has NO boxes to give");
            // Each box needs a song left to give: 3 boxes with 2 remaining songs fail, 3 boxes
            // with 3 songs pass.
            FailIf(
                dataSet.remainingSongsInBox < dataSet.boxesToGive, result,
                dataSetTitle + "has MORE boxes to give than remainingSongsInBox");
            FailIf(dataSet.price == null, result, $"{title} dataset{i} has NO price point");
            // These rewards come on top of the boxes. Songs are meant to come from the boxes
            // alone, so a song among the additional rewards is a failure.
            var rewards = GenerateRewardSummary(dataSet.additionalRewards, title, allPlayableBeatmaps, gameConfig, result);
            FailIf(rewards.Songs > 0, result, dataSetTitle + "has Beatmap rewards");
            TestRewards(rewards, dataSetTitle, isOfCards: false, result);
        }
        return result;
    }

    static string GetLiveOpsBundleTitle(BaseLiveOpsBundleTemplate? bundle) =>
        bundle == null ? "" : $"LiveOpsBundle id:{bundle.id} ({bundle.idLabel})";

    static void TestBaseLiveOpsBundleTemplate(
        BaseLiveOpsBundleTemplate bundle, string title, GameConfig gameConfig, LiveOpsValidationResult result,
        LiveOpsBundleConfig liveOpsBundleConfig, KestrineTime time)
    {
        if (GetOpeningVisualError(bundle.openingVisual) is { } visualError) Fail(result, title + visualError);
        // A dynamic bundle is priced per data set, and LiveOpsBundleShopItem ignores the
        // template's price once it has a data set. A price on the template would therefore have no
        // effect, and is reported.
        if (bundle is not DynamicGachaLiveOpsBundleTemplate)
            FailIf(bundle.pricePoint == null, result, title + " has NULL pricePoint");
        else
            FailIf(
                bundle.pricePoint != null, result, title + " has a pricePoint. The price point should only be specified in the data sets");
        // For a bundle in a group, these times are those of its turn and not its own dates, so a
        // duration of zero fails here because start and end are equal.
        FailIf(LiveOpsBundleUtils.GetEndTime(bundle, liveOpsBundleConfig, time) <= LiveOpsBundleUtils.GetStartTime(
            bundle, liveOpsBundleConfig, time),
            result, title + " endTime is not after startTime");

        // A maximum of zero or less turns the length check off. With a maximum of 20, a title of
        // 20 characters passes and one of 21 fails, not counting formatting.
        var maxLength = gameConfig.LiveOpsBundleSettings.maxTitleLength;
        var length = bundle.title.GetLengthWithoutFormatting();
        if (string.IsNullOrEmpty(bundle.title)) Fail(result, title + " title is empty");
        FailIf(maxLength > 0 && length > maxLength, result,
            $"{title} title ({bundle.title} length is {length} which is larger than the maximum allowed {maxLength}");

        // Both images are required, since GetStreamableImageError treats null as an error.
        if (GetStreamableImageError(bundle.shopImage) is { } imageError) Fail(result, $"{title} shopImage {imageError}");
        if (GetStreamableImageError(bundle.shopPreviewImage) is { } previewError) Fail(result, $"{title} shopPreviewImage {previewError}");
    }

    /// <summary>
    /// Returns the first error, or null if there is none. The order matters: the null cases come
    /// first, so the last case can read the decal's image without a null check.
    /// </summary>
    static string? GetOpeningVisualError(BoxOpeningVisual? visual) => visual switch
    {
        null => " has NULL openingVisual",
        { asset: null } => " openingVisual has NULL asset",
        { Decal: null } => " openingVisual has NULL Decal",
        { Decal: not StreamableImageImageAsset } => " openingVisual Decal is not a StreamableImageImageAsset",
        { Decal: StreamableImageImageAsset decal } =>
            GetStreamableImageError(decal.StreamableImage) is { } error ? " openingVisual Decal StreamableImage " + error : null,
    };

    /// <summary>
    /// Returns the first problem found, or null for an image that passes. The zero checks come
    /// before the maximum, so an image 1025 wide and 0 high is reported for its height. The URL has
    /// to be absolute; a relative path counts as malformed.
    /// </summary>
    public static string? GetStreamableImageError(StreamableImage? image) => image switch
    {
        null => "is NULL",
        _ when string.IsNullOrEmpty(image.url) => " has a null or empty url",
        _ when !Uri.IsWellFormedUriString(image.url, UriKind.Absolute) => " has a malformed URL: " + image.url,
        { width: <= 0 } => $" has width {image.width} that is less than or equal to zero.",
        { height: <= 0 } => $" has height {image.height} that is less than or equal to zero.",
        { width: > MaxDimension } => $" has width {image.width} which is bigger than max allowed ({MaxDimension})",
        { height: > MaxDimension } => $" has height {image.height} which is bigger than max allowed ({MaxDimension})",
        _ => null,
    };

    /// <summary>
    /// Allows at most one hard currency reward and one hard gate reward, and nothing of an unknown
    /// kind. Cards are required in a cards bundle and forbidden elsewhere. Songs are left to the
    /// callers.
    /// </summary>
    static void TestRewards(RewardSummary rewards, string title, bool isOfCards, LiveOpsValidationResult result)
    {
        FailIf(rewards.HardCurrency > 1, result, title + "has more than 1 Hard Currency Rewards");
        FailIf(rewards.HardGates > 1, result, title + "has more than 1 Hard gate Rewards");
        if (isOfCards) FailIf(rewards.Cards < 1, result, title + "has NO card rewards in it");
        else FailIf(rewards.Cards > 0, result, title + "has card rewards in it and it shouldn't");
        FailIf(rewards.Others > 0, result, title + "has other rewards to Beatmaps/Cards/Hard Currency/Hard gate");
    }

    /// <summary>
    /// Sorts each reward into one count, and reports faults of single rewards on the way. Two
    /// songs, one hard currency reward and a null entry give Songs 2, HardCurrency 1 and Others 1.
    /// </summary>
    static RewardSummary GenerateRewardSummary(
        BaseRewardTemplate?[] rewards, string title, BeatmapUsageData allPlayableBeatmaps, GameConfig gameConfig,
        LiveOpsValidationResult result)
    {
        RewardSummary summary = default;
        foreach (var reward in rewards)
        {
            switch (reward)
            {
                case BeatmapRewardTemplate song:
                    // Counted before the song is checked, so a curated bundle whose only song is
                    // invalid is reported for that song and not also for having none.
                    summary = summary with { Songs = summary.Songs + 1 };
                    var validity = song.Beatmap.CheckCuratedBeatmapValidity(allPlayableBeatmaps);
                    if (validity.IsError) Fail(result, validity.GetError(title));
                    break;
                // Currencies are compared by id. Any other currency, or a reward without one,
                // falls through to Others, which TestRewards rejects.
                case CurrencyRewardTemplate { Currency: { } currency } when currency.id == gameConfig.CommonCurrencies.HardCurrency?.id:
                    summary = summary with { HardCurrency = summary.HardCurrency + 1 };
                    break;
                case HardGatePassRewardTemplate: summary = summary with { HardGates = summary.HardGates + 1 }; break;
                case CardRewardTemplate cards:
                    summary = summary with { Cards = summary.Cards + 1 };
                    // A faulty card reward still counts as a card, so it isn't reported as missing
                    // as well.
                    FailIf(cards.card == null, result, title + " has a card reward template but the card is null");
                    FailIf(cards.amount < 1, result, $"{title} has a card reward template but the amount is <= 0. it is: {cards.amount}");
                    break;
                default: summary = summary with { Others = summary.Others + 1 }; break;
            }
        }
        return summary;
    }

    /// <summary>
    /// The text is built before the call even if the check passes, so it must not read through
    /// something that may be null. Checks whose message depends on a found error use an if with a
    /// pattern instead.
    /// </summary>
    static void FailIf(bool isWrong, LiveOpsValidationResult result, string text)
    {
        if (isWrong) Fail(result, text);
    }

    /// <summary>
    /// The one place where failures are recorded, so they all have the same fatal grade.
    /// </summary>
    static void Fail(LiveOpsValidationResult result, string text) => result.AddFail(LiveOpsValidationResult.ResultType.FailFatal, text);
}
