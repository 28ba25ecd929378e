/*
 * Evaluates requirement items that depend on a player's songs, boxes, stars and purchases. The
 * tests put state into the config and profile that BoxesTest supplies, then hand single items to
 * IsMet, which asks the Requirements service for the verdict. Within a test the state builds up,
 * so later assertions rely on the commands, clock changes and assignments before them. One test
 * works differently: it scans the assembly for requirement types, so that a new type without a
 * handler cannot go unnoticed.
 */
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Checks;

public class PlayerConditionsTests : BoxesTest
{
    const ComparisonOperator Equal = ComparisonOperator.Equal, AtLeast = ComparisonOperator.GreaterThanOrEqual,
        Below = ComparisonOperator.LessThan;

    /// <summary>
    /// The item is the template's only requirement, so the result is its own verdict. The service
    /// is resolved on each call, so no instance from before a Begin or Reload is kept.
    /// </summary>
    bool IsMet(RequirementItem item) => Get<Requirements>().IsRequirementsMet(new() { requirements = [item] });

    /// <summary>A requirement without a handler counts as met, so whatever requires it would be available to everybody.</summary>
    [Fact]
    public void Every_requirement_is_checked_by_the_rules_or_by_the_device()
    {
        // Types that may lack a handler in the rules. A new requirement type fails the test under
        // its own name until it gets a handler or is entered in one of these two lists.
        Type[] byDevice =
        [
            typeof(RequireHyidLogin), typeof(RequireFriends), typeof(RequireBragAvailable), typeof(RequirePushNotificationPermission),
            typeof(RequireBeatmapHasInteractionType), typeof(RequireCardsInGachaBox), typeof(RequireVideoAdsInitialisation),
            typeof(RequireAppleMusicFeatureActive), typeof(RequireAppleMusicShouldUpsell), typeof(RequireActiveLanguage),
            typeof(RequireTaggedUI),
            typeof(RequireAppStartupType), typeof(RequireVideoAds),
        ];
        Type[] outdated = [typeof(RequireInteractionTypeNotSeen), typeof(RequireShowdown), typeof(UnknownRequirementItem)];
        Begin();
        // Nested types are skipped, and IsSubclassOf leaves out RequirementItem itself. The types
        // that remain must be concrete and have a public parameterless constructor, or
        // CreateInstance throws.
        foreach (var kind in typeof(RequirementItem).Assembly.GetTypes()
            .Where(type => !type.IsNested && type.IsSubclassOf(typeof(RequirementItem))))
        {
            Assert.True(RequirementsTypeMapping.FindHandler(kind) != null || byDevice.Concat(outdated).Contains(kind), kind.Name);
            // Evaluates the requirement: all services that its handler needs must be bound.
            IsMet((RequirementItem)Activator.CreateInstance(kind)!);
        }
    }

    [Fact]
    public void A_requirement_can_count_songs_of_a_certain_grade_or_difficulty_or_source()
    {
        // The ranks order the grades: gold is above silver.
        Grade silver = new(Root) { id = 1, rank = 1 }, gold = new(Root) { id = 2, rank = 2 };
        Config.Grades = [silver, gold];
        SongDifficulty hard = new(Root) { id = 1 };
        Songs.SongDifficulties = [hard];
        BeatmapVariant variant = new(Root) { id = 1, Difficulty = hard };
        Songs.BeatmapVariants = [variant];
        // Only this song gets a difficulty, so filters for the hard one can match no other.
        Beatmaps[0].BeatmapVariantReference = variant;
        // The counts below come from these three songs: 4 + 1 + 0 = 5 plays, two songs with plays,
        // one gold grade, one silver and one song without a grade.
        Profile.beatmaps = new(Root)
        {
            beatmaps =
            [
                new(Root) { template = Beatmaps[0], PlayedCount = 4, HighestGrade = gold, RewardedSource = BeatmapRewardSource.Gift },
                new(Root) { template = Beatmaps[1], PlayedCount = 1, HighestGrade = silver },
                new(Root) { template = Beatmaps[2], RewardedSource = BeatmapRewardSource.FTUETempSong },
            ],
        };
        Assert.True(IsMet(new RequireBeatmapsOwnedCount { comparer = Equal, count = 3 }));
        // minGrade is inclusive and belowGrade exclusive: silver counts, while gold and the
        // ungraded song don't.
        Assert.True(IsMet(new RequireBeatmapsOwnedCount { comparer = Equal, count = 1, minGrade = silver, belowGrade = gold }));
        // Filters are combined with "and". Only the first song is both hard and a gift.
        Assert.True(IsMet(
            new RequireBeatmapsOwnedCount { comparer = Equal, count = 1, difficulties = [hard], rewardSource = BeatmapRewardSource.Gift }));
        Assert.True(IsMet(new RequireBeatmapsOwnedCount { comparer = Equal, isDeluxe = YesNoAny.Yes }));
        Assert.True(IsMet(new RequireBeatmapsPlayedCount { numPlaysComparer = Equal, numPlays = 5 }));
        // Counts songs instead of plays: the four plays of the first song count once, which gives
        // 2.
        Assert.True(IsMet(new RequireBeatmapsPlayedCount { numPlaysComparer = Equal, numPlays = 2, countUniquePerSong = true }));
        Assert.True(IsMet(
            new RequireBeatmapsPlayedCount { numPlaysComparer = Equal, numPlays = 2, reachedEndOnly = true, ignoreTutorialSongs = true }));
        // With no Grades listed, as in the next assertion, no song matches. The count is then 0,
        // not the two graded songs.
        Assert.True(IsMet(new RequireGradesCount { ComparisonOperator = Equal, Count = 1, Grades = [gold] }));
        Assert.True(IsMet(new RequireGradesCount { ComparisonOperator = Equal, Count = 0 }));

        // Without a selection the requirement is unmet, although the player owns the song.
        Assert.False(IsMet(new RequireSelectedBeatmap { isBeatmap = Beatmaps[0] }));
        Get<FrontendStateData>().SelectedBeatmap = Beatmaps[0];
        // The play count comes from the selected song's entry in the profile, where 4 meets "at
        // least 4". The difficulty comes from its variant.
        Assert.True(
            IsMet(new RequireSelectedBeatmap { isBeatmap = Beatmaps[0], isDifficulty = hard, numPlaysComparer = AtLeast, numPlays = 4 }));
        Assert.False(IsMet(new RequireSelectedBeatmap { rewardSource = BeatmapRewardSource.Cheat }));
    }

    [Fact]
    public void A_requirement_can_check_the_state_of_a_box_slot()
    {
        Assert.True(IsMet(new RequireCampaignBoxProgress { readyToOpen = true }));
        Begin();
        Earn(100);
        Assert.True(IsMet(new RequireCampaignBoxProgress { readyToOpen = true, specificBox = SongBox }));
        Assert.False(IsMet(new RequireCampaignBoxProgress { readyToOpen = true, specificSlot = Slots[1] }));
        // Leaving out readyToOpen does not mean "any state": the box that matched above no longer
        // does.
        Assert.False(IsMet(new RequireCampaignBoxProgress { specificBox = SongBox }));
        // Earning has put one box into a slot, and none has been opened yet.
        Assert.True(IsMet(new RequireCampaignBoxProgress { numBoxesAllocatedComparer = Equal, numBoxesAllocated = 1 }));
        Assert.False(IsMet(new RequireCampaignBoxProgress { numBoxesOpenedComparer = AtLeast, numBoxesOpened = 1 }));
        Do(new StartCountdownOnCampaignGachaBox_MorvicAudit { slotTemplate = Slots[0] });
        Assert.True(IsMet(new RequireCampaignBoxProgress { isOpening = true }));
        // Lets the countdown run out. From then on isOpening alone no longer matches, and the box
        // is found only if readyToClaim is asked for as well.
        Now += TimeSpan.FromMinutes(5);
        Reload();
        Assert.False(IsMet(new RequireCampaignBoxProgress { isOpening = true }));
        Assert.True(IsMet(new RequireCampaignBoxProgress { isOpening = true, readyToClaim = true }));
    }

    /// <summary>
    /// The rows lie around two limits, 50 and 100 stars. 49 is below both, 50 reaches the first
    /// exactly, and 100 reaches the milestone, so "below the milestone" turns false.
    /// </summary>
    [Theory]
    [InlineData(49, false, false, true)]
    [InlineData(50, true, false, true)]
    [InlineData(100, true, true, false)]
    public void A_requirement_can_check_the_number_of_stars_or_a_milestone(
        int stars, bool has50, bool reachedMilestone, bool isBelowMilestone)
    {
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }), (100, new VenueRewardTemplate(Root) { Venue = SecondVenue }));
        Get<UserCurrencies>().Increase(Stars, stars, null);
        // The second milestone, which needs 100 stars.
        var milestone = Config.StarMilestones[1];
        Assert.Equal(has50, IsMet(new RequireStarMilestone { comparer = AtLeast, orExactStarCount = 50 }));
        Assert.Equal(reachedMilestone, IsMet(new RequireStarMilestone { comparer = AtLeast, starMilestone = milestone }));
        Assert.Equal(isBelowMilestone, IsMet(new RequireStarMilestone { comparer = Below, starMilestone = milestone }));
        // The adjustment lowers the limit to 100 - 50 = 50 stars, so the result must equal that of
        // the exact count of 50.
        Assert.Equal(
            has50, IsMet(new RequireStarMilestone { comparer = AtLeast, starMilestone = milestone, milestoneStarAdjustment = -50 }));
    }

    [Fact]
    public void A_requirement_can_check_the_date_and_price_of_purchases()
    {
        Assert.False(IsMet(new RequireIAP { hasMadePurchase = YesNoAny.Yes }));
        // 499 and 999 occur twice each and 199 once, so the first two tie as the most frequent
        // price.
        Profile.recentIAPs = [.. new[] { 499, 999, 499, 999, 199 }.Select(price => new PurchasedProductTO(Root) { usdTierPrice = price })];
        // Exactly seven days ago: a window of seven days still includes the purchase, one of six
        // days doesn't.
        Get<UserIAPs>().Data.LastPurchaseTime = Now.AddDays(-7);
        Assert.True(IsMet(new RequireIAP { hasMadePurchase = YesNoAny.Yes, purchaseWithinDateTime = TimeSpan.FromDays(7) }));
        Assert.False(IsMet(new RequireIAP { hasMadePurchase = YesNoAny.Yes, purchaseWithinDateTime = TimeSpan.FromDays(6) }));
        // If two prices were paid equally often, the higher one counts.
        Assert.True(
            IsMet(new RequireModeSpend { modeSpendComparer = Equal, modeSpend = new(Root) { id = "sku", usdReportingCents = 999 } }));
    }
}
