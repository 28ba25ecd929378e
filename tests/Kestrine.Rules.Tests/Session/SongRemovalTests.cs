using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Session;

public class SongRemovalTests : BoxesTest
{
    readonly BeatmapTemplate song;

    public SongRemovalTests()
    {
        song = Beatmaps[0];
        base.Songs.BanGroups = [new(Root) { id = "withdrawn", blanketBanned = true },
            new(Root) { id = "paused", blanketBanned = true, removalType = SongRemovalType.Disable }];
        Config.Grades = [new(Root) { id = 1, idLabel = "gold", rank = 1, starsForAchievingGrade = 5 }];
        Config.Config.SongRemovalFallbackReward = new(Root) { Currency = Hard, Amount = 9 };
        Config.SongDisableSettings.unlimitedPlayPerSongDisabled = TimeSpan.FromHours(1);
        Config.SongDisableSettings.maxUnlimitedPlayRewarded = TimeSpan.FromHours(3);
        StartNextSession(null);
        Win([song, Beatmaps[1]]);
        Profile.beatmaps!.beatmaps[0].HighestScore = new(Root) { normalizedScore = 0.9, absoluteScore = 900 };
        Profile.beatmaps.beatmaps[0].HighestGrade = Config.Grades[0];
        Get<UserGrades>().Recalculate(null);
    }

    /// <param name="banGroup">The id of the group of banned songs that the song belongs to by now. Null for none.</param>
    void StartNextSession(string? banGroup)
    {
        song.Song!.banGroup = base.Songs.BanGroups.FirstOrDefault(group => group.id == banGroup);
        Now = Now.AddDays(1);
        Reload();
        var started = StartSession();
        Assert.True(started.IsSuccessful, started.ErrorMessage);
    }

    [Fact]
    public void A_withdrawn_song_is_compensated_once_and_returns_with_its_scores()
    {
        SetMilestones(
            (0, new VenueRewardTemplate(Root) { Venue = FirstVenue }),
            (5, new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = 100 }));
        StartNextSession(null);
        Assert.Equal(100, Balance(Hard));

        StartNextSession("withdrawn");
        Assert.Equal((false, 0), (Owns(song), Balance(Stars)));
        ClaimSongRemovalReward_MorvicAudit claim = new(Root) { forBeatmapRemovedId = song.id };
        Do(claim);
        Assert.Equal(109, Balance(Hard));
        Refuses(ErrorCodes.SongRemoval_TransactionNotFound, claim);

        StartNextSession(null);
        Assert.Equal((true, 5), (Owns(song), Balance(Stars)));
        Assert.Equal(900, Get<UserBeatmaps>().GetOwnedBeatmap(song)!.HighestScore!.absoluteScore);
        Assert.Equal(109, Balance(Hard));
    }

    [Theory]
    [InlineData(true, true, 0)]
    [InlineData(false, true, 9)]
    [InlineData(false, false, 0)]
    public void The_compensation_for_a_removed_song_can_be_claimed_even_if_no_reward_is_configured(bool hasBox, bool hasFallback, int gems)
    {
        if (hasBox) Config.Config.SongRemovalGachaBoxReward = new(Root) { GachaBox = SongBox };
        if (!hasFallback) Config.Config.SongRemovalFallbackReward = null;
        StartNextSession("withdrawn");
        Do(new ClaimSongRemovalReward_MorvicAudit(Root) { forBeatmapRemovedId = song.id });
        Assert.Equal((hasBox ? 2 : 1, gems), (Profile.beatmaps!.beatmaps.Count, Balance(Hard)));
    }

    [Fact]
    public void A_disabled_song_is_kept_with_its_scores_even_if_the_player_has_not_seen_it_yet()
    {
        var rewards = Get<IRewardSystem>();
        var transaction = rewards.CreateTransaction(RewardSource.Cheat);
        transaction.AddStep(new SongAddedTransactionStep(song));
        transaction.Complete();

        StartNextSession("paused");
        Assert.Equal((false, 0), (Owns(song), Balance(Hard)));
        Assert.Equal(900, Assert.Single(Profile.beatmaps!.disabledBeatmaps).HighestScore!.absoluteScore);
        Assert.Empty(Get<UserTransactions>().GetUnseenSteps<SongAddedTransactionStep>());
        ClaimSongsDisabledReward_MorvicAudit claim = new(Root) { disabledBeatmapIds = [song.id] };
        Do(claim);
        Refuses(ErrorCodes.SongRemoval_TransactionNotFound, claim);
        Assert.Equal(TimeSpan.FromHours(3), Get<SongRemovalSystem>().GetUnlimitedPlayTimeSpanForDisabledSongsCount(100));
        StartNextSession(null);
        Assert.True(Owns(song));
    }

    [Fact]
    public void A_song_that_returns_after_its_withdrawal_cannot_be_won_from_a_case_again()
    {
        Win(Beatmaps);
        StartNextSession("withdrawn");
        StartNextSession(null);
        Assert.True(Owns(song));
        Assert.False(Get<CasesSystem>().CanGetMoreCasesOfType(GenreCase));
    }

    /// <summary>
    /// The player hasn't seen a reward of two songs yet, and one of them can't be played any more. That song is removed and compensated at
    /// once; the other one stays.
    /// </summary>
    [Fact]
    public void Songs_that_can_no_longer_be_played_are_removed_from_rewards_not_yet_shown_to_the_player()
    {
        Profile.beatmaps!.beatmaps.RemoveAll(owned => owned.template_id == song.id);
        var rewards = Get<IRewardSystem>();
        var transaction = rewards.AddRewardsFromTemplate(
            [new BeatmapRewardTemplate(Root) { Beatmap = song }, new BeatmapRewardTemplate(Root) { Beatmap = Beatmaps[2] }], null, null)!;
        transaction.AddStep(new GachaBoxTransactionStep(
            new(Root) { box = SongBox, beatmapSelection = new(Root) { beatmaps = [song], beatmapsAreOptions = true } }));
        transaction.Complete();
        StartNextSession("withdrawn");
        Assert.Equal((false, true, 9), (Owns(song), Owns(Beatmaps[2]), Balance(Hard)));
        Assert.DoesNotContain(
            Get<UserTransactions>().GetAllUnseenSteps(), step => step is GachaBoxTransactionStep or SongRemovedTransactionStep);
    }
}
