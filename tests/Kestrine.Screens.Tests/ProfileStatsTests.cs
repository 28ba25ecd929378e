using Kestrine.Game.Social;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Profile;

namespace Kestrine.Screens.Tests;

/// <summary>The statistics in a player's profile.</summary>
public sealed class ProfileStatsTests : MenusTest
{
    static BeatmapTO Song(BeatmapTemplate template, int plays, int score, int checkpoint = 0) => new(template.Root)
    {
        template = template, PlayedCount = plays, HighestCheckpoint = checkpoint, HighestScore = new(template.Root)
        {
            absoluteScore = score, normalizedScore = score / 100_000.0,
        },
    };

    [Fact]
    public void Statistics_are_computed_from_the_profile_of_a_player()
    {
        var stats = Session<ProfileStatsDataProvider>();
        var root = Config.GameConfig.Root;
        var playable = Session<CampaignSongsSystem>().AllBeatmapsInUserCampaign;
        var easy = playable.Where(song => song.GetBeatmapType() == BeatmapVariantType.Regular
            && song.GetDifficulty() == Config.GameConfig.CommonDefines.NormalDifficulty).Take(7).ToList();
        var deluxe = Session<CampaignSongsSystem>().AllUserPlayableBeatmaps.Beatmaps.First(
            song => song.GetBeatmapType() == BeatmapVariantType.Promode);
        BeatmapTemplate gone = new(root) { id = 99_999 };

        MyProfileTO profile = new(root)
        {
            beatmaps = new(root)
            {
                beatmaps = [Song(easy[0], 2, 60_000, 5), Song(easy[1], 5, 100_000), Song(easy[2], 0, 0), Song(deluxe, 3, 80_000),
                    Song(gone, 9, 100_000)],
            },
            likedBeatmaps = new(root) { likedBeatmaps = [.. easy.Take(6), gone, easy[6]] },
        };
        PublicProfileStatsData counted = new();
        stats.PopulateSharedDataFor(profile, counted);
        stats.PopulateSharedDataFor(profile, counted);

        // A song that can't be played any more counts only as a perfect score and among the most played songs.
        Assert.Equal(10, counted.TotalPlays);
        var (normal, special) = (counted.NormalStats, counted.DeluxeStats);
        Assert.Equal((3, 1, 160_000, 100_000, 80_000, 2), (normal.SongCount, normal.NumCompletions, normal.TotalScore,
            normal.BestScoreNormal, normal.AverageScoreForNormalSongs, normal.NumPerfectScores));
        Assert.Equal((1, 80_000), (special.SongCount, special.TotalScore));
        Assert.Equal(easy.Skip(2).Reverse(), counted.RecentlyLikedSongs);
        Assert.Equal([gone, easy[1], deluxe, easy[0]], counted.MostPlayedSongs);

        // The global rank counts as known if there is a place, or at least a percentile.
        Assert.False(normal.GlobalStatsSet);
        normal.SetGlobalStats(0, 12);
        Assert.True(normal.GlobalStatsSet);
        PublicProfileStatsData? own = null;
        stats.LoadDataFor(Session<SocialPlayers>().User.Clide, data => own = data);
        Assert.Same(stats.UserStatsData, own);
    }

    [Fact]
    public void The_number_of_perfect_scores_is_shown_in_brackets_after_the_count_of_the_best_medal()
    {
        Session<ScreenManager>().RequestDialog<ProfileScreen>();
        Until(IsOpen<ProfileScreen>);
        var medals = Find<ProfileScreen>().Object.GetInChildren<GradeSummaryElement>()!;
        var grades = Session<GradingSystem>().GetSortedGradesDescending(BeatmapVariantType.Regular);
        medals.Prepare();
        medals.SetGradeCounts([.. grades.Take(2).Select((grade, i) => new GradeCountTO(grade.Root) { grade = grade, count = 13 + i })]);
        medals.SetMedalsAndPerfects(hasAnyMedals: true, hasAnyDeluxeMedals: false, numPerfectStandardScores: 8, numPerfectDeluxeScores: 0);
        Assert.Equal(["13", "(8)", "14"], medals.Object.GetAllInChildren<GradeSummaryEntry>()
            .Select(static entry => entry.Object.Find("Count")!.Get<TamberText>()!.Text));
    }

    [Theory]
    [InlineData("icons/medal", BeatmapVariantType.Regular, BeatmapVariantType.Promode)]
    [InlineData("icons/gem", BeatmapVariantType.Promode)]
    [InlineData("icons/gem")]
    public void A_perfect_score_has_the_deluxe_icon_if_regular_songs_cannot_get_its_grade(
        string picture, params BeatmapVariantType[] types)
    {
        var root = Config.GameConfig.Root;
        (Config.GameConfig.FrontEndConfig.perfectGradeIcon, Config.GameConfig.FrontEndConfig.perfectDeluxeGradeIcon) =
            (new(root) { id = "icons/medal" }, new(root) { id = "icons/gem" });
        var medal = Menus<VantorFactory>().InstantiateFromPrefab<GradeElement>(Template.Parse("medal", """
            <Template id="medal" size="40 40"><GradeElement gradeImage="#."/><TamberFlowImage/></Template>
            """).Original, Session<GameCanvas>().BottomLayer.Object)!;
        medal.Setup(new(root) { beatmapTypes = types }, isPerfectScore: true);
        Until(() => medal.Object.Get<TamberFlowImage>()!.Sprite);
        Assert.Same(Assets.Load<Sprite>(picture), medal.Object.Get<TamberFlowImage>()!.Sprite);
    }

    [Fact]
    public void Statistics_without_a_value_are_hidden()
    {
        Session<ScreenManager>().RequestDialog<ProfileScreen>();
        Until(IsOpen<ProfileScreen>);
        var stats = Find<ProfileScreen>().Object.GetAllInChildren<ProfileStatsElement>().Single();
        var standard = stats.Object.Find("Normal")!;
        PublicProfileStatsData data = new() { TotalPlays = 0 };
        data.NormalStats.SongCount = 3;
        stats.Setup(data);
        Assert.Equal(["Songs"], Shown());
        Assert.True(standard.Find("Counts/Begin")!.Active);

        (data.NormalStats.TotalScore, data.NormalStats.BestScoreHard, data.NormalStats.AverageScoreForHardSongs) = (90_000, 60_000, 50_000);
        stats.Setup(data);
        Assert.Equal(["Songs", "Total", "Medium", "Average"], Shown());
        Assert.False(standard.Find("Counts/Begin")!.Active);

        // The number of songs is shown even if there are none.
        stats.Setup(new());
        Assert.Equal(["Songs"], Shown());

        IEnumerable<string> Shown() => standard.GetAllInChildren<ProfileScreenStatElement>()
            .Where(static element => element.Object.ActiveInHierarchy && element.Name != "Rank").Select(static element => element.Name);
    }

    [Fact]
    public void A_statistic_that_is_never_hidden_shows_a_dash_for_zero()
    {
        var template = Template.Parse("line", """
            <Template id="line" size="300 40"><ProfileScreenStatElement valueLabel="#."/><TamberText/></Template>
            """);
        var line = Menus<VantorFactory>().InstantiateFromPrefab<ProfileScreenStatElement>(
            template.Original, Session<GameCanvas>().BottomLayer.Object)!;
        line.SetCount(0);
        Assert.Equal((true, "–"), (line.Object.Active, line.Get<TamberText>()!.Text));
        line.SetCount(0, showsNone: true);
        Assert.Equal("0", line.Get<TamberText>()!.Text);
    }
}
