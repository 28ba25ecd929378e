using System.Globalization;
using Vantor.Platforms;
using static Kestrine.Game.Events.GameControllerState;

namespace Kestrine.Play.Tests;

/// <summary>Everything that can happen between the first and the last note of a song.</summary>
public sealed class FlowTests : PlayedGame
{
    static BeatmapTemplate Chart => Config.SongConfig.Beatmaps[0];

    static Bot Start(Func<Interaction, double?>? error = null)
    {
        Open(Chart);
        Bot bot = new(Play) { Error = error ?? (_ => 0) };
        Run(bot, () => Controller.CurrentState == Playing, 20);
        return bot;
    }

    static void PlayTo(Bot? bot, double songTime) => Run(bot, () => Controller.SongTime >= songTime, songTime + 20);

    [Fact]
    public void A_paused_song_resumes_a_little_earlier_without_costing_points()
    {
        var bot = Start();
        PlayTo(bot, 20);
        while (Play.Resolve<NoteTouches>()!.AreTouchesCurrentlyOnInteractions)
        {
            bot.Play();
            Engine.Frame();
        }
        Press<RhythmGameHUD>("Pause");
        Assert.Equal(Paused, Controller.CurrentState);
        var pausedAt = Controller.SongTime;
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Equal(pausedAt, Controller.SongTime);
        Press<RhythmGameHUD>("Resume");
        Run(bot, () => Controller.CurrentState == Playing, 10);
        Assert.InRange(Controller.SongTime, pausedAt - 2.1, pausedAt - 1.5);
        Run(bot, () => Flow.Result != null);
        Assert.Equal(Chart.GetMaxScore(), Flow.Result!.ScoreForInteractions);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Players_who_hold_a_note_with_a_key_or_the_mouse_can_still_pause_the_song(bool byKey)
    {
        Interaction? held = null;
        var bot = Start(note => note == held ? null : 0);
        var notes = Play.Resolve<GameInteractionController>()!.Interactions;
        held = notes.First(note => note is HoldInteraction && notes.All(other =>
            other == note || other.Info.EndExecuteTime < note.Info.StartExecuteTime - 0.2
                || other.Info.StartExecuteTime > note.Info.StartExecuteTime + 0.2));
        PlayTo(bot, held.Info.StartExecuteTime);
        var lane = held.Info.FirstLaneIndex;
        if (byKey) Input.Inject(new[] { Key.A, Key.S, Key.D }[lane], true);
        else Input.Inject(0, TouchPhase.Began, bot.PlaceOf(lane));
        Run(null, () => held.IsBeingHandled, 0.2);
        Input.Inject(Key.Escape, true);
        Engine.Frame();
        Assert.Equal(Paused, Controller.CurrentState);
    }

    /// <summary>On a French keyboard, the A is in the row above the lanes' keys.</summary>
    [Fact]
    public void Lane_keys_have_the_same_places_on_a_French_keyboard_and_are_shown_with_its_letters()
    {
        (platform.Letters[Key.A], platform.Letters[Key.Q]) = (Key.Q, Key.A);
        // The keys are only explained to players who use a mouse, so this simulates a click.
        foreach (var phase in (TouchPhase[])[TouchPhase.Began, TouchPhase.Ended]) Input.Inject(0, phase, default);
        Open(Config.SongConfig.Beatmaps[0]);
        Run(null, () => Controller.CurrentState == SongIntro && Play.Resolve<RhythmGameIntroHUD>()!.CanClose());
        string[] shown = [.. Play.Resolve<RhythmGameIntroHUD>()!.GetAllInChildren<TamberText>().Select(static text => text.Text)];
        Assert.Superset(
            new HashSet<string> { "Hold a tile, or Q + D, to begin", "Q", "S", "D", "or J K L · Arrow keys swipe" }, shown.ToHashSet());
        foreach (var key in (Key[])[Key.Q, Key.D]) Input.Inject(key, true);
        Run(null, () => Controller.CurrentState == Playing, 10);
    }

    /// <summary>
    /// Plays a ribbon that leads from the left lane to the right lane, from second 3 to second 6, and then a tap on the left lane. In the
    /// presses, a capital letter means that the key is pressed, and a small letter that it is released.
    /// </summary>
    [Theory]
    [InlineData(FlickDirection.None, "A:3 J:6 a:6.05 j:6.1", true)]
    // The player changes keys on the way: the next key is pressed before or after the previous key is released.
    [InlineData(FlickDirection.None, "A:3 S:4.2 a:4.3 D:4.7 s:4.8 A:5.97 a:6.1 d:6.1", true)]
    [InlineData(FlickDirection.None, "A:3 a:4.3 S:4.35 s:4.7 D:4.75 d:5.92 A:6 a:6.1", true)]
    [InlineData(FlickDirection.Up, "A:3 S:4.2 a:4.3 D:4.7 s:4.8 A:5.97 Up:6 a:6.1 d:6.1", true)]
    [InlineData(FlickDirection.None, "A:3 a:4.3 A:6 a:6.1", false)]
    public void Keys_can_hold_a_ribbon_while_it_changes_lanes(FlickDirection end, string presses, bool isHeldToItsEnd)
    {
        Open(ChartOf(
            Gallery.Play.Chart.SwitchHold(end, (6, 1), (8, 1), (9, 2), (10, 3), (12, 3)), Gallery.Play.Chart.Tap(12, 1)));
        Run(new(Play) { Error = _ => null }, () => Controller.CurrentState == Playing, 20);
        var notes = Play.Resolve<GameInteractionController>()!.Interactions;
        foreach (var press in presses.Split(' '))
        {
            var keyAndTime = press.Split(':');
            var time = double.Parse(keyAndTime[1], CultureInfo.InvariantCulture);
            Run(null, () => Controller.SongTime >= time, 20);
            Input.Inject(Enum.Parse<Key>(keyAndTime[0], ignoreCase: true), char.IsUpper(press[0]));
        }
        Run(null, () => Flow.Result != null);
        var full = (end == FlickDirection.None ? 50 : 100) + 10 * notes[0].Info.IntermediateBeatTimes.Count;
        Assert.Equal(isHeldToItsEnd, notes[0].Score == full);
        Assert.Equal((end == FlickDirection.None ? 2 : 3, ScoreType.APLUS), (Scoring.MaxScoringStreak, notes[1].ScoreType));
    }

    /// <summary>
    /// The longest streak is counted from 0 after an inexact hit, even if that hit comes too soon after another one to lower the
    /// multiplier.
    /// </summary>
    [Fact]
    public void The_longest_streak_contains_no_inexact_hit()
    {
        Open(ChartOf([.. Enumerable.Range(0, 71).Select(static i => Gallery.Play.Chart.Tap(6 + i, 1 + i % 3))]));
        Run(new(Play) { Error = static note => note.Info.Id is 30 or 32 ? 0.17 : 0 }, () => Flow.Result != null);
        Assert.Equal((2, 69), (Flow.Result!.ScoreTypeCounts[ScoreType.C], Flow.Result.ScoreTypeCounts[ScoreType.APLUS]));
        Assert.Equal(38, Flow.Result.MaxStreak);
    }

    [Fact]
    public void A_song_pauses_when_its_window_is_minimised_or_loses_focus()
    {
        var bot = Start();
        PlayTo(bot, 10);
        platform.Send(new(PlatformEventKind.Minimised, 0));
        Engine.Frame();
        Assert.Equal(Paused, Controller.CurrentState);
        platform.Send(new(PlatformEventKind.Restored, 0));
        Engine.Frame();

        // The window can also lose the focus while the song is about to resume.
        Controller.OnResumeButtonPressed();
        Run(null, () => Time.FrameCount % 10 == 0, 1);
        platform.Send(new(PlatformEventKind.FocusLost, 0));
        for (var i = 0; i < 300; i++) Engine.Frame();
        Assert.Equal(Paused, Controller.CurrentState);
        Controller.OnResumeButtonPressed();
        Run(bot, () => Controller.CurrentState == Playing, 10);
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(false, false)]
    // Chart authors listen to the song while they work in another window.
    [InlineData(true, true)]
    [InlineData(true, false)]
    public void A_stall_or_lost_focus_pauses_a_song_unless_its_chart_is_being_written(bool isBeingWritten, bool stalls)
    {
        PlayTo(Start(), 5);
        Play.Resolve<GameSetup>()!.IsBeingWritten = isBeingWritten;
        if (stalls) Time.Step = 2;
        else platform.Send(new(PlatformEventKind.FocusLost, 0));
        Engine.Frame();
        Time.Step = 1 / 60.0;
        Assert.Equal(isBeingWritten ? Playing : Paused, Controller.CurrentState);
    }

    [Theory]
    [InlineData(720, 1680)]
    [InlineData(960, 1280)]
    public void All_lanes_stay_visible_if_the_windows_proportions_change_during_a_song(int width, int height)
    {
        var bot = Start();
        PlayTo(bot, 5);
        var camera = Play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        var track = Play.Resolve<TrackSplineData>()!;
        var perfect = track.CalculatePositionAndOrientOnSpline(track.SplineProgressOfPerfect);
        float WidthOfTrack() =>
            2 * (camera.WorldToScreen(perfect.position + perfect.side * track.FullTrackWidth / 2).X / Display.Width - 0.5f);
        var before = WidthOfTrack();
        Assert.InRange(before, 0.7f, 0.95f);

        var shape = Display.Width / (float)Display.Height;
        platform.Resize(width, height);
        PlayTo(bot, 10);
        Assert.Equal(before, WidthOfTrack(), 0.001f);
        // The picture keeps its proportions, so the tiles aren't distorted.
        Assert.Equal(shape, Display.Width / (float)Display.Height, 0.001f);
        Assert.True(Display.Width <= width && Display.Height <= height);
        var circle = Play.Resolve<RhythmGameHUD>()!.Object.Find("Visuals/Central/Circle")!;
        Assert.Equal(
            Config.GameConfig.TopOfFunnelConfig.HUDCircleHeightToScreenHeight, circle.Rect!.Height / circle.Parent!.Rect!.Height, 0.001f);
        Run(bot, () => Flow.Result != null);
        Assert.Equal(Chart.GetMaxScore(), Flow.Result!.ScoreForInteractions);
    }

    static void Press<T>(string button) where T : Component =>
        Play.Resolve<T>()!.GetAllInChildren<UIButton>(true).Single(found => found.Name == button).OnTapped();

    static void Answer(string button)
    {
        Run(null, Play.Resolve<RhythmGamePauseConfirmationScreen>()!.CanClose, 5);
        Press<RhythmGamePauseConfirmationScreen>(button);
        Run(null, () => Play.Resolve<RhythmGamePauseConfirmationScreen>()!.State == ScreenState.Inactive, 5);
    }

    [Fact]
    public void A_song_does_not_begin_after_the_player_has_quit_its_intro()
    {
        Open(Chart);
        Run(null, () => Controller.CurrentState == SongIntro && !Session.Resolve<InteractionLocker>()!.Locked, 20);
        Press<RhythmGameIntroHUD>("Quit");
        Bot bot = new(Play);
        for (var i = 0; i < 300; i++) bot.PlayFrame();
        Assert.Equal(SongIntro, Controller.CurrentState);
    }

    [Fact]
    public void A_player_who_quits_a_song_early_is_asked_for_confirmation()
    {
        PlayTo(Start(), 5);
        Controller.HandlePause();
        Press<RhythmGameHUD>("Quit");
        var lostPlay = Play.Resolve<RhythmGamePauseConfirmationScreen>()!.GetAllInChildren<EventPlayAddon>(true).Single().Object;
        Assert.False(lostPlay.Active);
        Answer("No");
        Assert.Equal(Paused, Controller.CurrentState);
        foreach (var (liveOpsEvent, cost, answer) in new (BaseLiveOpsEventTemplate, string, string)[]
        {
            (new LiveOpsLeaderboardEventTemplate(), "pause-confirm-event", "No"),
            (new LiveOpsTotaliserEventTemplate(), "pause-confirm-tour", "Yes"),
        })
        {
            Play.Resolve<GameSetup>()!.AssociatedLiveOpsEvent = liveOpsEvent;
            Press<RhythmGameHUD>("Quit");
            Assert.True(lostPlay.Active);
            Assert.Equal(TamberLang.GetTranslator(cost).ToString(), lostPlay.Get<TamberText>()!.Text);
            Answer(answer);
        }
        Assert.Equal((Results, SongResultType.Fail), (Controller.CurrentState, Flow.Result!.ResultType));
    }

    [Fact]
    public void A_song_restarted_from_the_pause_menu_has_no_streak_and_can_still_be_played_perfectly()
    {
        PlayTo(Start(), 30);
        Assert.True(Scoring.ScoringStreakTracker.Streak > 30);
        Controller.HandlePause();
        Press<RhythmGameHUD>("Restart");
        Answer("Yes");
        Run(null, () => Controller.CurrentState == Playing, 10);
        Assert.Equal(0, Play.Resolve<RhythmGameHUD>()!.Object.Find("Visuals/Central/Circle/Streak/Ring")!.Get<Image>()!.FillAmount, 0.05f);
        Run(new Bot(Play), () => Flow.Result != null);
        Assert.Equal(Chart.GetMaxScore(), Flow.Result!.ScoreForInteractions);
    }

    [Fact]
    public void The_pause_menu_is_hidden_during_a_confirmation_and_returns_if_the_player_declines()
    {
        PlayTo(Start(), 5);
        Controller.HandlePause();
        var pause = Play.Resolve<RhythmGameHUD>()!.Object.Find("Paused/Panel")!;
        foreach (var button in (string[])["Quit", "Restart", "Restart"])
        {
            Assert.True(pause.Active);
            Press<RhythmGameHUD>(button);
            Assert.False(pause.Active);
            Answer("No");
        }
        Press<RhythmGameHUD>("Restart");
        Answer("Yes");
        Run(null, () =>
        {
            Assert.False(pause.Active);
            return Controller.CurrentState == Playing;
        }, 10);
        Controller.HandlePause();
        Assert.True(pause.Active);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Checkpoints_are_rewarded_only_if_at_least_one_note_was_hit(bool isHit)
    {
        Interaction? first = null;
        var bot = Start(note => note == first ? 0 : null);
        if (isHit) first = Play.Resolve<GameInteractionController>()!.Interactions.MinBy(static note => note.Info.StartExecuteTime);
        Run(bot, () => Flow.Result != null);
        Assert.Equal((SongResultType.TotallyComplete, Chart.GetNumStars()), (Flow.Result!.ResultType, Flow.Result.CheckpointReached));
        Assert.Equal(
            isHit ? (Chart.GetNumStars(), Flow.Result.AbsoluteMaxScoreForStages) : (0, 0),
            (Flow.Result.CheckpointsEarned, Flow.Result.ScoreForStages));
    }

    [Fact]
    public void A_player_who_failed_a_song_can_continue_or_end_it()
    {
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        Open(Chart);
        // The bot starts the song with both thumbs, and then misses every note.
        Bot bot = new(Play) { Error = _ => null };
        var said = "";
        var missed = Play.Resolve<RhythmGameMissedUI>()!;
        Run(bot, () =>
        {
            if (missed.CanClose()) said = missed.GetInChildren<TamberText>()!.Text;
            return Flow.Continue != null;
        }, 30);
        Assert.Equal("Tap each tile as it reaches the bright line", said);
        var failedAt = Play.Resolve<GameInteractionController>()!.Interactions[0].Info.StartExecuteTime;
        Assert.Equal(Failed, Controller.CurrentState);

        Flow.Continue!();
        Bot better = new(Play);
        Run(better, () => Controller.CurrentState == Playing, 10);
        Assert.InRange(Controller.SongTime, 0, failedAt);
        PlayTo(better, failedAt + 5);
        Assert.Equal(0, Scoring.ScoreTypeCounts[ScoreType.Miss]);

        Flow.End = null;
        Run(null, () => Flow.End != null, 30);
        Flow.End!();
        Assert.Equal((Results, SongResultType.Fail), (Controller.CurrentState, Flow.Result!.ResultType));
    }

    [Fact]
    public void A_missed_swipe_turns_off_its_lanes_light_even_if_the_finger_stays_down()
    {
        Open(ChartOf(Gallery.Play.Chart.Tap(8, 1, FlickDirection.Up), Gallery.Play.Chart.Tap(16, 1)));
        Bot bot = new(Play) { Gestures = static note => note is FlickInteraction ? [new(4, TouchPhase.Began)] : [] };
        var light = Play.Resolve<TrackViewBendyRhythmGame>()!.LanesFeedback!.GetLaneFeedback(0)!;
        PlayTo(bot, 4.1);
        Assert.True(light.ShowingHighlight);
        PlayTo(bot, 6);
        Assert.False(light.ShowingHighlight);
    }

    [Fact]
    public void A_missed_swipe_does_not_turn_off_the_light_of_a_hold_on_the_same_lane()
    {
        Open(ChartOf(Gallery.Play.Chart.Tap(8, 1, FlickDirection.Up), Gallery.Play.Chart.Hold(9, 16, 1)));
        Bot bot = new(Play) { Gestures = static note => note is FlickInteraction ? [new(4, TouchPhase.Began)] : null };
        PlayTo(bot, 7);
        Assert.True(Play.Resolve<TrackViewBendyRhythmGame>()!.LanesFeedback!.GetLaneFeedback(0)!.ShowingHighlight);
    }

    [Fact]
    public void A_song_without_any_touch_ends_with_a_score_of_0()
    {
        Run(Start(_ => null), () => Flow.Result != null);
        Assert.Equal(0, Flow.Result!.ScoreForInteractions);
        Assert.Equal(Play.Resolve<GameInteractionController>()!.InteractionCount, Flow.Result.ScoreTypeCounts[ScoreType.Miss]);
        Assert.Empty(Play.Resolve<VisibleInteractions>()!.Notes);
    }

    [Fact]
    public void A_retry_starts_with_a_score_of_0()
    {
        Run(Start(note => note.Info.Id % 2 == 0 ? 0 : null), () => Flow.Result != null);
        Assert.True(Flow.Result!.ScoreForInteractions < Chart.GetMaxScore());
        Assert.Equal(Chart.GetInteractionData().Length, CountNotes(Flow.Result));
        Flow.AboutToRetry!();
        var retry = Routine.Start(Flow.Retry!());
        Flow.Result = null;
        Run(null, () => retry.IsDone, 10);
        Run(new Bot(Play), () => Flow.Result != null);
        Assert.Equal(Chart.GetMaxScore(), Flow.Result!.ScoreForInteractions);
        Assert.Equal(0, Flow.Result.ScoreTypeCounts[ScoreType.Miss]);
    }

    [Fact]
    public void A_chart_stored_in_a_separate_asset_is_loaded_before_the_play()
    {
        var beatmap = (BeatmapTemplate)Chart.DeepCopy();
        Assets.Provide("own/chart", new TextAsset("own/chart", Chart.BeatmapVariantReference!.InteractionsReference!.ToBytes()));
        beatmap.BeatmapVariantReference = new BeatmapVariant
        {
            MaxNumLanes = 3, InteractionsReference_id = 98765, InteractionsAsset = new VantorAsset { id = "own/chart" },
        };
        Open(beatmap);
        Assert.Equal(Chart.GetInteractionData().Length, Play.Resolve<GameInteractionController>()!.InteractionCount);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_restarted_song_pauses_only_if_the_window_is_out_of_focus(bool isAway)
    {
        PlayTo(Start(), 5);
        platform.Send(new(PlatformEventKind.FocusLost, 0));
        Engine.Frame();
        platform.Send(new(PlatformEventKind.FocusGained, 0));
        Press<RhythmGameHUD>("Restart");
        Answer("Yes");
        if (isAway) platform.Send(new(PlatformEventKind.FocusLost, 0));
        Run(null, () => Controller.CurrentState is Playing or Paused, 20);
        for (var i = 0; i < 30; i++) Engine.Frame();
        Assert.Equal(isAway ? Paused : Playing, Controller.CurrentState);
    }

    /// <summary>
    /// Three notes begin at the same time: a tap, a hold and another tap. If a lane is touched again, the finger that hit its note is
    /// lifted first.
    /// </summary>
    [Theory]
    [InlineData("123", "")]
    [InlineData("12", "3")]
    [InlineData("12", "23")]
    [InlineData("3", "12")]
    public void A_song_that_waits_at_a_chord_waits_only_for_the_notes_that_were_not_hit(string hit, string touchedThen)
    {
        Open(ChartOf(
            Gallery.Play.Chart.Tap(8, 1), Gallery.Play.Chart.Hold(8, 12, 2), Gallery.Play.Chart.Tap(8, 3), Gallery.Play.Chart.Tap(16, 1)));
        Play.Resolve<GameBehaviourOptions>()!.BlockAndStop = true;
        var notes = Play.Resolve<GameInteractionController>()!.Interactions;
        Bot bot = new(Play) { Error = note => note == notes[3] || hit.Contains($"{note.Info.FirstLaneIndex + 1}") ? -0.03 : null };
        Run(bot, () => Controller.CurrentState == WaitingForInputOnInteractions || Controller.SongTime > 4.5, 20);
        Assert.Equal(touchedThen == "", Controller.CurrentState == Playing);
        if (hit.Intersect(touchedThen).Any())
        {
            Input.Inject(Bot.FirstFinger + notes[1].Info.Id, TouchPhase.Ended, bot.PlaceOf(1));
            Engine.Frame();
        }
        for (var i = 0; i < touchedThen.Length; i++)
        {
            Assert.Equal(WaitingForInputOnInteractions, Controller.CurrentState);
            Input.Inject(1 + i, TouchPhase.Began, bot.PlaceOf(touchedThen[i] - '1'));
            Engine.Frame();
        }
        Run(bot, () => Flow.Result != null, 20);
        Assert.Equal((0, 3 * 50 + 50 + 4 * 10), (Scoring.ScoreTypeCounts[ScoreType.Miss], notes.Sum(static note => note.Score)));
    }

    public static TheoryData<GameInteractionType> HeldKinds =>
        [GameInteractionType.Hold, GameInteractionType.HoldFlick, GameInteractionType.SwitchHold, GameInteractionType.SwitchHoldFlick];

    /// <summary>Creates a note that is held from second 3 to second 10.</summary>
    static InteractionData LongNote(GameInteractionType kind)
    {
        var end = kind is GameInteractionType.HoldFlick or GameInteractionType.SwitchHoldFlick ? FlickDirection.Up : FlickDirection.None;
        return kind is GameInteractionType.Hold or GameInteractionType.HoldFlick
            ? Gallery.Play.Chart.Hold(6, 20, 1, end) : Gallery.Play.Chart.SwitchHold(end, (6, 1), (12, 2), (20, 2));
    }

    /// <summary>
    /// Plays a song with a long note that carries an event's tile. The player can be interrupted while holding the note, and can then play
    /// the note again or miss it.
    /// </summary>
    static (int Points, int EventPoints, int Hits, int Misses, int Notes, int Streak) PlayLongNote(
        GameInteractionType kind, bool isInterrupted, bool isPlayedAgain, HeadlessPlatform platform)
    {
        Open(ChartOf(LongNote(kind), Gallery.Play.Chart.Tap(10, 3), Gallery.Play.Chart.Tap(24, 3)),
            liveOpsEvent: Config.LiveOpsEventConfig.LiveOpsEvents.OfType<LiveOpsTotaliserEventTemplate>().First());
        var notes = Play.Resolve<GameInteractionController>()!.Interactions;
        notes.ForEach(static note => note.SetIsStar(-1));
        notes[0].SetTotaliseEventTile();
        Bot bot = new(Play);
        PlayTo(bot, 9);
        if (isInterrupted)
        {
            platform.Send(new(PlatformEventKind.FocusLost, 0));
            Engine.Frame();
            Assert.Equal(Paused, Controller.CurrentState);
            platform.Send(new(PlatformEventKind.FocusGained, 0));
            Controller.OnResumeButtonPressed();
            Run(null, () => Controller.CurrentState == Playing, 10);
            Assert.InRange(Controller.SongTime, 0, 2);
        }
        if (!isPlayedAgain) bot = new(Play) { Error = note => note.Info.Id == 0 ? null : 0 };
        Run(bot, () => Flow.Result != null);
        var counts = Flow.Result!.ScoreTypeCounts;
        return (Flow.Result.ScoreForInteractions, Play.Resolve<RhythmGameTotaliserEventTilesSystem>()!.Points, counts[ScoreType.APLUS],
            counts[ScoreType.Miss], CountNotes(Flow.Result), Flow.Result.MaxStreak);
    }

    [Theory]
    [MemberData(nameof(HeldKinds))]
    public void A_held_note_can_be_played_again_after_an_interruption_but_counts_once(GameInteractionType kind)
    {
        var undisturbed = PlayLongNote(kind, isInterrupted: false, isPlayedAgain: true, platform);
        Assert.Equal((0, 3, true), (undisturbed.Misses, undisturbed.Notes, undisturbed.EventPoints > 0));
        Assert.Equal(undisturbed, PlayLongNote(kind, isInterrupted: true, isPlayedAgain: true, platform));
        var missed = PlayLongNote(kind, isInterrupted: true, isPlayedAgain: false, platform);
        Assert.Equal((0, 2, 1, 3), (missed.EventPoints, missed.Hits, missed.Misses, missed.Notes));
    }

    /// <summary>A note that was reset during automatic play must not continue to play itself.</summary>
    [Theory]
    [MemberData(nameof(HeldKinds))]
    public void Notes_no_longer_play_themselves_after_automatic_play_was_switched_off(GameInteractionType kind)
    {
        Open(ChartOf(LongNote(kind), Gallery.Play.Chart.Tap(24, 3)));
        Controller.OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
        Controller.EndIntroAndStartGamePlay();
        Run(null, () => Controller.SongTime > 5, 20);
        Controller.OverrideInteractionGradingType(InteractionGradingType.Normal);
        Controller.HandlePause();
        Controller.OnResumeButtonPressed();
        Run(null, () => Flow.Result != null);
        Assert.Equal((0, 2), (Flow.Result!.ScoreTypeCounts[ScoreType.APLUS], Flow.Result.ScoreTypeCounts[ScoreType.Miss]));
    }
}
