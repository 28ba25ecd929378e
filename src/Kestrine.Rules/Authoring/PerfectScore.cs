namespace Kestrine.Rules.Authoring;

/// <summary>
/// What a chart gives to somebody who hits every note at its moment. Scores are shown as a part of it, so it is worked out anew
/// whenever charts, points or streaks change.
/// </summary>
public static class PerfectScore
{
    readonly record struct Hit(double Beat, bool IsJudged);

    public static int Of(BeatmapInteractionsTemplate chart, SongDifficulty difficulty, TopOfFunnelConfigTemplate config)
    {
        var points = config.ScoreForScores.First(score => score.ScoreType == ScoreType.APLUS).Value;
        var milestones = (config.StreakMilestones.FirstOrDefault(row => row.Difficulty == difficulty) ?? config.StreakMilestones[0]).ScoringStreakMilestones;
        var score = 0;
        var streak = 0;
        foreach (var hit in chart.InteractionData.SelectMany(GetHits).OrderBy(hit => hit.Beat))
        {
            if (!hit.IsJudged)
            {
                score += config.ScoreForHoldIntermediateBeat;
                continue;
            }
            // The hit that completes a streak still counts with the old multiplier.
            var multiplier = milestones.LastOrDefault(milestone => milestone.StreakCount <= streak)?.ScoreMultiplier ?? 1;
            score += (int)Math.Round((double)(multiplier * points));
            streak++;
        }
        return score;
    }

    /// <summary>A hold scores at its start, on each whole beat while it is held, and again where it ends in a swipe.</summary>
    static IEnumerable<Hit> GetHits(InteractionData note)
    {
        switch (note.InteractionType)
        {
            case InteractionType.Tap:
                yield return new(note.TapInteractionData!.InteractionPoint!.BeatOffset, true);
                break;
            case InteractionType.Drag:
                var hold = note.DragInteractionData!;
                var (start, end) = (hold.InteractionPoints[0].BeatOffset, hold.InteractionPoints[^1].BeatOffset);
                var isFlick = hold.FlickDirection != FlickDirection.None;
                yield return new(start, true);
                for (var beat = Math.Floor(start + 1); beat <= Math.Floor(isFlick ? end - 1 : end); beat++)
                    yield return new(beat, false);
                if (isFlick)
                    yield return new(end, true);
                break;
            default:
                throw new NotSupportedException($"No perfect score is known for a {note.InteractionType}");
        }
    }
}
