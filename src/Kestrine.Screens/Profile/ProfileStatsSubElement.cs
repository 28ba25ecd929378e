using Kestrine.Game.Social;

namespace Kestrine.Screens.Profile;

/// <summary>Shows a player's results in normal or in deluxe songs. Templates can omit parts of it.</summary>
public sealed class ProfileStatsSubElement : Component
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] ProfileScreenStatElement globalRankingElement = null!;
    [Authored] ProfileScreenStatElement? totalSongsElement = null, totalScoreElement = null, numCompletesElement = null;
    [Authored] ProfileScreenStatElement? averageScoreElementNormal = null, averageScoreElementHard = null,
        averageScoreElementExtreme = null;
    [Authored] ProfileScreenStatElement? bestScoreElementNormal = null, bestScoreElementHard = null, bestScoreElementExtreme = null;
    [Authored] SceneObject? hasNoScores = null;
    /// <summary>The text inside <see cref="hasNoScores"/>. In the player's own profile, it suggests playing a song.</summary>
    [Authored] TamberText? noScoresLabel = null;
    [Authored] string noScoresText = "profile-no-scores", noSongsText = "profile-no-scores";

    PublicProfileStatsSubData? profileStatsData;

    public void Setup(PublicProfileStatsSubData data)
    {
        profileStatsData = data;
        if (totalSongsElement) totalSongsElement.SetCount(data.SongCount, showsNone: true);
        SetCount(totalScoreElement, data.TotalScore);
        SetCount(numCompletesElement, data.NumCompletions);
        SetCount(averageScoreElementNormal, data.AverageScoreForNormalSongs);
        SetCount(averageScoreElementHard, data.AverageScoreForHardSongs);
        SetCount(averageScoreElementExtreme, data.AverageScoreForExtremeSongs);
        SetCount(bestScoreElementNormal, data.BestScoreNormal);
        SetCount(bestScoreElementHard, data.BestScoreHard);
        SetCount(bestScoreElementExtreme, data.BestScoreExtreme);
        GameObjectUtils.SetActiveIfExists(hasNoScores, data.TotalScore < 1);
        if (noScoresLabel) noScoresLabel.SetLoc(data.SongCount < 1 ? noSongsText : noScoresText);
        RefreshGlobalRanks();
    }

    static void SetCount(ProfileScreenStatElement? element, int count)
    {
        if (element) element.SetCount(count);
    }

    /// <summary>Shows the global rank. Called again when the rank has been loaded, which takes longer than everything else.</summary>
    public void RefreshGlobalRanks()
    {
        if (profileStatsData is not { GlobalStatsSet: true } data) globalRankingElement.SetDash();
        // Players outside the ranking see only which percentile they belong to.
        else if (data.GlobalPosition < 1 || data.GlobalPosition > gameConfig.leaderboardsConfig.maxGlobalLeaderboardRows)
            globalRankingElement.SetLoc(
                TamberLang.GetTranslator("profile-screen-top-percentile").Bind("percentile", data.GlobalPercentile));
        else globalRankingElement.SetLoc(TamberLang.GetTranslator("profile-screen-rank").Bind("rank", data.GlobalPosition));
    }
}
