/*
 * Drives the HUD of a song through scores, pauses, event points and streaks, and reads its labels,
 * buttons and ring. The constructor sends the song's data by a signal, then calls Setup and Show
 * and lets three frames pass, so tests start with a visible HUD. Changes show up some frames
 * later, so many checks depend on the number of frames between them. Event points need a second
 * HUD, added after the event has been set, because the first was made without one.
 */
using Kestrine.Rules.Songs;

namespace Kestrine.Screens.Tests.Play;

public sealed class HudTests : IDisposable
{
    readonly PlayScreensStage stage = new();
    readonly RhythmGameHUD hud;

    public HudTests()
    {
        hud = stage.Add<RhythmGameHUD>("play/rhythm_game_hud");
        stage.Get<Signal<RhythmGameDataChange_Event>>().Dispatch(
            new(stage.Get<TrackSplineData>(), stage.Get<TrackSplineBeatmapData>(), stage.Get<BeatmapInstance>()));
        hud.Setup();
        hud.Show();
        stage.Frames(3);
    }

    public void Dispose() => stage.Dispose();

    string TextOf(string path) => hud.Object.Find("Visuals/Central/Circle/" + path)!.Get<TextLabel>()!.Text;

    [Fact]
    public void Points_earned_within_two_frames_are_added_to_the_shown_score_together()
    {
        Assert.Equal("0", TextOf("Score"));
        stage.Get<GameScoring>().AddStageScore(300);
        hud.MarkScoreDirtyForNextFrame();
        stage.Frames();
        // The first 300 points aren't shown yet when these arrive. Both appear together two frames
        // later, so the label goes from 0 to 600.
        stage.Get<GameScoring>().AddStageScore(300);
        hud.MarkScoreDirtyForNextFrame();
        Assert.Equal("0", TextOf("Score"));
        stage.Frames(2);
        Assert.Equal("600", TextOf("Score"));
    }

    [Fact]
    public void Chart_authors_see_no_score_unless_they_record_the_play()
    {
        var records = stage.Get<DeviceSettings>().Developer.DebugSettings_BeatmapDeviceRecord;
        // The startup type is static and would carry over to other tests, so it is kept here and
        // put back even if a check fails.
        var usual = AppConfig.AppStartup;
        (AppConfig.AppStartup, records.Value) = (AppConfig.AppStartupType.Beatmapping, false);
        try
        {
            // Called again because the constructor's Setup ran with the usual startup type. The
            // later change of the record setting takes effect without another call.
            hud.Setup();
            stage.Frames(5);
            Assert.Equal("", TextOf("Score"));
            records.Value = true;
            stage.Frames();
            Assert.Equal("0", TextOf("Score"));
        }
        finally
        {
            (AppConfig.AppStartup, records.Value) = (usual, true);
        }
    }

    [Fact]
    public void The_back_key_pauses_and_resumes_a_song_but_does_nothing_before_the_song_begins()
    {
        var pressed = "";
        hud.OnPauseButtonPressed += () => pressed += "pause ";
        hud.OnResumeButtonPressed += () => pressed += "resume ";
        // No state has been set yet, so this press must leave no trace in the text, which would
        // otherwise have a third word.
        hud.OnBackButton();
        hud.HudState = RhythmGameHUD.StateType.Playing;
        hud.OnBackButton();
        hud.HudState = RhythmGameHUD.StateType.Paused;
        hud.OnBackButton();
        Assert.Equal("pause resume ", pressed);
    }

    [Fact]
    public void Buttons_of_the_pause_menu_cannot_be_pressed_after_the_song_has_resumed()
    {
        var calibrate = hud.Object.Find("Paused/Panel/Calibrate")!.Get<UIRect>()!;
        hud.HudState = RhythmGameHUD.StateType.Playing;
        hud.HudState = RhythmGameHUD.StateType.Paused;
        stage.Frames(30);
        Assert.True(IsInReach());
        hud.HudState = RhythmGameHUD.StateType.Playing;
        stage.Frames();
        // A frame after resuming, the button is still active, so a player could hit it. What
        // counts is that a touch at its centre no longer finds it.
        Assert.True(calibrate.Object.ActiveInHierarchy);
        Assert.False(IsInReach());

        // Searches upwards from what was hit, since that may be a child of the button.
        bool IsInReach() => EventDispatcher.Current!.FindHit(calibrate.ScreenArea.Center) is { } hit
            && hit.GetInParents<UIButton>() is { Name: "Calibrate" };
    }

    [Fact]
    public void The_pause_button_is_ignored_while_two_fingers_touch_the_screen()
    {
        var presses = 0;
        hud.OnPauseButtonPressed += () => presses++;
        var pause = hud.Object.Find("Visuals/Pause")!.Get<UIButton>()!;
        Input.Inject(1, TouchPhase.Began, new(10, 10));
        Input.Inject(2, TouchPhase.Began, new(900, 10));
        stage.Frames();
        pause.OnTapped();
        Assert.Equal(0, presses);
        // One finger stays down. Pausing works again with it, so the limit concerns two fingers
        // and not touching as such.
        Input.Inject(2, TouchPhase.Ended, new(900, 10));
        stage.Frames(2);
        pause.OnTapped();
        Assert.Equal(1, presses);
    }

    [Theory]
    [InlineData(0, "main 0")]
    [InlineData(3, "main 1")]
    [InlineData(4, "ending 0")]
    [InlineData(9, "ending 1")]
    public void The_ending_of_a_song_has_its_own_list_of_checkpoint_titles(int checkpoint, string expected)
    {
        // The expected titles hold for five stars: checkpoint 3 still takes its title from the
        // main list, and 4 is the first of the ending.
        Assert.Equal(5, stage.Beatmap.GetStars().Length);
        // Two titles for each list are fewer than the checkpoints, so numbers beyond a list must
        // get a title too: checkpoint 3 gets "main 1" and 9 gets "ending 1".
        TopOfFunnelConfigTemplate config = new(stage.Config.Root)
        {
            CheckpointTitlesLoc = [Named("main 0"), Named("main 1")],
            CheckpointTitlesEndingLoc = [Named("ending 0"), Named("ending 1")],
        };
        Assert.Equal(expected, RhythmGameHUDUtils.GetCheckpointNameLoc(checkpoint, stage.Beatmap, config)?.id);
    }

    [Fact]
    public void Event_points_add_up_while_they_are_visible_and_then_disappear()
    {
        Assert.False(hud.Object.Find("Visuals/Event")!.Active);
        // Set before the second HUD is added, which then has an event to show.
        stage.Setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate(stage.Config.Root);
        var other = stage.Add<RhythmGameHUD>("play/rhythm_game_hud");
        other.Show();
        stage.Frames(3);
        var points = other.Object.Find("Visuals/Event/Total/Points")!.Get<TextLabel>()!;
        var ticker = other.Object.Find("Visuals/Event/Ticker")!;
        var gain = ticker.Find("Gain")!.Get<TextLabel>()!;
        Assert.False(ticker.Active);

        Collect(gain: 10, points: 10);
        stage.Frames(6);
        Collect(gain: 15, points: 25);
        // The sum of 25 points times 1.5 is 37.5, shown as 37. The gain adds up both amounts
        // because the ticker was still visible.
        Assert.Equal(("37", "+37"), (points.Text, gain.Text));
        stage.Frames(30);
        Assert.True(ticker.Active);
        stage.Frames(90);
        Assert.False(ticker.Active);

        Collect(gain: 10, points: 35);
        // The ticker had disappeared, so the gain starts again with 10 times 1.5, while the total
        // goes on: 35 times 1.5 is 52.5, shown as 52.
        Assert.Equal(("52", "+15"), (points.Text, gain.Text));
        Collect(gain: 1, points: 36);
        Collect(gain: 1, points: 37);
        // Gains are added before they are multiplied and rounded down: 12 times 1.5 is 18, whereas
        // 15, 1 and 1 would give 17.
        Assert.Equal(("55", "+18"), (points.Text, gain.Text));

        // Both numbers are given without the booster: gain is the new amount and points the total
        // including it.
        void Collect(int gain, int points) =>
            stage.Get<RhythmGameTotaliserEventTilesSystem>().Hud!.Collected(
                new(CollectableType.TotaliserEvent, null!, default, 1, 2), gain, points, boosterMultiplier: 1.5f);
    }

    [Fact]
    public void Event_points_are_hidden_in_songs_outside_the_event()
    {
        var points = hud.Object.Find("Visuals/Event")!;
        // Switched on by hand, so that the check proves the HUD hides it by itself within the next
        // frames.
        points.Active = true;
        stage.Frames();
        Assert.False(points.Active);
    }

    static Translation Named(string id) => new() { id = id };

    [Fact]
    public void The_streaks_ring_fills_up_for_a_new_multiplier_and_then_starts_again_from_empty()
    {
        var colours = stage.Get<GameSongStreakColorData>();
        colours.SetupStreakColors(stage.Beatmap);
        var ring = hud.Object.Find("Visuals/Central/Circle/Streak/Ring")!.Get<Image>()!;
        hud.SetStreakMilestone(
            StreakMilestoneChangeType.Init, default, colours.GetStreakColorData(-1), colours.GetStreakColorData(0),
            colours.GetStreakColorData(0));
        hud.SetStreakCount(9);
        // The ring needs time to reach its value, here about 0.9 for a streak of 9.
        stage.Frames(180);
        Assert.InRange(ring.FillAmount, 0.87f, 0.93f);

        hud.SetStreakMilestone(
            StreakMilestoneChangeType.LevelUp, colours.GetStreakColorData(-1), colours.GetStreakColorData(0), colours.GetStreakColorData(1),
            colours.GetStreakColorData(1));
        hud.SetStreakCount(13);
        // The multiplier changes at once, before a frame has passed.
        Assert.Equal("2", TextOf("Streak/Badge/Multiplier"));
        stage.Frames(4);
        // Four frames later the ring is fuller than before, although its new value is lower. It
        // first completes the old round and then settles near 0.2 for a streak of 13.
        Assert.True(ring.FillAmount > 0.93f);
        stage.Frames(120);
        Assert.InRange(ring.FillAmount, 0.17f, 0.23f);
    }
}
