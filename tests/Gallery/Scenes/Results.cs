using Kestrine.Rules.Play;
using Kestrine.Screens.Results;

namespace Gallery.Scenes;

/// <summary>A better score than ever before.</summary>
public sealed class Results : GalleryScene
{
    public override float Duration => 4.4f;

    public override void Build()
    {
        PlayInterface play = new(chart: 13, install: container =>
        {
            container.Bind<CacheScoreTypeNames>().Lazy();
            container.Bind<RhythmGameColours>().Lazy();
        });
        play.AddStage();
        var screen = play.Add<SongResultsScreen>("screens/rhythm_game_results_screen");
        screen.OnLoaded();
        var scoring = play.Get<GameScoring>();
        scoring.ScoreTypeCounts[ScoreType.APLUS] = 143;
        scoring.ScoreTypeCounts[ScoreType.A] = 51;
        scoring.ScoreTypeCounts[ScoreType.B] = 12;
        scoring.ScoreTypeCounts[ScoreType.Miss] = 3;
        screen.Setup(new(new()
        {
            GameSetup = play.Setup, Beatmap = play.Beatmap, ResultType = SongResultType.TotallyComplete,
            ScoreTypeCounts = scoring.ScoreTypeCounts, InteractionTypeCounts = scoring.InteractionTypeCounts,
            ScoreForInteractions = 0, ScoreForStages = 0, AbsoluteMaxScoreForStages = 0, CheckpointReached = 4, MaxStreak = 118, MaxStreakMultiplier = 5,
        })
        {
            Score = new() { normalizedScore = 0.8746, absoluteScore = 87_460 },
            PreviousScore = new() { normalizedScore = 0.52, absoluteScore = 52_040 },
            PreviousGrade = play.Get<GradingSystem>().GetSortedGradesAscending(Kestrine.Model.Songs.BeatmapVariantType.Regular)[1],
        }, null, null);
        screen.Enter();
    }
}
