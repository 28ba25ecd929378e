/*
 * Tells the player the score at which the shuffle event starts to pay season points for this song.
 * Setup hides the element first, so each early return leaves it hidden: for other events, for
 * songs where no grade pays, and for scores that were high enough.
 */
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Results;

namespace Kestrine.Screens.Events;

/// <summary>After a play of the shuffle that has won nothing: which score would have.</summary>
public sealed class SongShuffleEventResultsAddon : ResultsBaseAddonElement
{
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly UserSeasons userSeasons = null!;

    [Authored] TamberText text = null!;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        Object.Active = false;
        if (result.Setup.AssociatedLiveOpsEvent is not LiveOpsSongShuffleEventTemplate) return;
        var beatmap = result.GameResult.Beatmap;
        var difficulty = beatmap.GetDifficulty();
        // The first paying grade in ascending order: payouts of 0, 0, 5 and 10 choose the third.
        var lowest = gradingSystem.GetSortedGradesAscending(beatmap.GetBeatmapType())
            .FirstOrDefault(grade => userSeasons.GetPointsPayoutForSongDifficultyAndGrade(difficulty, grade) > 0);
        if (lowest == null || gradingSystem.GetRequiredScoreForGrade(lowest, difficulty).absoluteScore is var needed
            && result.Score.absoluteScore >= needed) return;
        Object.Active = true;
        text.SetLoc(TamberLang.GetTranslator("results-shuffle-nothing").Bind("sprite", lowest.tmproSpriteIndex).Bind("score", needed));
    }
}
