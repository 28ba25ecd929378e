/*
 * Lets a bot play songs in the running game and compares the analytics events collected in reports
 * with what happened in the play. The tests open a song, run the game until a condition holds, and
 * then look up the events by name. Reports appear after a play has ended, whether by its result,
 * by a failure or by opening another song, so each test must bring about that end first.
 */
using Gallery.Play;
using Kestrine.Tests;

namespace Kestrine.Play.Tests;

/// <summary>The analytics of a play. They are never sent while the song runs.</summary>
public sealed class PlayAnalyticsTests : PlayedGame
{
    /// <summary>
    /// The order must match the list of counts in the first test: A, B, C and APLUS.
    /// </summary>
    static readonly string[] Judgements = ["notes_perfect", "notes_great", "notes_ok", "notes_perfect_plus"];

    readonly Reports reports;

    public PlayAnalyticsTests() => reports = new(Session);

    /// <summary>
    /// The cast fails if a stage lacks the attribute, so a missing count can't pass as 0.
    /// </summary>
    static int Sum(IEnumerable<AnalyticsEventDynamicTO> stages, string name) => stages.Sum(stage => (int)stage.Get(name)!);

    [Fact]
    public void The_progress_reports_of_a_song_contain_each_judgement_once()
    {
        Open(Config.SongConfig.Beatmaps.First(static beatmap => beatmap.idLabel == "glass_tides-hard"));
        int[] judged = [];
        List<int> streaks = [];
        Play.Resolve<Signal<ScoreInteractionResult>>()!.Add(result =>
        {
            // The counts are taken again at each checkpoint, so judged ends up with the totals at
            // the last one. The handler must be added before the song runs, or early results would
            // be missed.
            var counts = Scoring.ScoreTypeCounts;
            if (result.Interaction is { IsCheckpoint: true })
                judged = [counts[ScoreType.A], counts[ScoreType.B], counts[ScoreType.C], counts[ScoreType.APLUS]];
            var reduced = result.ReduceStreakResult;
            if (reduced is { StreakMultiplierReduced: true, StreakMilestoneReduced: true, StreakBefore: > 10 })
                streaks.Add(reduced.StreakBefore);
        });
        Bot bot = new(Play) { Gestures = Mistakes.Make };
        Run(bot, static () => Flow.Result != null);
        Assert.Empty(reports.Of("stage.progress"));
        // The game goes on without the bot until the reports arrive.
        Run(null, () => reports.Of("stage.progress").Any(), 3);

        AnalyticsEventDynamicTO[] stages = [.. reports.Of("stage.progress")];
        // The sum over the stages equals the total, so each report may contain just the judgements
        // of its own stage. Running totals would count the early notes several times.
        Assert.Equal(judged, Judgements.Select(name => Sum(stages, name)));
        Assert.True(stages.Length > 3 && stages.All(static stage => stage.attributes.TrueForAll(static one => one.attributeIntValue >= 0)));
        Assert.NotEmpty(streaks);
        Assert.Equal(streaks, reports.Of("beatmap.streak_lost").Select(static lost => (int)lost.Get("streak_level")!));
        Assert.Single(reports.Of("performance.gameplay"), static report => report.Get("average_fps") is float and > 50 and <= 60);
    }

    [Fact]
    public void Each_failed_attempt_at_a_song_is_reported_with_its_missed_note_and_a_new_play_id()
    {
        // Without this, a miss might not end the song, and the test needs real failures.
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        Open(Config.SongConfig.Beatmaps[0]);
        // The bot starts the song with both thumbs, and then misses every note.
        Run(new(Play) { Error = static _ => null }, static () => Flow.End != null, 30);
        var first = Assert.Single(reports.Of("beatmap.fail"));
        var note = Controller.LastFailedInteraction!.Info;
        Assert.Equal((note.Id, note.FirstLaneIndex, 0), (first.Get("beat_id"), first.Get("lane_id"), first.Get("notes_perfect")));

        Flow.End!();
        // Must be cleared before the next run, whose condition would otherwise be met at once by
        // the first failure.
        Flow.End = null;
        Routine.Start(Flow.Retry!());
        Run(new(Play) { Error = static _ => null }, static () => Flow.End != null, 60);
        object?[] tries = [.. reports.Of("beatmap.fail").Select(static fail => fail.Get("play_id")).Distinct()];
        Assert.Equal(2, tries.Length);
        // Both kinds of report carry the same two ids in the same order, so they can be matched by
        // play.
        Assert.Equal(tries, reports.Of("performance.gameplay").Select(static report => report.Get("play_id")));
    }

    [Fact]
    public void The_completed_stages_are_reported_if_the_player_leaves_a_song_early()
    {
        Open(Config.SongConfig.Beatmaps[0]);
        Run(new(Play), static () => Scoring.StageCount > 1);
        Assert.Empty(reports.Of("stage.progress"));
        // Opening another song is what ends the first play here, and its reports must be there
        // right afterwards.
        Open(Config.SongConfig.Beatmaps[1]);
        Assert.NotEmpty(reports.Of("stage.progress"));
        Assert.Single(reports.Of("performance.gameplay"));
    }
}
