namespace Kestrine.Rules.Authoring;

/// <summary>
/// A chart's score if every note is hit exactly in time. Scores are shown as a fraction of it, so it is recalculated whenever charts,
/// points or streaks change.
/// </summary>
public static class PerfectScore
{
    /// <param name="BeatPoints">The fixed points of a beat inside a hold. Null for hits that are judged.</param>
    readonly record struct Hit(double Beat, int? BeatPoints = null);

    public static int Of(BeatmapInteractionsTemplate chart, SongDifficulty difficulty, TopOfFunnelConfigTemplate config)
    {
        var points = GetPoints(config.ScoreForScores);
        var milestones = (config.StreakMilestones.FirstOrDefault(row => row.Difficulty == difficulty)
            ?? config.StreakMilestones[0]).ScoringStreakMilestones;
        var score = 0;
        var streak = 0;

        foreach (var hit in chart.InteractionData.SelectMany(note => GetHits(note, config)).OrderBy(hit => hit.Beat))
        {
            if (hit.BeatPoints is { } beatPoints)
            {
                score += beatPoints;
                continue;
            }
            // The hit that completes a streak still counts with the old multiplier.
            var multiplier = milestones.LastOrDefault(milestone => milestone.StreakCount <= streak)?.ScoreMultiplier ?? 1;
            score += (int)Math.Round((double)(multiplier * points));
            streak++;
        }
        return score;
    }

    /// <summary>Returns the points for the best judgement. If it has no entry, returns 0, as during a play.</summary>
    static int GetPoints(IntForScoreType[] entries) =>
        entries.FirstOrDefault(static entry => entry.ScoreType == ScoreType.APLUS)?.Value ?? 0;

    /// <summary>A hold scores at its start, on each whole beat while it is held, and again where it ends in a swipe.</summary>
    static IEnumerable<Hit> GetHits(InteractionData note, TopOfFunnelConfigTemplate config)
    {
        switch (note.InteractionType)
        {
            case InteractionType.Tap:
                yield return new(note.TapInteractionData!.InteractionPoint!.BeatOffset);
                break;
            case InteractionType.Drag:
                var hold = note.DragInteractionData!;
                var start = hold.InteractionPoints[0].BeatOffset;
                var end = hold.InteractionPoints[^1].BeatOffset;
                var isFlick = hold.FlickDirection != FlickDirection.None;
                yield return new(start);
                for (var beat = Math.Floor(start + 1); beat <= Math.Floor(isFlick ? end - 1 : end); beat++)
                    yield return new(beat, config.ScoreForHoldIntermediateBeat);
                if (isFlick)
                    yield return new(end);
                break;
            case InteractionType.SwitchHold:
                var ribbon = note.SwitchHoldInteractionData!;
                var first = ribbon.InteractionPoints[0].BeatOffset;
                var last = ribbon.InteractionPoints[^1].BeatOffset;
                yield return new(first);
                var beatScore = GetPoints(config.ScoreForSwitchholdIntermediateScores);
                foreach (var beat in HoldBeats.GenerateSwitchHoldIntermediateBeatScoringTimes(
                    Math.Floor(first + 1), last, 1, config.DefaultHoldScoringBeatType))
                    yield return new(beat, beatScore);
                if (ribbon.FlickDirection != FlickDirection.None)
                    yield return new(last);
                break;
            default:
                throw new NotSupportedException($"No perfect score is known for a {note.InteractionType}");
        }
    }
}
