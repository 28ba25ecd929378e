/*
 * Plays the first configured chart with a bot while one tutorial requirement is switched on, and
 * checks the overlay's text and where the song halts, rewinds or resumes. The requirements live in
 * configuration that other tests share, so a test sets its own before it opens the song, and
 * disposal puts back the value that the constructor kept. The helpers read the overlay, the
 * controller and the notes from the game that is open, so they need a started song. The last test
 * needs no game: it computes countdown texts directly from a configuration of its own.
 */
using Kestrine.Play.Flow.Tutorials;
using static Kestrine.Game.Events.GameControllerState;
using static Kestrine.Play.Hud.RhythmGameTutorialOverlay;

namespace Kestrine.Play.Tests;

/// <summary>Tutorials that are shown during a song.</summary>
public sealed class TutorialTests : PlayedGame, IDisposable
{
    /// <summary>
    /// Indexed by the zero-based lane: a note whose first lane index is 2 is tapped with D.
    /// </summary>
    static readonly Key[] keyOfLane = [Key.A, Key.S, Key.D];

    static FtueConfig Ftue => Config.GameConfig.FtueConfig;
    static RequirementTemplate Always => Ftue.songCollectionUnlockedReq!;
    static RhythmGameTutorialOverlay Overlay => Play.Resolve<RhythmGameTutorialOverlay>()!;
    static IReadOnlyList<Interaction> Notes => Play.Resolve<GameInteractionController>()!.Interactions;

    readonly RequirementTemplate never;

    /// <summary>
    /// The value is taken from one of the fields that the tests overwrite, so it must be read
    /// before a test changes anything.
    /// </summary>
    public TutorialTests() => never = Ftue.gameplayNoMissRequirement!;

    /// <summary>Restores the configuration, since other tests use it, too.</summary>
    void IDisposable.Dispose()
    {
        // All three fields get the kept value, whichever of them the test has changed.
        Ftue.gameplayFirstSongInteractiveTutorialRequirement = Ftue.gameplayNoMissRequirement =
            Ftue.gameplayEarlyTapTutorialRequirement = never;
        // An explicit interface implementation can't be called by its simple name, so this runs
        // the inherited clean-up and doesn't recurse.
        Dispose();
    }

    static void Start() => Open(Config.SongConfig.Beatmaps[0]);

    static string Shown() => string.Join(" ", Overlay.GetAllInChildren<TamberText>().Select(text => text.Text));

    static void TapWhatIsWaitedFor(Bot bot)
    {
        // The keys are copied into an array before the first press, so that the same keys are
        // released below even if the controller's list has changed by then.
        Key[] keys = [.. Controller.InteractionsRequiringInput.Select(note => keyOfLane[note.Info.FirstLaneIndex])];
        foreach (var key in keys) Input.Inject(key, true);
        // The keys stay down until the song plays again. Releasing them at once could end a touch
        // before a frame has seen it.
        Run(bot, () => Controller.CurrentState == Playing, 5);
        foreach (var key in keys) Input.Inject(key, false);
    }

    [Fact]
    public void The_first_song_waits_at_its_first_note_and_then_counts_down_to_the_next_note()
    {
        Ftue.gameplayFirstSongInteractiveTutorialRequirement = Always;
        Start();
        // An error of null makes the bot leave the note out, and 0 makes it touch exactly on time.
        // Only the first note is left to the test.
        Bot bot = new(Play) { Error = note => note == Notes[0] ? null : 0 };
        Run(bot, () => Controller.CurrentState == Playing, 20);
        Assert.True(Overlay.IsOverlayVisible);
        Run(bot, () => Controller.CurrentState == WaitingForInputOnInteractions, 20);
        Engine.Frame();
        Assert.Equal("Tap now!", Shown());
        // The song's time must stand still for 60 frames, or the notes would move on while the
        // tutorial waits.
        var waitsAt = Controller.SongTime;
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Equal(waitsAt, Controller.SongTime);

        TapWhatIsWaitedFor(bot);
        HashSet<string> seen = [];
        var lesson = Play.Resolve<GameBehaviourController>()!.GetGameBehaviour<FirstPlayGameBehaviour>()!;
        // Texts are gathered each time the condition is checked, because those of the countdown
        // have gone again when the lesson is complete.
        Run(bot, () =>
        {
            seen.Add(Shown());
            return lesson.IsComplete;
        }, 30);
        Assert.Contains("Tap now!", seen);
        Assert.Contains("1", seen);
        Assert.False(Overlay.IsOverlayVisible);
        Run(bot, () => Flow.Result != null);
        // The bot left out the first note, so a count of 0 shows that the test's own tap was
        // judged as a hit.
        Assert.Equal(0, Flow.Result!.ScoreTypeCounts[ScoreType.Miss]);
    }

    [Fact]
    public void The_song_can_be_rewound_to_explain_a_missed_note()
    {
        // With this override a miss would normally end the song, so reaching the waiting state
        // shows that the tutorial steps in first.
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        Ftue.gameplayNoMissRequirement = Always;
        Start();
        var missed = Notes.First(note => note.Info.Id > 3 && note is TapInteraction);
        Bot bot = new(Play) { Error = note => note == missed ? null : 0 };
        Run(bot, () => Controller.CurrentState == WaitingForInputOnInteractions, 60);
        Engine.Frame();
        Assert.Equal((true, "Tap the tile on the bright line"), (Overlay.IsOverlayVisible, Shown()));
        TapWhatIsWaitedFor(bot);
        Run(bot, () => !Overlay.IsOverlayVisible, 10);
        Run(bot, () => Flow.Result != null);
        // The missed note doesn't count in the result, since it was played after the song had been
        // rewound.
        Assert.Equal((SongResultType.TotallyComplete, 0), (Flow.Result!.ResultType, Flow.Result.ScoreTypeCounts[ScoreType.Miss]));
    }

    [Fact]
    public void A_tutorial_explains_the_perfect_line_after_three_early_taps_in_a_row()
    {
        Ftue.gameplayEarlyTapTutorialRequirement = Always;
        Start();
        // These are indexes into the taps below. Taps 1 and 2 are early, but tap 3 is on time and
        // breaks the row, so only tap 6 is the third in a row.
        int[] early = [1, 2, 4, 5, 6];
        Interaction[] taps = [.. Notes.Where(note => note is TapInteraction && note.CollectableType == CollectableType.None)];
        // Negative errors are early: the touch comes 0.19 before the note's start time.
        Bot bot = new(Play) { Error = note => early.Contains(Array.IndexOf(taps, note)) ? -0.19 : 0 };
        Run(bot, () => Overlay.IsOverlayVisible, 60);
        // Tap 6 is touched 0.19 before its start, which lies in this range. If the row weren't
        // broken by tap 3, the overlay would appear at an earlier note and fail here.
        Assert.InRange(Controller.SongTime, taps[6].Info.StartExecuteTime - 0.25, taps[6].Info.StartExecuteTime);
        Run(bot, () => !Overlay.IsOverlayVisible, 5);
    }

    [Fact]
    public void The_texts_of_the_countdown_are_sorted_from_last_to_first()
    {
        FtueConfig ftue = new()
        {
            gameplayCountdownMaxCount = 2, gameplayCountdownNumBeats = 1, gameplayCountdownTimeOffset = 0.1f,
            gameplayCountdownTapNowTimeOffset = 0.05f,
        };
        var countdown = FirstPlayGameBehaviour.CreateCountdown(ftue, 0.5f);
        Assert.Equal(
            [TextInstruction.Countdown_TapNow, TextInstruction.Countdown_1, TextInstruction.Countdown_2],
            countdown.Select(text => text.TextToShow));
        // With 0.5 for a beat and an offset of 0.1, count 1 gives 0.1 + 0.5 = 0.6 and count 2
        // gives 1.1, while the tap text gives 0.1 + 0.05 = 0.15. Rounding removes the noise of
        // float arithmetic.
        Assert.Equal([0.15, 0.6, 1.1], countdown.Select(text => Math.Round(text.SongTime, 5)));
        ftue.gameplayCountdownMaxCount = 9;
        // A maximum of 2 gave three texts, but 9 gives only six, so the length of the countdown is
        // capped.
        Assert.Equal(6, FirstPlayGameBehaviour.CreateCountdown(ftue, 0.5f).Length);
    }
}
