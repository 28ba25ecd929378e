/*
 * Drives the calibration screen in a running game, with button presses and injected touches or
 * keys, and checks what is stored, shown and heard. OpenDialog consists of ShowDialog, which
 * requests the screen and waits until it can close, and Listen, which presses Start and waits for
 * the song's beats. Press, Part, Close and CloseInPlay work on the dialog field, so a test must
 * open the screen first. The controls count in milliseconds and the settings in seconds, and a
 * press of Down subtracts 5 ms.
 */
using Kestrine.Game.Sound;
using Kestrine.Screens.Calibration;

namespace Kestrine.Play.Tests;

/// <summary>The calibration screen, on which players set the delay of their sound while a song plays.</summary>
public sealed class CalibrationTests : PlayedGame
{
    /// <summary>
    /// In seconds, the delay that twelve presses of Down give, at 5 ms each.
    /// </summary>
    const float Latency = 0.06f;

    static DeviceProfile Profile => Session.Resolve<DeviceProfile>()!;
    static BeatmapPlayer Beats => Session.Resolve<BeatmapPlayer>()!;
    /// <summary>
    /// Reads the saved preference instead of the Settings object, so that the tests see what has
    /// really been written.
    /// </summary>
    static float Stored => Prefs.GetFloat("SpeakerAudioCalibrationSeconds", 0);

    ManualCalibrationNumericScreen dialog = null!;

    void OpenDialog(AppStateType from = AppStateType.Frontend)
    {
        ShowDialog(from);
        Listen();
    }

    void ShowDialog(AppStateType from = AppStateType.Frontend)
    {
        AppContext.Instance.Container.Resolve<AppStateMonitor>()!.appState = from;
        // Without this, the wait below would look at the screen of an earlier visit until the
        // callback has stored the new one.
        dialog = null!;
        AppContext.Instance.Container.Resolve<ScreenManager>()!.RequestScreen<ManualCalibrationNumericScreen>(
            loaded => (dialog = loaded!).Enter());
        Run(null, () => dialog != null && dialog.CanClose());
    }

    /// <summary>
    /// The test that opens the screen from a song's intro finds the dialog itself and skips
    /// ShowDialog. That is why the wait for CanClose is repeated here.
    /// </summary>
    void Listen()
    {
        Run(null, () => dialog != null && dialog.CanClose() && !Session.Resolve<InteractionLocker>()!.Locked);
        Press("Start");
        Run(null, () => Beats.Playing && Beats.BeatIndex >= 0);
        // On the first visit, the controls are locked for a moment, so that the player listens first.
        Run(null, () => !Session.Resolve<InteractionLocker>()!.Locked);
    }

    /// <summary>
    /// Calls the button's handler directly, so neither a touch nor a frame is involved. Single
    /// throws if the name is missing or occurs twice.
    /// </summary>
    void Press(string name) => dialog.GetAllInChildren<UIButton>(true).Single(button => button.Object.Name == name).OnTapped();

    /// <summary>
    /// Expects the song to have stopped by the time the screen is inactive. Over a play,
    /// CloseInPlay is used instead.
    /// </summary>
    void Close(string button)
    {
        Press(button);
        Run(null, () => dialog.State == ScreenState.Inactive);
        Assert.False(Beats.Playing);
    }

    /// <summary>
    /// Inactive objects are included, because some tests check that a part such as Tile or Corner
    /// is hidden.
    /// </summary>
    UIRect Part(string name) => dialog.GetAllInChildren<UIRect>(true).Single(rect => rect.Object.Name == name);

    [Fact]
    public void Only_a_confirmed_calibration_value_is_stored()
    {
        Settings.SpeakerAudioCalibrationSeconds.Value = -0.04f;
        Settings.SpeakerAudioCalibrationChangedByUser.Value = true;
        OpenDialog();
        Assert.Equal(-40, dialog.GetCurrentControls().GetCurrentCalibrationValueMS());
        Press("Down");
        // The old delay stays stored until the calibration screen closes, in case the game crashes. The song's clock uses no delay during
        // the calibration.
        Assert.Equal((-0.04f, 0), (Stored, Profile.AudioCalibration));
        Close("Cross");
        Assert.Equal((-0.04f, -0.04f), (Stored, Profile.AudioCalibration));

        OpenDialog();
        Press("Down");
        // Destroying the screen without a closing button counts as a cancel. The -45 ms on display
        // are dropped, the clock gets its -0.04 s back and the song stops, all without another
        // frame.
        dialog.Object.DestroyNow();
        Assert.Equal((-0.04f, -0.04f, false), (Stored, Profile.AudioCalibration, Beats.Playing));

        dialog = null!;
        OpenDialog();
        Press("Down");
        Press("Down");
        Close("Done");
        // Two steps down from -40 ms give -50 ms, which now reach both the preference and the
        // song's clock.
        Assert.Equal((-0.05f, -0.05f), (Stored, Profile.AudioCalibration));
    }

    [Theory]
    [InlineData("Cross", 2)]
    [InlineData("Done", 1)]
    public void The_calibrations_opening_sound_is_played_again_if_the_player_cancels(string button, int times)
    {
        // A new event takes the place of the configured one before the screen opens, so that the
        // listener can tell this sound from other posted events.
        AudioEvent sound = new(Config.Root);
        Config.GameConfig.Calibration.ManualCalibrationCommonSettings!.TestingStepSetup!.NumericSoundEventStaringProcess = sound;
        var heard = 0;
        Session.Resolve<EventBus>()!.AddListener<PostAudioEvent>(posted => heard += posted.AudioEvent == sound ? 1 : 0);
        OpenDialog();
        Close(button);
        Assert.Equal(times, heard);
    }

    /// <summary>The fingers may already rest on the two notes of the intro when the calibration screen opens.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_song_can_still_be_played_after_a_calibration_during_its_intro(bool hasFingersDown)
    {
        Open(Config.SongConfig.Beatmaps.First(beatmap => beatmap.idLabel.StartsWith("glass_tides")));
        Run(null, () => Controller.CurrentState == GameControllerState.SongIntro);
        var intro = Play.Resolve<RhythmGameIntroHUD>()!;
        Run(null, () => intro.CanClose() && !Session.Resolve<InteractionLocker>()!.Locked);
        Bot bot = new(Play);
        // The screen is opened with the intro's own button here, so no callback hands over the
        // dialog.
        intro.Object.Find("Calibrate")!.Get<UIButton>()!.OnTapped();
        // The condition assigns and tests at once: it stays false until the screen exists below
        // the canvas. Passing the bot keeps its fingers on the intro's notes in the meantime.
        Run(
            hasFingersDown ? bot : null,
            () => dialog = Session.Resolve<GameCanvas>()!.Object.GetInChildren<ManualCalibrationNumericScreen>()!);
        Listen();
        // The song behind the screen doesn't react to the lanes' keys.
        Input.Inject(Key.S, true);
        Engine.Frame();
        Assert.Single(Input.TouchEvents.ToArray());
        Close("Done");
        // The score can only rise if the song goes on and the bot's touches reach its notes again.
        Run(bot, () => Scoring.TotalScore > 500, 30);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_calibration_tile_reaches_the_line_on_the_beat_and_taps_are_marked_at_their_time(bool isKey)
    {
        OpenDialog();
        for (var i = 0; i < 12; i++) Press("Down");
        Assert.Equal("60 ms", Part("Value").Get<TamberText>()!.Text);
        // Seconds per beat. Multiplied by the fraction through the current beat, it gives the time
        // since that beat.
        double length = Beats.BeatIndexToSeconds;
        // Waits for a frame from 60 to 78 ms after a beat, when the tile has just reached the
        // line. At 60 frames per second, a frame takes 16.7 ms, so the window can't be stepped
        // over.
        Run(null, () => Beats.FractionThroughCurrentBeat() * length is >= Latency and < Latency + 0.018);
        // The tile covers the height of Beat once per beat, downwards. In a frame 70 ms after the
        // beat, late is 0.01 s and the tile is expected 0.01 * speed below the line.
        float late = (float)(Beats.FractionThroughCurrentBeat() * length - Latency), speed = Part("Beat").Height / (float)length;
        Assert.Equal(Part("Line").AnchoredPosition.Y - late * speed, Part("Tile").AnchoredPosition.Y, 1f);

        // The finger or key was pressed 0.1 s before the frame that reports it.
        var place = Part("Track").ScreenArea.Min + new Vector2(40, 40);
        if (isKey) Input.Inject(Key.S, true, Time.Unscaled - 0.1);
        else Input.Inject(0, TouchPhase.Began, place, Time.Unscaled - 0.1);
        Engine.Frame();
        Engine.Frame();
        // The time since the tile was due, now with the two frames that were needed to show the
        // echo. If it is 0.04 s, the mark of a press 0.1 s before the injection must lie between
        // 0.06 * speed and 0.1 * speed above the line, give or take one unit.
        var frames = Beats.FractionThroughCurrentBeat() * length - Latency;
        Assert.InRange(
            Part("Echo").AnchoredPosition.Y, Part("Line").AnchoredPosition.Y + (0.1 - frames) * speed - 1,
            Part("Line").AnchoredPosition.Y + 0.1 * speed + 1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_calibration_shows_no_tile_until_its_song_is_heard(bool isSecondVisit)
    {
        Settings.SpeakerAudioCalibrationSeconds.Value = -0.04f;
        Settings.SpeakerAudioCalibrationChangedByUser.Value = true;
        if (isSecondVisit)
        {
            OpenDialog();
            Close("Cross");
        }
        // Listen is left out at first, so that the screen can be examined before Start is pressed.
        ShowDialog();
        var line = Part("Line").AnchoredPosition;
        Assert.False(Part("Tile").Object.Active);
        Listen();
        Assert.Equal((line, true), (Part("Line").AnchoredPosition, Part("Tile").Object.Active));
    }

    [Fact]
    public void A_calibration_tile_that_moves_in_large_steps_still_fades_before_the_beat_ends()
    {
        OpenDialog();
        var setup = Config.GameConfig.Calibration.ManualCalibrationCommonSettings!.TestingStepSetup!;
        var buttonStep = setup.NumericButtonAdjustmentAmountMS;
        // A small step of its own, with a tile that snaps to increments and fades out within 0.06
        // s, is put below the open dialog.
        var step = Session.Resolve<VantorFactory>()!.InstantiateFromPrefab<ManualCalibrationTestingStep>(Template.Parse("steps", """
            <Template id="steps" at="fill"><ManualCalibrationTestingStep tileSnapsToIncrements="true" tileDisappearsAnimation="#Leave"/>
              <FlowMotion id="Leave" Activation="Never">
                <Step Target="#Tile" Duration="0.06"><Fade Direction="OutTo" Alpha="0"/></Step>
              </FlowMotion>
              <Object name="Tile"><CanvasGroup/></Object>
            </Template>
            """).Original, dialog.Object)!;
        var tile = step.Object.Find("Tile")!.Get<CanvasGroup>()!;
        // The tile snaps in steps of this size, so it has few positions in a beat. The setup is
        // shared configuration, which is why the old amount is put back even if the test fails.
        setup.NumericButtonAdjustmentAmountMS = 250;
        try
        {
            Run(null, () =>
            {
                // The step is ticked by the condition itself, and the run ends as soon as the fade
                // has reached 0.
                step.Tick();
                return tile.Alpha == 0;
            }, 2);
        }
        finally
        {
            setup.NumericButtonAdjustmentAmountMS = buttonStep;
        }
    }

    [Fact]
    public void A_play_stops_during_the_calibration_and_then_continues_from_the_same_place()
    {
        // The play must use another chart than the calibration, or the later check that its chart
        // is back would prove nothing.
        var played = Config.SongConfig.Beatmaps.First(beatmap => beatmap.Song!.idLabel != "calibration");
        Open(played);
        Bot bot = new(Play);
        Run(bot, () => Controller.CurrentState == GameControllerState.SongIntro);
        OpenDialog(AppStateType.RhythmGame);
        Run(null, () => Beats.BeatIndex > 8);
        CloseInPlay("Cross");

        Run(bot, () => Controller.SongTime > 12);
        // The second calibration starts from a paused play. Song time and score are noted here and
        // must be exactly the same afterwards, although the calibration's song has run past beat
        // 30.
        Controller.HandlePause();
        var pausedAt = Controller.SongTime;
        var score = Scoring.InteractionScore;
        OpenDialog(AppStateType.RhythmGame);
        Run(null, () => Beats.BeatIndex > 30);
        Press("Down");
        CloseInPlay("Done");
        Run(null, () => Beats.BeatmapTemplate == played && Controller.SongTime == pausedAt, 5);
        Assert.Equal((GameControllerState.Paused, score), (Controller.CurrentState, Scoring.InteractionScore));

        Controller.OnResumeButtonPressed();
        Run(bot, () => Flow.Result != null);
        // The full score shows that neither interruption has cost the bot a note.
        Assert.Equal(played.GetMaxScore(), Flow.Result!.ScoreForInteractions);
    }

    [Fact]
    public void A_random_delay_set_by_a_developer_is_added_to_the_stored_value()
    {
        OpenDialog();
        Press("Corner");
        Engine.Frame();
        Assert.Equal("Bar should show latency", Part("About").Get<TamberText>()!.Text);
        // The random delay may be 0. Then the button is pressed again.
        while (Profile.AudioCalibration == 0) Press("Random");
        // Rounding removes the float error, so that a delay of -0.175 s is tested as -175, a
        // multiple of 25.
        var drawn = (int)MathF.Round(Profile.AudioCalibration * 1000);
        Assert.Equal((0, true), (drawn % 25, drawn is >= -200 and <= 400));
        Engine.Frame();
        Assert.Equal("Bar should be exactly on the lines", Part("About").Get<TamberText>()!.Text);
        Press("Down");
        Close("Done");
        // The press of Down starts from the drawn delay: -175 ms would be stored as -0.18 s.
        Assert.Equal((drawn - 5) / 1000f, Stored, 1e-6f);
    }

    /// <summary>
    /// The button that opens the debug view is invisible, but players could reach it with the keyboard if it were active.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_developers_have_the_corner_button_for_the_debug_view(bool isDeveloper)
    {
        // This must come before the dialog opens. The finally block ends the developer run, so
        // that it doesn't leak into other tests.
        if (isDeveloper) DeveloperRun.Begin(typeof(CalibrationTests).Assembly);
        try
        {
            OpenDialog();
            Assert.Equal(isDeveloper, Part("Corner").Object.ActiveInHierarchy);
        }
        finally { DeveloperRun.End(); }
    }

    /// <summary>
    /// Unlike Close, it lets the song stop some frames after the screen has become inactive, within
    /// the given limit.
    /// </summary>
    void CloseInPlay(string button)
    {
        Press(button);
        Run(null, () => dialog.State == ScreenState.Inactive);
        Run(null, () => !Beats.Playing, 5);
    }

    [Fact]
    public void A_button_works_normally_after_the_finger_that_held_it_has_slid_off()
    {
        OpenDialog();
        var place = Part("Down").ScreenArea.Center;
        Input.Inject(0, TouchPhase.Began, place);
        Engine.Frame();
        var start = dialog.GetCurrentControls().GetCurrentCalibrationValueMS();
        // A fall of more than 10 ms takes at least three steps of 5 ms, so the button must be
        // repeating while it is held.
        Run(null, () => dialog.GetCurrentControls().GetCurrentCalibrationValueMS() < start - 10, 5);
        // The finger leaves the button before it is lifted, so the touch ends outside the button.
        Input.Inject(0, TouchPhase.Moved, place + new Vector2(0, -600));
        Engine.Frame();
        Input.Inject(0, TouchPhase.Ended, place + new Vector2(0, -600));
        Engine.Frame();
        Engine.Frame();
        var held = dialog.GetCurrentControls().GetCurrentCalibrationValueMS();
        Press("Down");
        // One tap must again be exactly one step, neither swallowed nor taken for a part of the
        // earlier hold.
        Assert.Equal(held - 5, dialog.GetCurrentControls().GetCurrentCalibrationValueMS());
    }

    [Fact]
    public void The_calibrations_introduction_is_shown_until_the_player_has_confirmed_a_value()
    {
        var flags = Session.Resolve<UserFtueFlags>()!;
        var introduced = Config.GameConfig.FtueConfig.calibrationIntroductionFlag;
        OpenDialog();
        Close("Cross");
        Assert.False(flags.IsFlagSet(introduced));
        OpenDialog();
        Close("Done");
        Assert.True(flags.IsFlagSet(introduced));
    }

    [Fact]
    public void The_calibrations_song_restarts_when_it_has_ended()
    {
        OpenDialog();
        Run(null, () => Beats.BeatIndex >= 80);
        // After beat 80, an index below 2 can only come from a restart. Reaching beat 4 then shows
        // that the song runs on.
        Run(null, () => Beats.BeatIndex < 2, 5);
        Assert.True(Beats.Playing);
        Run(null, () => Beats.BeatIndex == 4, 5);
    }
}
