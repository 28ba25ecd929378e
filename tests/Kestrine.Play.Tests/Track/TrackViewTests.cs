/*
 * Tests the track's views against the real templates: finding touches, lane lights, equaliser
 * bars, sprites on notes, beat lines and the perfect bar. The constructor binds the services,
 * loads a chart, creates the track and the stage, announces the data with a signal and runs one
 * frame; the tests rely on that order. They then fetch a view with Part and drive it with explicit
 * song times, so most results don't depend on the clock. Charts here run at half a second per
 * beat.
 */
using static Kestrine.Play.Notes.RhythmGameTweakables;

namespace Kestrine.Play.Tests.Track;

/// <summary>The game's own track and stage, in a play without a window.</summary>
public sealed class TrackViewTests : PlayTest
{
    readonly SceneObject track, stage;

    public TrackViewTests()
    {
        Container.Bind<TesselAssetLoader>().Lazy();
        Container.Bind<VantorFactory>().Lazy();
        Container.Bind<IStreamableImageController>().From<ShippedImages>().Lazy();
        Container.Bind<RhythmGameMaterialProvider>().FromMethod(
            _ => Add("play/rhythm_game_material_provider").Get<RhythmGameMaterialProvider>()!).Lazy();
        Container.Bind<StreamingSessionUtils>().Lazy();
        Container.Bind<SessionTrackSkinAssetLoader>().Lazy();
        Container.BindTrackAndStage();
        Load(Chart());
        track = Add("play/track");
        stage = Add("play/stage");
        // The views must exist before this signal is dispatched, since it hands them the track,
        // the lanes and the chart. The frame after it lets them finish their setup.
        Get<Signal<RhythmGameDataChange_Event>>().Dispatch(new(Track, Lanes, Instance));
        Engine.Frame();
    }

    TrackSplineBeatmapData Lanes => Get<TrackSplineBeatmapData>();

    SceneObject Add(string template) => Assets.Load<Template>(template)!.Instantiate(prepare: Container.Inject);

    /// <summary>
    /// The argument true includes inactive objects, so views that are hidden at first are found as
    /// well.
    /// </summary>
    T Part<T>() where T : class => track.GetInChildren<T>(true)!;

    [Theory]
    [InlineData(0, -1)]
    [InlineData(1, 0)]
    [InlineData(2, 1)]
    public void The_lane_and_the_progress_along_the_track_are_found_for_a_touch(int lane, int side)
    {
        // Makes a round trip: a lane's point at the perfect position is projected to the screen,
        // and the touch there must lead back to it. Lane 0 lies one lane width to the negative
        // side of the spline, lane 1 on it and lane 2 on the positive side.
        var perfect = Track.CalculatePositionAndOrientOnSpline(Track.SplineProgressOfPerfect);
        var screen = Get<RhythmGameAsset>().InteractionCamera.WorldToScreen(Lanes.GetInteractionPointOnLane(perfect, lane));
        var touch = Part<TrackViewBendyRhythmGame>().GetTouchOnTrack(screen);
        Assert.True(touch.OnTrack);
        Assert.Equal(Track.SplineProgressOfPerfect, touch.SplineProgress, 0.001f);
        Assert.Equal(side * Lanes.LaneWidth, touch.DistanceFromSpline, 0.01f);
        Assert.Equal(lane, Lanes.GetLaneIndexFromOffset(touch.DistanceFromSpline));
    }

    [Fact]
    public void A_touch_beside_the_track_counts_for_the_outer_lane_but_a_touch_above_it_does_not_count()
    {
        var screen = Get<RhythmGameAsset>().InteractionCamera.PixelRect;
        // Screen heights grow upwards. At 60% of the height, the left edge is beside the track and
        // counts for lane 0; one pixel below the top, it is above the track's far end.
        var beside = Part<TrackViewBendyRhythmGame>().GetTouchOnTrack(new(1, screen.Height * 0.6f, 0));
        Assert.Equal((true, 0), (beside.OnTrack, Lanes.GetLaneIndexFromOffset(beside.DistanceFromSpline)));
        Assert.False(Part<TrackViewBendyRhythmGame>().GetTouchOnTrack(new(1, screen.Height - 1, 0)).OnTrack);
    }

    [Fact]
    public void The_track_does_not_wait_for_images_of_a_skin_that_was_replaced()
    {
        var target = Part<TrackAccuracyTargetView>();
        target.RefreshSkin(new(Root) { tapZoneImage = new(Root) { id = "cosmetics/skins/piano" } }, force: false);
        // No frame has run since the request, so the image is still awaited. The second skin has
        // no image, and must end the wait without an answer to the first request.
        Assert.True(target.IsLoadingTrackSkin);
        target.RefreshSkin(new(Root), force: false);
        Assert.False(target.IsLoadingTrackSkin);
    }

    [Fact]
    public void The_light_on_a_lane_fades_with_the_songs_time_and_goes_out_after_a_rewind()
    {
        var lights = Part<TrackControllerViewLanesFeedback>();
        var light = lights.GetLaneFeedback(1)!.Object.GetInChildren<RhythmGameSpriteElement>(true)!;
        lights.HighlightLaneTemporarily(1, 10, Color.White);
        // The light starts at 10, is at half strength after 0.2 s and is switched off by 0.4 s.
        lights.TickVisual(10.2);
        Assert.Equal(0.5f, light.Tint.A, 0.01f);
        lights.TickVisual(10.4);
        Assert.False(light.Object.Active);

        lights.HighlightLaneTemporarily(1, 10, Color.White);
        // 9.9 is before the light's start, which happens when the song is rewound. The light must
        // go out then and not wait for its time to come again.
        lights.TickVisual(9.9);
        Assert.False(light.Object.Active);
    }

    [Fact]
    public void A_lanes_light_can_be_turned_off_after_the_setting_for_lights_was_disabled()
    {
        var lights = Part<TrackControllerViewLanesFeedback>();
        lights.StartLaneHighlight(1, 0, 5, Color.White);
        Get<DeviceSettings>().Developer.DebugSettings_LaneFeedback.Value = false;
        // The arguments are the finger, the lane and the time. With the setting off, finger 2 must
        // not light lane 1, but finger 1 must still be able to release the light it got earlier.
        lights.StartLaneHighlight(2, 1, 5, Color.White);
        Assert.False(lights.GetLaneFeedback(1)!.ShowingHighlight);
        lights.StopHighlight(1, 6);
        lights.TickVisual(6.4);
        Assert.False(lights.GetLaneFeedback(0)!.ShowingHighlight);
    }

    [Fact]
    public void Only_two_fingers_can_have_moving_lights_at_the_same_time()
    {
        var lights = Part<TrackControllerViewLanesFeedback>();
        // The lights for lanes come first, followed by two moving ones at the indices NumLanes and
        // NumLanes + 1.
        int Lit() => Enumerable.Range(0, Lanes.NumLanes + 2).Count(i => lights.GetLaneFeedback(i)!.ShowingHighlight);
        for (var finger = 1; finger <= 3; finger++) lights.HighlightDynamicLane(finger, 0, 5, Color.White);
        Assert.Equal(2, Lit());
        lights.StopHighlight(1, 5);
        // The tick one second after the stop lets the light of finger 1 fade out. That makes a
        // moving light free for finger 3, which got none before.
        lights.TickVisual(6);
        Assert.Equal(1, Lit());
        lights.HighlightDynamicLane(3, 0, 6, Color.White);
        Assert.Equal(2, Lit());
    }

    [Fact]
    public void The_light_follows_a_finger_that_leaves_its_lane()
    {
        var lights = Part<TrackControllerViewLanesFeedback>();
        lights.StartLaneHighlight(1, 0, 5, Color.White);
        // Finger 1 now spans lanes 0 and 1, so its light must pass from the fixed light of lane 0
        // to a moving one, not show on both.
        lights.HighlightDynamicLanes(1, 0, 1, 5, Color.White);
        lights.TickVisual(5.2);
        Assert.Equal([false, true], [lights.GetLaneFeedback(0)!.ShowingHighlight, Enumerable.Range(Lanes.NumLanes, 2)
            .Any(i => lights.GetLaneFeedback(i)!.ShowingHighlight)]);
    }

    /// <summary>
    /// Hiding the HUD leaves the bars alone, so the second row tests the device's limit by itself.
    /// Hiding the whole track takes the bars with it.
    /// </summary>
    [Theory]
    [InlineData(Tweakable.HUD, true, true)]
    [InlineData(Tweakable.HUD, false, false)]
    [InlineData(Tweakable.Track, true, false)]
    [InlineData(Tweakable.TrackEqualizer, true, false)]
    public void Equaliser_bars_are_shown_only_if_the_settings_and_the_device_allow_it(Tweakable hidden, bool affordable, bool shown)
    {
        Get<KestrineFeatureScaling>().Module = new() { GameTrackEq = affordable };
        Get<RhythmGameTweakables>().DisableTweakableVisuals(hidden);
        Assert.Equal(shown, Part<TrackEqualizer>().Object.Find("Bars")!.Active);
    }

    [Fact]
    public void The_equaliser_bars_use_the_last_visual_intensity_that_was_set_in_a_frame()
    {
        var bars = Part<TrackEqualizer>();
        var before = bars.FractionOfTrackForEqualizer;
        // Both changes arrive before a frame runs, so the 0 must win and the bars must end where
        // they began.
        bars.VisualIntensityChanged(3, instant: false);
        bars.VisualIntensityChanged(0, instant: false);
        for (var end = Time.Now + 1; Time.Now < end;) Engine.Frame();
        Assert.Equal(before, bars.FractionOfTrackForEqualizer);

        bars.VisualIntensityChanged(3, instant: false);
        // The change is not instant, so the bars get a second of frames to reach their new size.
        for (var end = Time.Now + 1; Time.Now < end;) Engine.Frame();
        Assert.Equal(1, bars.FractionOfTrackForEqualizer);
    }

    /// <summary>
    /// The hold lasts from beat 4 to beat 6. The y of the note's anchor runs from 0 at its start to
    /// 1 at its end, and 2 has the same effect as 1. In the last row the sprite's anchor is at its
    /// side, which moves a sprite of two lanes' width by half of that, one lane.
    /// </summary>
    [Theory]
    [InlineData("0.5 0", "0.5 0.5", 4, 0)]
    [InlineData("0.5 1", "0.5 0.5", 6, 0)]
    [InlineData("0.5 2", "1 0.5", 6, 1)]
    public void A_sprite_is_placed_at_the_chosen_point_of_its_note(string onNote, string onSprite, int beatAtPerfect, float lanesAside)
    {
        Load(Chart(Hold(4, 6, lane: 2)));
        var follower = Template.Parse("follower", $"""
            <Template id="follower">
              <SplineFollowSprite spriteRenderer="#." size="2 1" interactionAnchor="{onNote}" spriteAnchor="{onSprite}"/>
              <SpriteRenderer sprite="@track/glow"/>
            </Template>
            """).Instantiate(prepare: Container.Inject).Get<SplineFollowSprite>()!;
        // Turns beats into seconds: beat 4 is at 2 s and beat 6 at 3 s, when that end of the note
        // is at the perfect position.
        follower.UpdateMesh(Notes.Interactions[0], beatAtPerfect * 0.5);
        var perfect = Track.CalculatePositionAndOrientOnSpline(Track.SplineProgressOfPerfect).position;
        Assert.Equal(0, Vector3.Distance(perfect + new Vector3(lanesAside * Lanes.LaneWidth, 0, 0), follower.Object.Position), 0.001f);
        // The width in the template is counted in lane widths, not in world units.
        Assert.Equal(2 * Lanes.LaneWidth, follower.Object.Get<SpriteRenderer>()!.WorldBounds.Size.X, 0.001f);
    }

    [Fact]
    public void A_skin_with_a_larger_vinyl_record_keeps_that_size_when_the_window_changes()
    {
        var visualizer = stage.GetInChildren<LumoraVisualizer>(true)!;
        var size = visualizer.Object.LocalScale;
        // Stands in for a skin that enlarges the record. The scale of the whole visualizer must
        // not be derived from the record's current size, or placing it again would undo the
        // enlargement.
        visualizer.Object.Find("Record")!.LocalScale = new(2);
        var config = Config.TopOfFunnelConfig;
        visualizer.PositionAndScaleForScreen(
            Get<GameCamera>().Cam, RhythmGameHUDUtils.GetCircleHeightToScreenHeight(config),
            RhythmGameHUDUtils.GetCircleCenterYScreenHeightFraction(config));
        Assert.Equal(size, visualizer.Object.LocalScale);
    }

    [Fact]
    public void The_height_of_the_perfect_bar_depends_on_the_time_window_for_a_perfect_hit()
    {
        var target = Part<TrackAccuracyTargetRhythmGame>();
        // Distance per second: the way from the spline's start to the perfect position, divided by
        // the time a beat takes for it.
        var speed = Track.Spline.TotalLength * Track.SplineProgressOfPerfect / Lanes.DefaultTimeForBeatBetweenVisibleAndPerfect;
        var window = Config.TopOfFunnelConfig.HitAreaDefaultTime * Get<ScoringData>()
            .GetMaximumFractionOfTargetAreaForDefaultScoreType(Model.Play.ScoreType.A);
        // The bar covers the time window plus a margin of a tenth of a lane width, which the speed
        // converts into seconds.
        Assert.Equal(window + 0.1f * Lanes.LaneWidth / speed, target.PerfectZoneBarHeightInSeconds, 0.0001f);
    }

    /// <summary>
    /// Lines are four beats apart. At 10 s, beat 20 is at the perfect position, and the lines for
    /// beats 16 and 24 are 2 s past it and 2 s before it.
    /// </summary>
    [Theory]
    [InlineData(10, new[] { 16, 20, 24 })]
    [InlineData(2, new[] { 0, 4, 8 })]
    public void Beat_lines_are_at_the_right_positions_even_after_a_rewind(double songTime, int[] beats)
    {
        var view = Part<TrackBeatLineView>();
        // Ticking 7 s ahead first places the lines for later beats, so the next tick is a rewind
        // that must bring back the earlier ones.
        view.Tick(songTime + 7);
        view.Tick(songTime);
        var far = Track.Spline.Points[0];
        // Inactive lines are left out here. Positions are measured along the direction at the far
        // end and divided by the track's length, which gives a progress comparable with the
        // expected values.
        IEnumerable<float> shown = track.GetAllInChildren<RhythmGameSpriteElement>().Where(
            line => line.Object.Parent == view.Object.Find("Lines"))
            .Select(line => Vector3.Dot(line.Object.Position - far.position, far.direction) / Track.Spline.TotalLength).Order();
        double perSecond =
            (Track.SplineProgressOfPerfect - Track.SplineProgressOfVisibleStart) / Lanes.DefaultTimeForBeatBetweenVisibleAndPerfect;
        Assert.Equal(
            beats.Select(beat => Track.SplineProgressOfPerfect + (songTime - beat * 0.5) * perSecond).Order().Select(p => Math.Round(p, 3)),
            shown.Select(p => Math.Round((double)p, 3)));
    }

    [Fact]
    public void Updating_the_track_and_the_stage_allocates_nothing()
    {
        var view = Part<TrackViewBendyRhythmGame>();
        var lines = Part<TrackBeatLineView>();
        var target = Part<TrackAccuracyTargetRhythmGame>();
        void Tick(double from)
        {
            for (var i = 0; i < 120; i++)
            {
                var now = from + i / 60.0;
                // A new light every half second leaves time for the previous one to go out, so
                // starting, fading and switching off are all measured.
                if (i % 30 == 0) view.LanesFeedback!.HighlightLaneTemporarily(1, now, Color.White);
                view.Tick(now);
                lines.Tick(now);
                target.Tick(now);
            }
        }
        // The first pass covers 1 s to 3 s and lets caches and pools fill. The measured pass goes
        // on from 3 s, so it involves no rewind.
        Tick(1);
        Assert.Equal(0, AllocatedBytes.Of(() => Tick(3)));
    }
}
