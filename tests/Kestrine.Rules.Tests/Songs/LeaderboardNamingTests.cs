/*
 * Pins the exact text of leaderboard names for songs, for the whole game and for friends, and
 * checks when two leaderboard descriptions count as the same one.
 */
namespace Kestrine.Rules.Tests.Songs;

/// <summary>The names of leaderboards must not change, since servers keep scores under them.</summary>
public class LeaderboardNamingTests : RulesTest
{
    [Fact]
    public void Each_song_and_location_has_its_own_leaderboard_name()
    {
        Profile.location = new(Root) { activeLocalisedCampaignData = new(Root) { baseLocation = "GB", activeLocation = "US" } };
        Songs.BeatmapVariants = [new(Root) { id = 77, Version = 3 }];
        BeatmapTemplate song = new(Root) { id = 1203, BeatmapVariantReference = Songs.BeatmapVariants[0] };
        var naming = Get<LeaderboardNaming>();
        // The parts are song id, variant id and version. Without a variant, its id is left empty
        // and the version is 0.
        Assert.Equal(["song_1203_77_3", "song_5__0"], new[] { song, new(Root) { id = 5 } }.Select(naming.GetBeatmapLeaderboardName));
        BeatmapVariantType[] types = [BeatmapVariantType.Regular, BeatmapVariantType.Promode];
        // Promode is shortened to "del" here but written "deluxe" for friends, so the two must not
        // be unified.
        Assert.Equal(["global_GB_US", "global_del_GB_US"], types.Select(naming.GetGlobalLeaderboardName));
        Assert.Equal(["global", "global_deluxe"], types.Select(naming.GetGlobalFriendLeaderboardName));
        Assert.Throws<ArgumentOutOfRangeException>(() => naming.GetGlobalLeaderboardName((BeatmapVariantType)2));
        // The boolean argument distinguishes leaderboards, whereas DoNotAddMockData is ignored by
        // the comparison.
        Assert.False(naming.GetBeatmapLeaderboardInfo(song, true).AreTheSame(naming.GetBeatmapLeaderboardInfo(song, false)));
        Assert.True(naming.GetBeatmapLeaderboardInfo(song, true).AreTheSame(naming.GetBeatmapLeaderboardInfo(song,
            true) with { DoNotAddMockData = true }));
    }
}
