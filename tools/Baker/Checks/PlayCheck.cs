namespace Kestrine.Baker.Checks;

/// <summary>Finds settings with which a play couldn't be scored. If a setting is left out, it is 0 or an empty list.</summary>
sealed class PlayCheck : ContentCheck
{
    static readonly ScoreType[] hits = [ScoreType.APLUS, ScoreType.A, ScoreType.B, ScoreType.C];

    public override void Run(ContentSet content)
    {
        CheckScoring(content, content.Game.TopOfFunnelConfig);
        CheckGrades(content);
        CheckSongs(content);
    }

    static void CheckScoring(ContentSet content, TopOfFunnelConfigTemplate config)
    {
        if (config.HitAreaDefaultTime <= 0)
            content.Error(config, "HitAreaDefaultTime must be above 0: it is the whole time in which a note can be hit");

        foreach (var hit in hits)
        {
            if (!config.ScoreForScores.Any(score => score.ScoreType == hit && score.Value > 0))
                content.Error(config, $"ScoreForScores gives no points for {hit}");
            if (!config.DefaultTargetAreaFractionForScores.Any(area => area.ScoreType == hit && area.Value is > 0 and <= 1))
                content.Error(config, $"DefaultTargetAreaFractionForScores has no part of the hit time, from 0 to 1, for {hit}");
            if (!config.ScoreTypeNames.Any(name => name.scoreType == hit))
                content.Error(config, $"ScoreTypeNames has no word for {hit}");
        }

        CheckColours(content, "FeedbackColoursByScoreType", config.FeedbackColoursByScoreType);
        CheckColours(content, "FeedbackColoursByScoreTypePerfectAlternative", config.FeedbackColoursByScoreTypePerfectAlternative);

        foreach (var streak in config.StreakMilestones)
        {
            if (streak.ScoringStreakMilestones.Zip(streak.ScoringStreakMilestones.Skip(1))
                .Any(pair => pair.First.StreakCount >= pair.Second.StreakCount))
                content.Error(streak, "Streak milestones must count upwards");
            if (streak.ScoringStreakMilestones is not [.., { ShowStreakAsFull: true }])
                content.Error(streak, "The last streak milestone must set ShowStreakAsFull: there is no next one to fill towards");
        }
    }

    static void CheckColours(ContentSet content, string list, FeedbackColourByScoreType[] colours)
    {
        foreach (var second in colours.GroupBy(row => row.ScoreType).SelectMany(rows => rows.Skip(1)))
            content.Error(second, $"{list} has two rows for {second.ScoreType}");
    }

    static void CheckGrades(ContentSet content)
    {
        var grades = content.Game.Grades.OrderBy(grade => grade.rank).ToList();
        foreach (var (lower, higher) in grades.Zip(grades.Skip(1)))
        {
            if (lower.rank == higher.rank)
                content.Error(higher, $"{higher.idLabel} has the rank of {lower.idLabel}");
            foreach (var fraction in higher.requiredScoreFractions)
                if (lower.requiredScoreFractions.Any(other => other.Difficulty == fraction.Difficulty
                    && other.RequiredScoreFraction >= fraction.RequiredScoreFraction)
                    && !content.IsUnread(fraction, nameof(fraction.RequiredScoreFraction)))
                    content.Error(fraction, $"{higher.idLabel} must ask for more than {lower.idLabel}");
        }
    }

    static void CheckSongs(ContentSet content)
    {
        foreach (var song in content.Songs.Songs)
            if (song.BPM <= 0)
                content.Error(song, $"{song.idLabel} needs a tempo: BPM must be above 0");
        foreach (var variant in content.Songs.BeatmapVariants)
            if (variant.Song is null || variant.Difficulty is null)
                content.Error(variant, $"{variant.idLabel} needs a song and a difficulty");
            else if (content.Game.Grades.Any(grade => grade.beatmapTypes.Contains(variant.BeatmapType)
                && grade.requiredScoreFractions.All(fraction => fraction.Difficulty != variant.Difficulty)))
                content.Error(variant, $"A grade has no score for {variant.Difficulty.idLabel}, the difficulty of {variant.idLabel}");
    }
}
