/*
 * Drives whole songs through the game controller and checks its states, its clock and the scores.
 * A test opens a small chart or a configured one, then lets Run advance frames until a condition
 * holds, with a Bot that plays the notes or with null when nobody plays. Fingers can also be
 * injected directly, followed by Wait so that frames process them. Results arrive in Flow.Result,
 * and after a fail Flow.Continue offers another try. Objects of a song come from Play, so they are
 * fetched and adjusted after Open.
 */
using Gallery.Play;
using Kestrine.Game.Sound;
using static Kestrine.Workshop.Bots.Bot;
using static Kestrine.Game.Events.GameControllerState;

namespace Kestrine.Play.Tests;

/// <summary>How the game controller reacts to fingers, and when it starts and ends a song.</summary>
public sealed class ControllerTests : PlayedGame
{
    /// <summary>
    /// The second at which a note at position 6 is due. Two positions of a chart last one second,
    /// so position 10 is second 5. Lanes count from 1 in charts, but from 0 in PlaceOf.
    /// </summary>
    const double At = 3;

    static AudioTemplate Audio => Config.GameConfig.Audio;
    static Model.App.FeatureFlagsConfig Flags => Config.GameConfig.FeatureFlags;

    /// <summary>
    /// Advances the game's clock and not real time. It stops at the first frame that reaches the
    /// end, so the wait can be longer by part of a frame.
    /// </summary>
    static void Wait(double seconds)
    {
        for (var end = Time.Now + seconds; Time.Now < end;) Engine.Frame();
    }

    [Fact]
    public void A_song_begins_when_both_thumbs_rest_on_their_notes()
    {
        Open(ChartOf(Chart.Tap(6, 2)));
        Bot place = new(Play);
        var intro = Play.Resolve<RhythmGameIntroHUD>()!;
        // The short wait gives the controller frames in which to see the touch before the next
        // assertion.
        void Touch(int finger, TouchPhase phase, Vector2 at)
        {
            Input.Inject(finger, phase, at);
            Wait(0.05);
        }

        Run(null, () => Controller.CurrentState == SongIntro, 1);
        Touch(1, TouchPhase.Began, place.PlaceOf(0));
        // One thumb must not start the song, however long it rests. Four seconds are also enough
        // for the hint for the missing right thumb to begin its loop.
        Wait(4);
        Assert.Equal(
            (SongIntro, true, false, true), (Controller.CurrentState, intro.LeftThumbDown, intro.RightThumbDown, intro.RightThumbLoop));
        // A held note stays lit, even if an animation turns its flash off.
        Play.Resolve<IIntroNotes>()!.SetIntroInteractionFlash(IntroInteractionSpecifier.ALL, 0);
        Wait(0.05);
        // The left note is held and keeps its flash at 1, while the right one follows the
        // animation to 0.
        Assert.Equal([1, 0], Play.Resolve<GameInteractionController>()!.IntroInteractions.Select(static note => note.Visual!.ForceFlash));
        // A finger that moves off the track still holds its note. A finger that moves to another lane releases it.
        Touch(1, TouchPhase.Moved, new(1, Display.Height - 1));
        Assert.True(intro.LeftThumbDown);
        Touch(1, TouchPhase.Moved, place.PlaceOf(1));
        Assert.False(intro.LeftThumbDown);
        // The right thumb alone isn't enough, because the left one was released by the move to the
        // middle lane.
        Touch(2, TouchPhase.Began, place.PlaceOf(2));
        Assert.Equal((SongIntro, true), (Controller.CurrentState, intro.RightThumbDown));
        // A different finger takes over the left note. It doesn't have to be the finger that held
        // it before.
        Touch(3, TouchPhase.Began, place.PlaceOf(0));
        Run(null, () => Controller.CurrentState == Playing, 2);
    }

    [Fact]
    public void The_songs_cover_moves_to_the_circle_that_shows_the_score()
    {
        Open(ChartOf(Chart.Tap(6, 2)));
        var intro = Play.Resolve<RhythmGameIntroHUD>()!;
        var cover = intro.Object.Find("Song/Cover")!;
        Run(new(Play), () => Controller.CurrentState == Playing, 10);
        // The cover is still moving when the state changes to Playing, so its position is compared
        // only after the intro has finished its animation.
        Run(null, () => !intro.IsAnimatingOutToGameplay(), 2);
        var circle = Play.Resolve<RhythmGameHUD>()!.Object.Find("Visuals/Central/Circle")!;
        Assert.Equal(0, Vector3.Distance(circle.Position, cover.Position), 1f);
    }

    [Fact]
    public void A_chart_that_is_being_written_never_ends_by_itself()
    {
        // The mode is set before the chart is opened, and the finally block switches it off even
        // if an assertion throws.
        Settings.Developer.DebugSettings_BeatmappingMode.Value = true;
        try
        {
            Open(ChartOf(Chart.Tap(2, 2), Chart.Tap(6, 2)));
            Run(null, () => Controller.CurrentState == Playing, 4);
            // Going two seconds past the time at which a song would be complete shows that the
            // controller really stays in Playing. Nobody plays the two notes on the way.
            Run(null, () => Controller.SongTime > Controller.SongCompleteTime + 2, 20);
            Assert.Equal(Playing, Controller.CurrentState);
            // Jumps back to second 2. The first tap, at position 2, is due at second 1 and lies
            // before the jump, so it is complete. The second, due at second 3, can still be
            // played. The misses from the first pass are not in the count.
            Controller.SkipToTimeForBeatmapEditor(2);
            Run(null, () => Controller.SongTime is > 2 and < 3, 1);
            // Notes before second 2 don't count as missed, and needn't be played.
            Assert.Equal([true, false], Play.Resolve<GameInteractionController>()!.Interactions.Select(static note => note.LogicComplete));
            Assert.Equal(0, Scoring.ScoreTypeCounts[ScoreType.Miss]);
        }
        finally
        {
            Settings.Developer.DebugSettings_BeatmappingMode.Value = false;
        }
    }

    [Fact]
    public void Chart_authors_can_switch_on_sounds_for_notes()
    {
        // Three settings matter here. The mode for chart authors is on throughout, the other
        // interaction sound is off so that it can't be heard instead, and the setting under test
        // is switched on between the two calls of PlayFlick.
        var developer = Settings.Developer;
        developer.DebugSettings_BeatmappingMode.Value = true;
        developer.DebugSettings_BeatmapVantorAudioInteractionSound.Value = false;
        try
        {
            Open(ChartOf(Chart.Tap(6, 2)));
            Play.Resolve<GameSetup>()!.IsBeingWritten = true;
            List<AudioTrigger?> heard = [];
            // Collects each posted trigger without a filter, so an unexpected sound would fail the
            // test too. The assertions follow PlayFlick without a frame in between, so they rely
            // on the event arriving during the call.
            Session.Resolve<EventBus>()!.AddListener<PostAudioTrigger>(posted => heard.Add(posted.AudioTrigger));
            var sounds = Play.Resolve<InteractionSoundPlayer>()!;
            sounds.PlayFlick();
            Assert.Empty(heard);
            developer.DebugSettings_BeatmapperInteractionSounds.Value = true;
            sounds.PlayFlick();
            // The list holds one entry, as the first call added nothing. It is the sound for chart
            // authors and not the one for swipes.
            Assert.Equal([Audio.BeatmappingInteraction], heard);
        }
        finally
        {
            developer.DebugSettings_BeatmappingMode.Value = developer.DebugSettings_BeatmapperInteractionSounds.Value = false;
            developer.DebugSettings_BeatmapVantorAudioInteractionSound.Value = true;
        }
    }

    /// <summary>The chart contains ribbons, and notes with swipes in all directions.</summary>
    [Fact]
    public void Automatically_played_notes_are_perfect_and_make_sounds()
    {
        Settings.InteractionTouchAudioFeedback.Value = true;
        Open(Config.SongConfig.Beatmaps.First(static chart => chart.GetBeatmapType() == BeatmapVariantType.Promode));
        var sounds = 0;
        // A hold counts with the sound of its start only, so that each note adds one sound and the
        // sum can be compared with the number of perfect notes.
        AudioTrigger?[] ofHits = [Audio.TapInteraction, Audio.HoldInteractionStart, Audio.FlickInteraction];
        Session.Resolve<EventBus>()!.AddListener<PostAudioTrigger>(posted => sounds += ofHits.Contains(posted.AudioTrigger) ? 1 : 0);
        // The grading is set before the song starts, so that it covers the first note as well. No
        // bot plays here.
        Controller.OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
        Controller.EndIntroAndStartGamePlay();
        Run(null, () => Flow.Result != null);
        var counts = Flow.Result!.ScoreTypeCounts;
        Assert.Equal((0, 0, 0, 0), (counts[ScoreType.Miss], counts[ScoreType.A], counts[ScoreType.B], counts[ScoreType.C]));
        Assert.Equal(counts[ScoreType.APLUS], sounds);
    }

    [Fact]
    public void Skipping_ahead_in_a_song_counts_the_skipped_notes_as_perfect()
    {
        // The taps are due at seconds 3, 4 and 15. Skipping ahead by 10 right after the start
        // passes the first two and leaves the third, which nobody plays.
        Open(ChartOf(Chart.Tap(6, 2), Chart.Tap(8, 2), Chart.Tap(30, 2)));
        var sounds = 0;
        Session.Resolve<EventBus>()!.AddListener<PostAudioTrigger>(
            posted => sounds += posted.AudioTrigger == Audio.TapInteraction ? 1 : 0);
        Controller.EndIntroAndStartGamePlay();
        Run(null, () => Controller.CurrentState == Playing, 4);
        Controller.SkipAhead(10);
        Run(null, () => Flow.Result != null, 40);
        // Two skipped notes are perfect and the last one is a miss. Skipping posts no sound of a
        // tap.
        Assert.Equal((2, 1, 0), (Flow.Result!.ScoreTypeCounts[ScoreType.APLUS], Flow.Result.ScoreTypeCounts[ScoreType.Miss], sounds));
    }

    [Fact]
    public void An_automatically_completed_song_takes_only_seconds()
    {
        Open(Config.SongConfig.Beatmaps[0], GameSetup.GameBehaviour.StartAndAutoComplete);
        List<GameControllerStateChangedEvent> changes = [];
        // The listener is added before any frame runs, so it can't miss the changes at the end of
        // the song.
        Session.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(changes.Add);
        Run(null, () => Flow.Result != null, 25);
        // The grading type shows that the start option alone selects flawless play, as this test
        // doesn't override it.
        Assert.Equal((SongResultType.TotallyComplete, InteractionGradingType.AllFlawless),
            (Flow.Result!.ResultType, Play.Resolve<GameInteractionData>()!.GradingType));
        // The state changes twice in the same frame. The second change is reported first.
        Assert.Equal([new(Results, SongCompleteWaitingForResults), new(SongCompleteWaitingForResults, Playing)], changes[^2..]);
    }

    [Fact]
    public void A_finished_song_counts_even_if_the_game_quits_before_the_results()
    {
        Open(ChartOf(Chart.Tap(6, 2)));
        // Stops in the short state between the last note and the results. The check for null that
        // follows makes sure that the result comes from quitting and not from the normal end.
        Run(new(Play), () => Controller.CurrentState == SongCompleteWaitingForResults, 20);
        Assert.Null(Flow.Result);
        Engine.Quit();
        Engine.Frame();
        Assert.Equal(SongResultType.TotallyComplete, Flow.Result?.ResultType);
    }

    [Fact]
    public void A_song_is_not_updated_in_every_frame_on_a_slow_device()
    {
        // The limit is set before the song is opened, so that it applies from the song's first
        // update.
        Session.Resolve<KestrineFeatureScaling>()!.Module = new() { MinimumFrameTime = 0.05f };
        Open(Config.SongConfig.Beatmaps[0], GameSetup.GameBehaviour.StartAndAutoComplete);
        Run(null, () => Controller.SongTime > 0, 10);
        // Two frames make 0.04 s, which is below the minimum of 0.05 s, and the third makes 0.06
        // s. So 30 frames contain 10 updates, and 10 × 0.2 s gives the expected 2 s. As 30 is a
        // multiple of 3, it doesn't matter at which of the three frames the count begins.
        Time.Step = 0.02;
        var before = Controller.SongTime;
        for (var i = 0; i < 30; i++) Engine.Frame();
        // The song is only updated in every third frame. Each update moves an automatically played song by 0.2 s.
        Assert.Equal(before + 2, Controller.SongTime, 0.001);
    }

    [Theory]
    [InlineData(true, TouchPhase.Moved, 2)]
    [InlineData(false, TouchPhase.Moved, 1)]
    // The event that lifts the finger is the first one in the other lane. This isn't enough to hit the note there.
    [InlineData(true, TouchPhase.Ended, 1)]
    public void One_finger_can_hit_both_notes_of_a_chord_if_a_feature_flag_allows_it(bool isAllowed, TouchPhase inOtherLane, int hits)
    {
        var before = Flags.EnableSingleTouchCanClaimAdjacentInteraction;
        // The flag is switched on by giving it the value of another flag, and off with null. The
        // old value is kept, because the configuration outlives the song.
        Flags.EnableSingleTouchCanClaimAdjacentInteraction = isAllowed ? Flags.ApplyTouchTimestampOffsets : null;
        try
        {
            Open(ChartOf(Chart.Tap(6, 1), Chart.Tap(6, 2)));
            // The gestures refer to the bot that they belong to, so the variable must be assigned
            // before the lambda can capture it.
            Bot bot = null!;
            bot = new(Play)
            {
                Gestures = note => note.Info.Id == 1 ? [] :
                [
                    new(At, TouchPhase.Began), new(At + 0.03, inOtherLane, (bot.PlaceOf(1) - bot.PlaceOf(0)) / Display.Dpi),
                    new(At + 0.06, TouchPhase.Ended),
                ],
            };
            Run(bot, () => Flow.Result != null, 40);
            // The note that isn't hit must be a miss, so both counts together are 2 in each case.
            Assert.Equal((hits, 2 - hits), (Flow.Result!.ScoreTypeCounts[ScoreType.APLUS], Flow.Result.ScoreTypeCounts[ScoreType.Miss]));
        }
        finally
        {
            Flags.EnableSingleTouchCanClaimAdjacentInteraction = before;
        }
    }

    /// <summary>
    /// The limits count from the fail and include the time before the lift. A lift after 0.8 s ends
    /// the wait almost at once, at 0.7 to 0.95 s. A lift after 0.3 s comes too early for that, and
    /// the wait lasts 1.5 to 1.8 s.
    /// </summary>
    [Theory]
    [InlineData(0.3, 1.5, 1.8)]
    [InlineData(0.8, 0.7, 0.95)]
    public void Lifting_the_finger_shortens_the_wait_after_a_fail(double liftedAfter, double shortest, double longest)
    {
        // Without this override, the game could let the song go on after a miss instead of
        // entering the Failed state.
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        Open(ChartOf(Chart.Tap(6, 2), Chart.Tap(10, 2)));
        Bot bot = null!;
        // Touches the left lane while the note is in the middle one. The gesture has no end, so
        // the finger stays down until the test lifts it.
        bot = new(Play) { Gestures = _ => [new(At, TouchPhase.Began, (bot.PlaceOf(0) - bot.PlaceOf(1)) / Display.Dpi)] };
        Run(bot, () => Controller.CurrentState == Failed, 20);
        var failedAt = Time.Now;
        Wait(liftedAfter);
        Input.Inject(3, TouchPhase.Ended, bot.PlaceOf(0));
        Run(null, () => Flow.Continue != null, 5);
        Assert.InRange(Time.Now - failedAt, shortest, longest);
        // The song stops at the time of the touch, which is earlier than the frame that received it.
        Assert.Equal(At, Controller.SongTime, 0.002);

        // Continuing sets the song back to 1.1 s or earlier, at least 1.9 s before the failed
        // note, so that the player has time to prepare. The failed attempt leaves no miss in the
        // final counts.
        Flow.Continue!();
        Run(null, () => Controller.CurrentState == Playing, 5);
        Assert.InRange(Controller.SongTime, 0, At - 1.9);
        Run(new Bot(Play), () => Flow.Result != null, 20);
        Assert.Equal((2, 0), (Flow.Result!.ScoreTypeCounts[ScoreType.APLUS], Flow.Result.ScoreTypeCounts[ScoreType.Miss]));
    }

    [Fact]
    public void An_unfinished_swipe_stays_visible_if_the_player_may_try_it_again()
    {
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        Open(ChartOf(Chart.Tap(6, 2, FlickDirection.Up)));
        Play.Resolve<GameBehaviourOptions>()!.FailOnMiss = false;
        var swipe = Play.Resolve<GameInteractionController>()!.Interactions[0];
        // The finger lands at 2.9 s and lifts at 2.97 s without an offset, so it starts the swipe
        // but covers no distance. The note is due at 3 s.
        Bot bot = new(Play)
        {
            Gestures = _ => [new(At - 0.1, TouchPhase.Began), new(At - 0.05, TouchPhase.Moved), new(At - 0.03, TouchPhase.Ended)],
        };
        // The note isn't being handled at first, so the test waits for the start and then for the
        // end. Waiting for the end alone would succeed at once.
        Run(bot, () => swipe.IsBeingHandled, 20);
        Run(bot, () => !swipe.IsBeingHandled, 1);
        Assert.Equal((Playing, false, true), (Controller.CurrentState, swipe.LogicComplete, swipe.HasVisual));
    }

    [Fact]
    public void A_missed_note_counts_as_a_miss_even_if_a_tutorial_lets_the_song_go_on()
    {
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        Open(ChartOf(Chart.Tap(6, 2), Chart.Tap(10, 2)));
        // This is the switch that lets the song go on. Soft fails are forced off above, so they
        // can't be the reason.
        Play.Resolve<GameBehaviourOptions>()!.FailOnMiss = false;
        var first = Play.Resolve<GameInteractionController>()!.Interactions[0];
        // An error of null leaves the first note unplayed, and 0 plays the other one exactly on
        // time.
        Run(new(Play) { Error = note => note == first ? null : 0 }, () => Flow.Result != null, 20);
        Assert.Equal((1, 1), (Flow.Result!.ScoreTypeCounts[ScoreType.APLUS], Flow.Result.ScoreTypeCounts[ScoreType.Miss]));
    }

    [Fact]
    public void A_hold_must_be_played_again_if_it_was_released_after_the_song_had_failed()
    {
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        // The hold lasts from second 3 to 7 and the tap is due at second 4. The bot presses the
        // hold but ignores the tap, so the song fails in the middle of the hold.
        Open(ChartOf(Chart.Hold(6, 14, 1), Chart.Tap(8, 3)));
        var hold = (HeldInteraction)Play.Resolve<GameInteractionController>()!.Interactions[0];
        Bot bot = new(Play) { Gestures = note => note == hold ? [new(At, TouchPhase.Began)] : [] };
        Run(bot, () => Controller.CurrentState == Failed, 20);
        Assert.True(hold.IsTouching);
        // Lifts all ten fingers, so that the test needn't know which one the bot used.
        for (var finger = 1; finger < 11; finger++) Input.Inject(finger, TouchPhase.Ended, default);
        Run(null, () => Flow.Continue != null, 5);

        Flow.Continue!();
        Run(null, () => Controller.CurrentState == Playing, 5);
        // The song goes back to before the start of the hold, so neither the touch nor the points
        // from the first attempt may remain.
        Assert.Equal((false, 0), (hold.IsTouching, hold.Score));
        Assert.InRange(Controller.SongTime, 0, At);
    }

    /// <summary>A mouse has only one finger, so a single press must hold all notes of a chord.</summary>
    [Fact]
    public void One_press_of_the_mouse_plays_all_notes_of_a_chord_when_the_song_waits_for_them()
    {
        Open(ChartOf(Chart.Tap(6, 1), Chart.Hold(6, 10, 3), Chart.Tap(14, 2)));
        Controller.EndIntroAndStartGamePlay();
        Run(null, () => Controller.CurrentState == Playing, 5);
        // Makes the song stop at the chord at second 3 and wait for input, so the time of the
        // press doesn't matter.
        Play.Resolve<GameBehaviourOptions>()!.BlockAndStop = true;
        Run(null, () => Controller.CurrentState == WaitingForInputOnInteractions, 10);
        var hold = (HeldInteraction)Play.Resolve<GameInteractionController>()!.Interactions[1];
        // The press is in the lane of the tap. The hold is two lanes away and must accept the same
        // finger.
        var place = new Bot(Play).PlaceOf(0);
        Input.Inject(InputController.MouseFinger, TouchPhase.Began, place);
        Run(null, () => Controller.CurrentState == Playing, 2);
        Wait(0.5);
        // Half a second later, the chord has two perfect scores and the hold is still held,
        // although no finger ever touched its lane.
        Assert.Equal((2, true), (Scoring.ScoreTypeCounts[ScoreType.APLUS], hold.IsTouching));
        Input.Inject(InputController.MouseFinger, TouchPhase.Ended, place);
        Wait(0.1);
        Assert.False(hold.IsTouching);
        // The mouse never counts as a stray tap, and letting go of the hold early adds no miss.
        Assert.Equal((0, 0), (Scoring.NumOfMissTaps, Scoring.ScoreTypeCounts[ScoreType.Miss]));
    }
}
