/*
 * Checks how hits turn into points, streaks and multipliers, and that playing allocates no memory.
 * Each test sets its milestones or score rules in the configuration first and then calls Load,
 * directly or through CreateStreak, so that the scoring is initialised with them. After that, it
 * either feeds the streak tracker directly with Hit, or scores real notes at chosen times. The
 * usual chart is one tap at beat 4, which is perfect at 2 seconds.
 */
namespace Kestrine.Play.Tests.Score;

public sealed class ScoringTests : PlayTest
{
    static ScoringStreakMilestone Step(uint count, float multiplier, bool full = false) =>
        new() { StreakCount = count, ScoreMultiplier = multiplier, ShowStreakAsFull = full };

    /// <summary>
    /// The milestones are written to every configured row, so they apply whatever difficulty the
    /// chart has. This must happen before Load.
    /// </summary>
    StreakTracker CreateStreak(params ScoringStreakMilestone[] milestones)
    {
        foreach (var row in Config.TopOfFunnelConfig.StreakMilestones) row.ScoringStreakMilestones = milestones;
        Load(Chart(Tap(4)));
        return Scoring.ScoringStreakTracker;
    }

    /// <summary>
    /// Raises the streak without scoring a note, so the total score and the notes stay untouched.
    /// </summary>
    static void Hit(StreakTracker streak, int times)
    {
        for (var i = 0; i < times; i++) streak.UpdateStreakForScoreType(ScoreType.A);
    }

    /// <summary>
    /// Each row has the milestones, the number of hits before the break, and then the expected
    /// streak and multiplier. With milestones at 10, 25 and 50, 60 hits reach the multiplier 3. The
    /// break leads back to multiplier 2, which starts at 10, or to 25 if the streak was full.
    /// </summary>
    public static TheoryData<ScoringStreakMilestone[], int, int, float> Breaks => new()
    {
        // The streak is set back to the first milestone with the previous multiplier.
        { [Step(10, 2), Step(25, 2), Step(50, 3)], 60, 10, 2 },
        // A full streak is only set back by one milestone.
        { [Step(10, 2), Step(25, 2), Step(50, 3, full: true)], 60, 25, 2 },
        { [Step(10, 2), Step(25, 3)], 12, 0, 1 },
        { [Step(10, 1), Step(25, 3)], 30, 0, 1 },
        // Both milestones have the same multiplier. The streak starts from 0, since the multiplier must fall when the streak is broken.
        { [Step(10, 2), Step(20, 2)], 25, 0, 1 },
        { [Step(10, 2)], 3, 0, 1 },
    };

    [Theory]
    [MemberData(nameof(Breaks))]
    public void A_broken_streak_goes_back_to_an_earlier_milestone_or_to_0(
        ScoringStreakMilestone[] milestones, int streak, int streakAfter, float multiplierAfter)
    {
        var tracker = CreateStreak(milestones);
        Hit(tracker, streak);
        tracker.ReduceStreak(songTime: 20);
        // The visible streak drops to 0, while the streak that decides the multiplier keeps its
        // milestone.
        Assert.Equal((0, streakAfter, multiplierAfter), (tracker.Streak, tracker.StreakForMultipliers, tracker.StreakMultiplier));
        // After a break at 20 seconds, the streak can't be reduced again for one second: 20.9 is
        // too early, and 21 is allowed.
        Assert.False(tracker.CanReduceStreak(ScoreType.Miss, 20.9));
        Assert.True(tracker.CanReduceStreak(ScoreType.Miss, 21));
        Hit(tracker, 1);
        Assert.Equal(streakAfter + 1, tracker.StreakForMultipliers);
    }

    [Fact]
    public void A_difficulty_without_streak_milestones_uses_those_of_the_first_configured_difficulty()
    {
        // The only row belongs to difficulty 99, which isn't the chart's, so the tracker has to
        // fall back to it.
        Config.TopOfFunnelConfig.StreakMilestones = [new() { Difficulty = new() { id = 99 }, ScoringStreakMilestones = [Step(2, 3)] }];
        Load(Chart(Tap(4)));
        Hit(Scoring.ScoringStreakTracker, 2);
        Assert.Equal(3, Scoring.ScoringStreakTracker.StreakMultiplier);
    }

    [Fact]
    public void A_retry_resets_the_streak_and_its_maximum()
    {
        var tracker = CreateStreak(Step(2, 2));
        Hit(tracker, 5);
        Assert.Equal((5, 2f), (tracker.MaxStreak, tracker.MaxStreakMultiplier));
        Scoring.ResetScore();
        // The highest multiplier goes back to 0, but the current one to 1, since points are
        // multiplied by it.
        Assert.Equal((0, 0f, 1f), (tracker.MaxStreak, tracker.MaxStreakMultiplier, tracker.StreakMultiplier));
    }

    [Theory]
    [InlineData(1.5f, 38)]
    [InlineData(1.3f, 32)]
    public void Half_points_are_rounded_to_the_nearest_even_number(float multiplier, int expected)
    {
        // A B is worth 25 points. With 1.5 this gives 37.5, which becomes 38, and with 1.3 it
        // gives 32.5, which becomes 32.
        CreateStreak(Step(1, multiplier));
        Hit(Scoring.ScoringStreakTracker, 1);
        var tap = (TapInteraction)Notes.Interactions[0];
        Scoring.ScoreStart(tap, 2.12);
        Assert.Equal((ScoreType.B, expected), (tap.ScoreType, tap.Score));
    }

    [Fact]
    public void Misses_can_be_configured_with_a_time_window_and_points()
    {
        var config = Config.TopOfFunnelConfig;
        // Miss is the only score type left, so even a tap at its perfect time is a miss, and earns
        // the configured 7 points.
        config.DefaultScoreTypesForGame = [ScoreType.Miss];
        config.ScoreForScores = [new() { ScoreType = ScoreType.Miss, Value = 7 }];
        Load(Chart(Tap(4)));
        var tap = (TapInteraction)Notes.Interactions[0];
        Scoring.ScoreStart(tap, 2);
        Assert.Equal((ScoreType.Miss, 7), (tap.ScoreType, tap.Score));
    }

    [Fact]
    public void A_note_that_is_played_again_gets_a_new_score_instead_of_its_previous_one()
    {
        CreateStreak(Step(1, 2));
        var tap = (TapInteraction)Notes.Interactions[0];
        Scoring.ScoreStart(tap, 2);
        Assert.Equal((50, 1), (Scoring.TotalScore, Scoring.ScoringStreakTracker.Streak));
        // The note is scored again. Its first multiplier still applies, and the streak doesn't grow.
        var again = Scoring.ScoreStart(tap, 2.08);
        // The total is 40 and not 90, because the first 50 points are taken back.
        Assert.Equal((40, 1, ScoreType.A), (Scoring.TotalScore, Scoring.ScoringStreakTracker.Streak, again.ScoreType));
    }

    [Fact]
    public void Scoring_allocates_nothing()
    {
        Load(Chart([.. Enumerable.Range(4, 200).Select(beat => Tap(beat))]));
        TapInteraction[] taps = [.. Notes.Interactions.Cast<TapInteraction>()];
        var scoring = Scoring;
        // The first 20 taps are scored outside the measurement, so that one-time allocations don't
        // count. The other 180 are measured.
        foreach (var tap in taps[..20]) scoring.ScoreStart(tap, tap.TimeForPerfect);
        Assert.Equal(0, AllocatedBytes.Of(() =>
        {
            for (var i = 20; i < taps.Length; i++) scoring.ScoreStart(taps[i], taps[i].TimeForPerfect);
        }));
    }

    [Fact]
    public void Playing_a_chart_without_visuals_allocates_nothing()
    {
        // Every fourth beat is a hold of 0.8 beats, or 0.4 seconds, in lane 2. Other beats are
        // taps that change lanes, such as lane 3 for beat 5.
        Load(Chart([.. Enumerable.Range(4, 100).Select(beat => beat % 4 == 0 ? Hold(beat, beat + 0.8f, 2) : Tap(beat, beat % 3 + 1))]));
        TouchInput finger = new(1);
        var notes = Notes;
        void Play(double from, double to)
        {
            for (var time = from; time < to; time += 1 / 60.0)
            {
                // A note is touched in the first frame that reaches its start time. Notes that are
                // complete or already being handled are skipped, so none is touched twice.
                foreach (var note in notes.Interactions)
                    if (!note.LogicComplete && !note.IsBeingHandled && note.Info.StartExecuteTime <= time)
                        note.OnTouchStart(finger, time, time);
                notes.TickLogic(time);
                notes.TickVisuals(time);
            }
        }
        // The recorder's lists would grow during the measurement and count as allocations.
        Recorder.IsSilent = true;
        Play(0, 10);
        // The first 10 seconds serve as a warm-up. The last note is at beat 103, or 51.5 seconds,
        // so there are notes until the end of the measured part.
        Assert.Equal(0, AllocatedBytes.Of(() => Play(10, 50)));
    }

    [Fact]
    public void The_streaks_colours_depend_on_the_milestone_and_the_song()
    {
        var chart = Chart(Tap(4));
        chart.Song!.StreakConfig = [new() { GlowColor = "FF0000" },
            new() { GlowColor = "00FF00", InvertPerfectBar = true, ScoreColor = 0x0000FFFF }];
        Config.Gameplay.rhythmGameVisuals = null;
        Load(chart);
        var steps = Get<GameSongStreakColorData>();
        // An index of -1, below the first milestone, gives the first entry of the song's list.
        Assert.Equal("FF0000".ToColor(), steps.GetStreakColorData(-1).GetGlowColor());
        // If a milestone is beyond the end of the song's list, the list's last entry is used.
        var last = steps.GetStreakColorData(3);
        Assert.Equal(
            ("00FF00".ToColor(), new Vantor.Color(0, 0, 1), true, 5f),
            (last.GetGlowColor(), last.GetScoreColor(), last.GetInverted(), last.ScoreMultiplier));
        // The song's entry sets no colour for effects, so the configured default is used.
        Assert.Equal(Config.TopOfFunnelConfig.DefaultSongStreakColors!.DefaultVFXColor.ToColor(), last.GetVFXColor());
    }
}
