/*
 * Tests which songs the campaign contains, in which order, and how songs are weighted for a
 * player. The tests use the base class of the boxes without a shop, fill the configuration and
 * call the systems directly instead of running commands. Systems are requested only after the
 * configuration they read has been set. Names that end in `3dp` hold thousandths, so 1000 stands
 * for 1.
 */
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Songs;

public class CampaignTests : BoxesTest
{
    /// <summary>
    /// The first four songs are hard, the others easy. The first two numbers of each test case say how many hard songs the first and the
    /// second venue take.
    /// </summary>
    [Theory]
    [InlineData(9, 9, "1 2 3 4 5 6 7 8")]
    [InlineData(1, 9, "1 5 6 2 3 4 7 8")]
    [InlineData(0, 2, "5 6 7 1 2 8 3 4")]
    public void Hard_songs_beyond_the_limit_of_a_venue_come_later_in_the_campaign(int first, int second, string order)
    {
        SongDifficulty hard = new(Root) { id = 1 }, easy = new(Root) { id = 2 };
        Songs.SongDifficulties = [hard, easy];
        Songs.BeatmapVariants = [new(Root) { id = 1, Difficulty = hard }, new(Root) { id = 2, Difficulty = easy }];
        // The integer division gives the first four songs variant 0, which is hard, and the other
        // four variant 1, which is easy.
        for (var i = 0; i < Beatmaps.Length; i++) Beatmaps[i].BeatmapVariantReference = Songs.BeatmapVariants[i / 4];
        // The first venue takes three songs in order but skips hard ones beyond its limit. With
        // limits 0 and 2 it takes 5 6 7, and the second takes 1 2 8. The hard songs 3 and 4 fit
        // nowhere and are put at the end, so no song is lost.
        FirstVenue.numCampaignSongs = 3;
        FirstVenue.maxDifficultyCounts = [new(Root) { Difficulty = hard, Value = first }];
        SecondVenue.maxDifficultyCounts = [new(Root) { Difficulty = hard, Value = second }];
        // The player has reached the milestone at 0 but not the one at 10, so only the three songs
        // of the first venue count for the player's rank.
        SetMilestones((0, new VenueRewardTemplate(Root) { Venue = FirstVenue }),
            (10, new VenueRewardTemplate(Root) { Venue = SecondVenue }));

        var campaign = Get<CampaignSongsSystem>();
        Assert.Equal(order, string.Join(" ", campaign.AllBeatmapsInUserCampaign.Select(beatmap => beatmap.id)));
        // The first venue reports no new songs although it holds three, while the second reports
        // the other five.
        Assert.Equal((3, 8, 0, 5), (campaign.NumCampaignSongsInUserRank, campaign.NumCampaignSongsInGame,
            campaign.GetNumberOfNewBeatmapsUnlockedInVenue(FirstVenue), campaign.GetNumberOfNewBeatmapsUnlockedInVenue(SecondVenue)));
        // The index starts at zero, so 3 is the fourth song, the first one after those of the
        // first venue.
        Assert.Equal(SecondVenue, campaign.FindUnlockInfoForCampaignBeatmapAtIndex(3)!.Venue);
    }

    [Fact]
    public void The_streak_looks_of_a_difficulty_are_found_even_if_their_row_also_names_a_removed_difficulty()
    {
        Songs.SongDifficulties = [new(Root) { id = 1 }];
        Songs.BeatmapVariants = [new(Root) { id = 1, Difficulty = Songs.SongDifficulties[0] }];
        Beatmaps[0].BeatmapVariantReference = Songs.BeatmapVariants[0];
        RhythmGameVisualStreakTemplate[] looks = [new(Root)];
        RhythmGameVisualTemplate visuals = new(Root)
        {
            streakDataForDifficulties = [new(Root) { difficulties_id = [9, 1], streakData = looks }],
        };
        // `Same` requires the very array of the row, not an equal copy.
        Assert.Same(looks, Beatmaps[0].GetRhythmGameVisualStreakTemplate(visuals));
    }

    [Fact]
    public void The_weight_of_a_song_depends_on_its_genre_and_on_the_players_taste_and_country()
    {
        SongWeightingTag loud = new(Root) { id = 1 }, local = new(Root) { id = 2 }, far = new(Root) { id = 3 };
        Songs.SongWeightingTags = [loud, local, far];
        var settings = Config.CampaignSongsConfig;
        settings.profileTagWeightsMultiplier3dp = 500;
        settings.defaultLocaleWeight3dp = 100;
        settings.defaultGenreWeight3dp = 7;
        settings.globalTagWeights = [Weight(loud, 1000)];
        settings.fallbackProfileTagWeights = [Weight(far, 1000)];
        Config.SongGenres = [new(Root) { id = 1, GenreTag = Songs.SongTags[0] }];
        LocalisedCampaignTemplate here = new(Root) { id = "here", songWeightingTags = [Weight(local, 300)] };
        // The second campaign isn't the player's. Its 900 for `local` must not count, and for
        // `far` the player gets the default of 100 instead.
        Config.LocalisedCampaigns = [here, new(Root) { id = "there", songWeightingTags = [Weight(far, 900), Weight(local, 900)] }];
        Beatmaps[0].Song!.weightingTags = [Weight(loud, 500), Weight(local, 1000), Weight(far, 1000)];

        // Each product is divided by 1000. Taste: 2000 * 500 is 1000, halved by the multiplier to
        // 500. Global weight: 1000 * 500 is 500. Campaign: 300 * 1000 is 300. With the defaults
        // 100 and 7 the sum is 1407. In the second profile, the fallback gives 1000 for `far`;
        // without a campaign, neither the 300 nor the 100 is added.
        BeatmapWeightingProcessor processor = new(Config, []);
        // The summands in their order: `loud` by the player's taste and by the global weights, `local` by the campaign, `far` and the genre
        // by their defaults.
        Assert.Equal(500 + 500 + 300 + 100 + 7,
            processor.GetScore3dp(BeatmapWeightingProcessor.CreateWeightingProfile(Config, [Weight(loud, 2000)], here, "gb"), Beatmaps[0]));
        // Without a known taste, the fallback weights replace the global ones.
        Assert.Equal(1000 + 7,
            processor.GetScore3dp(BeatmapWeightingProcessor.CreateWeightingProfile(Config, [], null, "gb"), Beatmaps[0]));

        SongWeightingScore Weight(SongWeightingTag tag, int weight) => new(Root) { tag = tag, weight3dp = weight };
    }

    [Fact]
    public void A_player_who_moves_to_another_country_gets_the_campaign_of_that_country()
    {
        // Without a saved location, the first call has to create one.
        Profile.location = null;
        LocalisedCampaignTemplate world = new(Root) { id = "world" }, brazil = new(Root) { id = "brazil" };
        Config.LocalisedCampaigns = [world, brazil];
        Config.LocalisedCampaignMappings = [new(Root) { id = "everywhere", Campaign = world }, new(Root) { id = "br", Campaign = brazil }];
        var system = Get<LocalisedCampaignSystem>();

        // No country is known, so the general mapping is used for both locations.
        Assert.Equal((true, "everywhere", "everywhere", world), Start(null, null));
        // The second argument wins over the first, and "BR" finds the mapping "br", so case
        // doesn't matter.
        Assert.Equal((true, "br", "br", brazil), Start("GB", "BR"));
        // An empty update keeps the saved location, even though the first argument names another
        // country.
        Assert.Equal((false, "br", "br", brazil), Start("GB", ""));
        // No mapping exists for "gb". It is kept as the base location, while the active one falls
        // back to "everywhere".
        Assert.Equal((true, "gb", "everywhere", world), Start(null, "gb"));
        // The two replaced locations, "everywhere" and "br", are kept; the call that changed
        // nothing added no entry.
        Assert.Equal(2, Profile.location!.previousLocalisedCampaignData.Count);

        // An archived campaign is replaced even if the player hasn't moved.
        world.archived = true;
        Config.LocalisedCampaignMappings[0].Campaign = brazil;
        Assert.Equal((true, "gb", "everywhere", brazil), Start(null, null));
        // "fr" has no mapping either and falls back to "everywhere", which now has no campaign.
        // The call must fail and leave the saved location at "gb".
        Config.LocalisedCampaignMappings[0].Campaign = null;
        Assert.Equal(ErrorCodes.LocalisedCampaignActiveLocationCampaignIsNull, system.InitialiseLocalisedCampaign(null, "fr", out _).Error);
        Assert.Equal("gb", Profile.location.activeLocalisedCampaignData!.baseLocation);

        (bool, string, string, LocalisedCampaignTemplate?) Start(string? country, string? updated)
        {
            // `changed` comes from the call and the rest from the saved profile, so each
            // comparison checks both what is reported and what is stored.
            Assert.True(system.InitialiseLocalisedCampaign(country, updated, out var changed).IsSuccessful);
            var data = Profile.location!.activeLocalisedCampaignData!;
            return (changed, data.baseLocation, data.activeLocation, data.localisedCampaign);
        }
    }
}
