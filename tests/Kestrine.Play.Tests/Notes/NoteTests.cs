/*
 * Plays single notes by hand and checks their judgement, their score and the events that the
 * Recorder collects. A test loads a small chart, starts a note with Touch, moves the finger with
 * Drag, and passes time with Notes.TickLogic. Time moves only through the values that are passed
 * in, so one call can skip several seconds. The tests share one finger, and notes must ignore the
 * others.
 */
using System.Globalization;
using Vantor.Platforms;

namespace Kestrine.Play.Tests.Notes;

/// <summary>The songs have 120 beats per minute, so beat 4 is due at 2 s, and beat 8 at 4 s.</summary>
public sealed class NoteTests : PlayTest
{
    readonly TouchInput finger = new(7);

    Interaction Only(InteractionData note)
    {
        Load(Chart(note));
        return Notes.Interactions[0];
    }

    /// <summary>
    /// Puts the finger down and requires the note to accept it. The note gets the time twice, the
    /// second time without the lateness: a touch at 2.15 with a lateness of 0.15 passes 2.15 and 2.
    /// </summary>
    void Touch(Interaction note, double time, double lateness = 0)
    {
        finger.Activate(new(100, 100, 0), 0, 0);
        Assert.True(note.OnTouchStart(finger, time, time - lateness));
    }

    /// <summary>
    /// Moves the finger from its last position by a distance in multiples of the display's DPI. The
    /// note learns of it only at the next OnDragUpdate or OnDragEnd.
    /// </summary>
    void Drag(Vector3 by) => finger.Update(finger.LastPosition + by * Display.Dpi, 0, 0);

    /// <summary>
    /// The row with 0.3 s lies outside the widest window. OnTouchStart still gives the lowest
    /// judgement there, because the miss comes from TickLogic, which this test doesn't call.
    /// </summary>
    [Theory]
    // The time windows are ±50, ±100, ±150 and ±200 ms.
    [InlineData(0, ScoreType.APLUS, 50)]
    [InlineData(-0.049, ScoreType.APLUS, 50)]
    [InlineData(0.051, ScoreType.A, 40)]
    [InlineData(-0.12, ScoreType.B, 25)]
    [InlineData(0.19, ScoreType.C, 15)]
    [InlineData(0.3, ScoreType.C, 15)]
    public void The_judgement_of_a_tap_depends_on_its_distance_from_the_perfect_time(double error, ScoreType type, int score)
    {
        var tap = Only(Tap(4));
        Touch(tap, 2 + error);
        Assert.Equal((type, score, true), (tap.ScoreType, tap.Score, tap.LogicComplete));
        // A completed note refuses further touches, so it can't score twice.
        Assert.False(tap.OnTouchStart(finger, 2, 2));
        // A hit only counts as late if it comes after the beat and doesn't have the best judgement.
        Assert.Equal(error > 0 && type != ScoreType.APLUS ? 1 : 0, Scoring.NumOfLateScores);
    }

    [Fact]
    public void An_untouched_tap_is_missed_once_and_then_leaves_the_screen()
    {
        var tap = Only(Tap(4));
        var missTime = tap.CalculateMissTime();
        for (double time = 0; time < 4; time += 1 / 60.0)
        {
            Notes.TickLogic(time);
            Notes.TickVisuals(time);
            // The comparison is strict: a tick exactly at the miss time would still leave the note
            // open.
            Assert.Equal(time > missTime, tap.LogicComplete);
        }
        // The event carries the calculated miss time, not the time of the frame that noticed it. A
        // single entry proves that the later ticks don't report the miss again.
        Assert.Equal([new("StartMissed", missTime)], Recorder.Events);
        Assert.Empty(Recorder.Visible);
    }

    /// <summary>The window may become smaller during a play, for example when the player leaves the full-screen mode.</summary>
    [Fact]
    public void A_swipe_needs_less_distance_in_a_smaller_game_window()
    {
        Load(Chart(Tap(4, flick: FlickDirection.Up), Tap(8, flick: FlickDirection.Up)));
        // The window is halved at the end of each pass, so the first swipe happens in the full
        // window and the second in one with half the width and height.
        foreach (var (flick, due) in Notes.Interactions.Zip([2.0, 4.0]))
        {
            Touch(flick, due);
            Drag(new(0, 0.2f, 0));
            flick.OnDragUpdate(finger, due);
            Assert.True(flick.LogicComplete);
            ((HeadlessPlatform)Engine.Platform).Resize(Display.Width / 2, Display.Height / 2);
        }
    }

    /// <summary>
    /// A swipe may deviate from its direction: (0.7, 0.7) is 45° away from up and counts, while (1,
    /// 0.5) is about 63° away and doesn't. The row with 0.14 has the right direction but is too
    /// short.
    /// </summary>
    [Theory]
    [InlineData(FlickDirection.Up, 0, 1, true)]
    [InlineData(FlickDirection.Up, 0, 0.14, false)]
    [InlineData(FlickDirection.Up, 0.7, 0.7, true)]
    [InlineData(FlickDirection.Up, 1, 0.5, false)]
    [InlineData(FlickDirection.Left, 1, 0, false)]
    [InlineData(FlickDirection.RightDown, 1, -1, true)]
    public void A_swipe_must_be_long_enough_and_have_the_right_direction(FlickDirection direction, float x, float y, bool expected)
    {
        var flick = (FlickInteraction)Only(Tap(4, flick: direction));
        Touch(flick, 2);
        Drag(new(x, y, 0));
        // Another finger must not affect the note, even though it is reported first.
        flick.OnDragUpdate(new TouchInput(8), 2.05);
        flick.OnDragUpdate(finger, 2.05);
        Assert.Equal(expected, flick.LogicComplete);
        // Lifting the finger makes an unfinished swipe fail, but adds no event after a completed
        // one.
        flick.OnDragEnd(finger, 2.1);
        // A failed swipe is reported with the time at which the note's time window ends, even if it failed earlier.
        Assert.Equal(expected ? [new("Started", 2), new("Completed", 2.05)]
            : [new("Started", 2), new("Failed", 2 + flick.Info.HalfTimeForScoring)], Recorder.Events);
    }

    /// <summary>
    /// A beat takes 0.5 s, so the hold lasts from 2 to 4 s and has four beats after its start.
    /// </summary>
    [Fact]
    public void A_hold_scores_on_each_beat_while_it_is_held_and_ends_by_itself()
    {
        Config.TopOfFunnelConfig.DefaultHoldHapticBeatType = BeatTimeFrequencyType.EveryFullBeat;
        var hold = (HoldInteraction)Only(Hold(4, 8));
        Assert.Equal([2.5, 3, 3.5, 4], hold.Info.IntermediateBeatTimes);
        Assert.Equal((2.0, 4.0), (hold.CollectBeatTimes[0], hold.CollectBeatTimes[7]));
        Touch(hold, 2);
        // One step far beyond the end must still deliver each beat and complete the hold at 4 s,
        // not at 10 s.
        Notes.TickLogic(10);
        Assert.Equal(
            [0, 1, 2, 3], Recorder.Events.Where(entry => entry.Name == "BeatHit").Select(entry => entry.Beat));
        Assert.Equal(new("Completed", 4), Recorder.Events[^1]);
        // The start gives 50 points, and each of the four beats gives 10.
        Assert.Equal(50 + 4 * 10, hold.Score);
    }

    [Theory]
    [InlineData(0.15, 4.15)]
    [InlineData(-0.1, 3.9)]
    public void A_hold_that_is_touched_early_or_late_ends_early_or_late_by_the_same_time(double lateness, double end)
    {
        var hold = (HoldInteraction)Only(Hold(4, 8));
        Touch(hold, 2 + lateness, lateness);
        Assert.Equal(end, hold.AutoEndTime, 6);
        // Checking 10 ms before and after the expected end shows that the hold really ends there,
        // and not just that AutoEndTime says so.
        Notes.TickLogic(end - 0.01);
        Assert.True(hold.IsTouching);
        Notes.TickLogic(end + 0.01);
        Assert.True(hold.LogicComplete);
    }

    /// <summary>
    /// At 2.35 s the beat at 2.5 s is 0.15 s away and counts. At 3.2 s two beats have passed, and
    /// the next is 0.3 s away. At 3.85 s three have passed, and the last is near enough to count.
    /// </summary>
    [Theory]
    // The beats are at 2.5, 3, 3.5 and 4 s. A beat still counts if the finger is lifted up to 0.2 s before it.
    [InlineData(2.2, 0)]
    [InlineData(2.35, 1)]
    [InlineData(3.2, 2)]
    [InlineData(3.85, 4)]
    public void A_released_hold_keeps_the_score_for_its_previous_beats(double end, int beats)
    {
        var hold = (HoldInteraction)Only(Hold(4, 8));
        Touch(hold, 2);
        Notes.TickLogic(end);
        // Lifting a different finger must not end the hold.
        hold.OnTouchEnd(new TouchInput(8), end);
        Assert.False(hold.LogicComplete);
        hold.OnTouchEnd(finger, end);
        Assert.Equal((true, 50 + 10 * beats), (hold.LogicComplete, hold.Score));
    }

    /// <summary>
    /// A touch that is 0.05 s early moves the end from 4 to 3.95 s. Lifting the finger at 3.951 s
    /// therefore completes the hold, while 3.94 s is too early and yields 7 of the 10 points.
    /// </summary>
    [Theory]
    [InlineData(-0.05, 9, 10)]
    [InlineData(0.05, 9, 10)]
    // The finger is lifted in the frame in which the hold ends, or just before.
    [InlineData(-0.05, 3.951, 10)]
    [InlineData(-0.05, 3.94, 7)]
    public void A_hold_with_an_event_tile_gives_all_the_tiles_points_only_if_it_is_completed(double lateness, double end, int points)
    {
        var hold = Only(Hold(4, 8));
        hold.SetTotaliseEventTile();
        Touch(hold, 2 + lateness, lateness);
        // The ticks stop before the finger is lifted, so OnTouchEnd itself must notice that the
        // end has passed. With an end of 9 the ticks run beyond the hold's end, and it completes
        // by itself.
        for (var time = 2.1; time < Math.Min(end, 5); time += 1 / 60.0) Notes.TickLogic(time);
        hold.OnTouchEnd(finger, end);
        Assert.Equal(points, Recorder.Collected.Sum(static step =>
            RhythmGameTotaliserEventTilesSystem.GetGain(10, step.BeatNum, step.NumTotalBeats)));
    }

    [Fact]
    public void All_beats_of_a_missed_hold_are_missed()
    {
        Only(Hold(4, 8));
        Notes.TickLogic(6);
        Assert.Equal(["StartMissed", .. Enumerable.Repeat("BeatMissed", 4)], Recorder.Names);
    }

    /// <summary>
    /// A swipe that ends with lifting the finger counts even at 3 s, long before the window. In the
    /// last row the tick to 9 s has already failed the hold at 4.2 s, so the swipe comes too late
    /// to change anything.
    /// </summary>
    [Theory]
    // The time window for the swipe begins at 3.8 s and ends at 4.2 s.
    [InlineData(3.0, true, "Completed", 3.0)]
    [InlineData(3.0, false, "Failed", 3.0)]
    [InlineData(4.1, true, "Completed", 4.1)]
    [InlineData(9.0, true, "Failed", 4.2)]
    public void A_hold_that_requires_a_swipe_fails_without_it(double end, bool swipes, string outcome, double time)
    {
        var hold = (HoldFlickInteraction)Only(Hold(4, 8, flick: FlickDirection.Up));
        Touch(hold, 2);
        Notes.TickLogic(end);
        if (swipes) Drag(Vector3.UnitY);
        hold.OnDragEnd(finger, end);
        Assert.Equal((outcome, time), (Recorder.Events[^1].Name, Math.Round(Recorder.Events[^1].Time, 6)));
    }

    [Fact]
    public void A_swipe_at_the_end_of_a_hold_does_not_count_if_it_was_made_too_early()
    {
        var hold = (HoldFlickInteraction)Only(Hold(4, 8, flick: FlickDirection.Up));
        Touch(hold, 2);
        Notes.TickLogic(3);
        Drag(Vector3.UnitY);
        hold.OnDragUpdate(finger, 3);
        Notes.TickLogic(3.9);
        // The finger hasn't moved since the early swipe. That movement must not be carried over
        // into the time window, so a new swipe is needed.
        hold.OnDragUpdate(finger, 3.9);
        Assert.False(hold.LogicComplete);
        Drag(Vector3.UnitY);
        hold.OnDragUpdate(finger, 3.9);
        Assert.True(hold.LogicComplete);
    }

    [Fact]
    public void Each_beat_is_judged_at_its_own_time_even_if_a_frame_takes_long()
    {
        var hold = (HoldInteraction)Only(Hold(4, 8));
        Touch(hold, 2);
        Recorder.Events.Clear();
        // This single step passes the beats at 2.5, 3 and 3.5 s, and each must be hit, in order.
        Notes.TickLogic(3.6);
        Assert.Equal(
            [0, 1, 2], Recorder.Events.Where(entry => entry.Name == "BeatHit").Select(entry => entry.Beat));
        // A time before the start of the hold must not end it.
        Notes.TickLogic(1);
        Assert.True(hold.IsTouching);
    }

    [Fact]
    public void A_missed_note_loses_its_star_if_the_song_goes_on()
    {
        Load(Chart([Tap(4), Tap(8)], [new() { BeatIndex = 3 }, new() { BeatIndex = 5 }, new() { BeatIndex = 8 }]));
        Assert.Equal((2, 1, 2), (Notes.NumStages, Notes.Interactions[0].StarIndex, Notes.Interactions[1].StarIndex));
        // The step to 3.5 s misses the first note but not the second, which is due at 4 s. The
        // soft failure is then reported by hand, as no game flow does it here.
        Notes.TickLogic(3.5);
        Notes.Interactions[0].InteractionHasSoftFailed(3.5);
        Assert.Equal(["StartMissed", "CollectableMissed"], Recorder.Names);
        Touch(Notes.Interactions[1], 4);
        // The stage count still reaches 3, although the star of the first note was lost.
        Assert.Equal(3, Scoring.StageCount);
    }

    [Fact]
    public void The_time_windows_of_a_chart_can_be_written_to_a_table()
    {
        var folder = Path.Combine(Path.GetDirectoryName(Engine.Platform.DataFolder)!, "InteractionData");
        // This switch is static and must be on before the chart is loaded. It is turned off in the
        // finally block, or later tests would write tables too.
        GameInteractionSummaryGenerator.GenerateSummary = true;
        try
        {
            var chart = Chart(Tap(4), Tap(8, flick: FlickDirection.Up));
            // A slash can't be part of a file name, so the table's name contains a dash instead.
            chart.idLabel = "a/b";
            Load(chart);
            var file = Assert.Single(Directory.GetFiles(folder, "999_a-b_*_NULL-OVERRIDE.csv"));
            double[][] rows = [.. File.ReadLines(file).Skip(1)
                .Select(line => line.Split(',').Select(cell => Math.Round(double.Parse(cell, CultureInfo.InvariantCulture), 4)).ToArray())];
            // The last four columns are the time windows in seconds. Those of the swipe differ
            // from those of the tap, except for the widest.
            Assert.Equal([[0, 2, 0.4, 0.05, 0.1, 0.15, 0.2], [1, 2, 0.4, 0.1, 0.15, 0.18, 0.2]], rows);
        }
        finally
        {
            GameInteractionSummaryGenerator.GenerateSummary = false;
            Directory.Delete(folder, recursive: true);
        }
    }
}
