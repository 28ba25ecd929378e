/*
 * Checks holds whose ribbon changes lanes: the shape of their path, the judgement of a finger on
 * or off it, and the reuse of path sections. Create loads the ribbon described below, which lasts
 * from 2 to 4 s. Times on the path count from the start of the hold, so the tests subtract or add
 * 2 s to convert them. The finger has to be moved before the logic ticks, since beats are judged
 * by where it is.
 */
namespace Kestrine.Play.Tests.Notes;

/// <summary>A ribbon that leads from lane 1 to lane 2 between beats 5 and 6. The song has 120 beats per minute.</summary>
public sealed class SwitchHoldTests : PlayTest
{
    readonly TouchInput finger = new(7);

    SwitchHoldInteraction Create()
    {
        Load(Chart(SwitchHold(FlickDirection.None, (4, 1), (5, 1), (6, 2), (8, 2))));
        return (SwitchHoldInteraction)Notes.Interactions[0];
    }

    [Fact]
    public void A_ribbons_path_leads_from_lane_to_lane_and_reaches_the_last_lane_before_its_end()
    {
        var hold = Create();
        var laneWidth = Get<TrackSplineBeatmapData>().LaneWidth;
        // Gives the sideways position in lane widths, relative to the first lane: 0 is lane 1, and
        // 1 is lane 2.
        float At(double time) => hold.ReferenceSpline.CreatePositionAtTime(time).Position.Point.pos.X / laneWidth;
        Assert.Equal(0, At(-0.1), 3);
        Assert.Equal(0, At(0.3), 3);
        // Beats 5 and 6 are at 0.5 and 1 s on the path, so this is the middle of the change. The
        // wide range leaves the exact shape of the curve open.
        Assert.InRange(At(0.75), 0.3f, 0.7f);
        Assert.Equal(1, At(1.5), 3);
        Assert.Equal(1, At(2), 3);
        Assert.Equal(2, hold.ReferenceSpline.EndTime, 2);
    }

    [Fact]
    public void A_finger_that_follows_a_ribbon_gets_the_best_judgement_for_its_start_and_each_beat()
    {
        var hold = Create();
        finger.Activate(OnLane(1), 0, 0);
        hold.OnTouchStart(finger, 2, 2);
        Assert.Equal(ScoreType.APLUS, hold.StartScoreType);
        for (double time = 2; time < 4.1; time += 1 / 60.0)
        {
            var lane = hold.ReferenceSpline.CreatePositionAtTime(time - 2).Position.Point.pos.X / Get<TrackSplineBeatmapData>().LaneWidth;
            finger.Update(Vector3.Lerp(OnLane(1), OnLane(2), lane), 0, 0);
            hold.OnDragUpdate(finger, time);
            Notes.TickLogic(time);
            Notes.TickVisuals(time);
        }
        Assert.True(hold.LogicComplete);
        Assert.Equal(50 + 10 * hold.Info.IntermediateBeatTimes.Count, hold.Score);
    }

    [Fact]
    public void A_finger_that_leaves_a_ribbons_path_gets_a_worse_judgement_but_the_hold_goes_on()
    {
        var hold = Create();
        finger.Activate(OnLane(1), 0, 0);
        hold.OnTouchStart(finger, 2, 2);
        // The finger stays on lane 1, while the ribbon has been on lane 2 since 3 s.
        Notes.TickLogic(3.8);
        Assert.Equal((ScoreType.C, true), (hold.LastScoreType, hold.IsTouching));
        // This is 0.2 s before the end, which is near enough to complete the hold.
        hold.OnTouchEnd(finger, 3.8);
        Assert.Equal("Completed", Recorder.Names.Last());
    }

    [Fact]
    public void A_ribbon_that_requires_a_swipe_fails_without_it()
    {
        Load(Chart(SwitchHold(FlickDirection.Up, (4, 1), (8, 3))));
        var hold = (SwitchHoldFlickInteraction)Notes.Interactions[0];
        finger.Activate(OnLane(1), 0, 0);
        hold.OnTouchStart(finger, 2, 2);
        Notes.TickLogic(9);
        // The hold ends at 4 s, and its failure carries the end of the swipe's time window, 0.2 s
        // later, not the time of the tick.
        Assert.Equal(("Failed", 4.2), (Recorder.Names.Last(), Math.Round(Recorder.Events[^1].Time, 6)));
    }

    [Fact]
    public void Ribbons_return_their_sections_to_the_pool()
    {
        var pool = Get<RhythmGameSplineSectionPool>();
        var hold = Create();
        // Each switch hold refills the pool after taking its sections. So 64 sections can be taken without creating new ones.
        var left = new IRhythmGameSplineSection[64];
        // The array is created before the measurement, because its own memory would count. Any
        // section created in the loop would raise the number of allocated bytes.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < left.Length; i++) left[i] = pool.GetCurveSection();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
        foreach (var section in left) pool.ReturnSection(section);

        HashSet<IRhythmGameSplineSection> all = [.. left];
        // The set now holds the 64 pooled sections and the curve sections that the hold is using.
        all.UnionWith(hold.Spline.Sections.Concat(hold.ReferenceSpline.Sections).OfType<RhythmGameSplineCurveSection>());
        // Builds the active path for 1000 times from 0 to almost 2 s, so that a section lost or
        // returned twice on the way would show up below.
        for (var i = 0; i < 1000; i++) hold.InteractionSpline.GenerateActiveSpline(i / 500.0);
        Notes.CleanupInteractions();
        // Takes as many sections as the set contains. A lost section would be replaced by a
        // different one, and one returned twice would make the new set smaller.
        Assert.Equal(all, all.Select(_ => (IRhythmGameSplineSection)pool.GetCurveSection()).ToHashSet());
    }
}
