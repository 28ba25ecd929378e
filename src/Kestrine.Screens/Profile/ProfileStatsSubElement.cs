using Kestrine.Game.Social;

namespace Kestrine.Screens.Profile;

/// <summary>What somebody has reached in songs of one kind. Lines can be left out.</summary>
public sealed class ProfileStatsSubElement : Component
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] ProfileScreenStatElement globalRankingElement = null!;
    [Authored] ProfileScreenStatElement? totalSongsElement = null, totalScoreElement = null, numCompletesElement = null;
    [Authored] ProfileScreenStatElement? averageScoreElementNormal = null, averageScoreElementHard = null, averageScoreElementExtreme = null;
    [Authored] ProfileScreenStatElement? bestScoreElementNormal = null, bestScoreElementHard = null, bestScoreElementExtreme = null;

    PublicProfileStatsSubData? profileStatsData;

    public void Setup(PublicProfileStatsSubData data)
    {
        profileStatsData = data;
        if (totalSongsElement) totalSongsElement.SetLoc(data.SongCount);
        SetScore(totalScoreElement, data.TotalScore);
        SetScore(numCompletesElement, data.NumCompletions);
        SetScore(averageScoreElementNormal, data.AverageScoreForNormalSongs);
        SetScore(averageScoreElementHard, data.AverageScoreForHardSongs);
        SetScore(averageScoreElementExtreme, data.AverageScoreForExtremeSongs);
        SetScore(bestScoreElementNormal, data.BestScoreNormal);
        SetScore(bestScoreElementHard, data.BestScoreHard);
        SetScore(bestScoreElementExtreme, data.BestScoreExtreme);
        RefreshGlobalRanks();
    }

    static void SetScore(ProfileScreenStatElement? element, int score)
    {
        if (element) element.SetCount(score);
    }

    /// <summary>The rank is found out later than everything else.</summary>
    public void RefreshGlobalRanks()
    {
        if (profileStatsData is not { GlobalStatsSet: true } data) globalRankingElement.SetDash();
        // Players outside the ranking only see roughly where they stand.
        else if (data.GlobalPosition < 1 || data.GlobalPosition > gameConfig.leaderboardsConfig.maxGlobalLeaderboardRows)
            globalRankingElement.SetLoc(
                TamberLang.GetTranslator("profile-screen-top-percentile").Bind("percentile", data.GlobalPercentile));
        else globalRankingElement.SetLoc(TamberLang.GetTranslator("profile-screen-rank").Bind("rank", data.GlobalPosition));
    }
}
