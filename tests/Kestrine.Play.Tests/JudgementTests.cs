/*
 * Plays charts of one or two notes through the running game and checks the scores and counts that
 * come out. A test builds a note, lists timed finger gestures for it, and hands both to a bot that
 * plays until the flow holds a result. The later theories take their cases from the enum of note
 * kinds, and shared helpers derive the note, its end time and fitting gestures from the kind. The
 * last test uses no bot and reports misses directly.
 */
using Gallery.Play;
using static Kestrine.Workshop.Bots.Bot;

namespace Kestrine.Play.Tests;

/// <summary>How touches are judged, for each kind of note.</summary>
public sealed class JudgementTests : PlayedGame
{
    static RhythmGameResult PlayNote(InteractionData note, params Gesture[] gestures)
    {
        Open(ChartOf(note));
        Run(new Bot(Play) { Gestures = _ => gestures }, () => Flow.Result != null, 40);
        return Flow.Result!;
    }

    /// <summary>
    /// Beat 6 in seconds: these charts run at two beats per second, so a hold from beat 6 to 12
    /// lasts from 3 s to 6 s.
    /// </summary>
    const double At = 3;

    [Fact]
    public void A_tap_is_judged_by_its_distance_from_the_beat()
    {
        // The offsets lie on both sides of the beat and narrow down the limits between grades: the
        // best one still holds at 0.04 s and has given way to A at 0.09 s.
        foreach ((var late, var expected) in new[]
        {
            (0, ScoreType.APLUS), (-0.04, ScoreType.APLUS), (0.04, ScoreType.APLUS), (-0.09, ScoreType.A), (0.09, ScoreType.A),
            (-0.14, ScoreType.B), (0.14, ScoreType.B), (-0.19, ScoreType.C), (0.19, ScoreType.C),
        })
        {
            var result = PlayNote(Chart.Tap(6, 2), new(At + late, TouchPhase.Began), new(At + late + 0.05, TouchPhase.Ended));
            Assert.Equal((late, 1), (late, result.ScoreTypeCounts[expected]));
            Assert.Equal(0, result.ScoreTypeCounts[ScoreType.Miss]);
        }
    }

    [Fact]
    public void A_hold_scores_only_while_it_is_held()
    {
        var hold = Chart.Hold(6, 12, 1);
        var held = PlayNote(hold, new(At, TouchPhase.Began), new(At + 3.1, TouchPhase.Ended)).ScoreForInteractions;
        var released = PlayNote(hold, new(At, TouchPhase.Began), new(At + 1.1, TouchPhase.Ended)).ScoreForInteractions;
        Assert.True(held > released && released > 0, $"{held} and {released}");
        Assert.Equal(1, PlayNote(hold).ScoreTypeCounts[ScoreType.Miss]);
    }

    [Fact]
    public void Only_swipes_in_the_right_direction_count()
    {
        Vector2 up = new(0, 1), left = new(-1, 0);
        foreach (var note in new[] { Chart.Tap(6, 2, FlickDirection.Up), Chart.Hold(6, 10, 2, FlickDirection.Up) })
        {
            // The hold runs from beat 6 to 10, which is two seconds, so its swipe is due at 5 s.
            var end = note.InteractionType == InteractionType.Tap ? At : At + 2;
            Gesture[] Swipe(Vector2 way) =>
                [new(At - 0.02, TouchPhase.Began), new(end, TouchPhase.Moved, way), new(end + 0.01, TouchPhase.Ended, way)];

            RhythmGameResult right = PlayNote(note, Swipe(up)), wrong = PlayNote(note, Swipe(left)), none = PlayNote(note, Swipe(default));
            Assert.Equal(0, right.ScoreTypeCounts[ScoreType.Miss]);
            Assert.True(right.ScoreForInteractions > wrong.ScoreForInteractions);
            Assert.Equal(wrong.ScoreForInteractions, none.ScoreForInteractions);
            Assert.Equal((1, 1), (wrong.ScoreTypeCounts[ScoreType.Miss], none.ScoreTypeCounts[ScoreType.Miss]));
        }
    }

    public static TheoryData<GameInteractionType> Kinds => [.. Enum.GetValues<GameInteractionType>()];

    /// <summary>
    /// Defined by exclusion, so a kind added to the enum would count as held, and NoteOf would
    /// build it as a ribbon until it gets its own arm.
    /// </summary>
    static bool IsHeld(GameInteractionType kind) => kind is not (GameInteractionType.Tap or GameInteractionType.Flick);
    static bool IsSwiped(GameInteractionType kind) =>
        kind is GameInteractionType.Flick or GameInteractionType.HoldFlick or GameInteractionType.SwitchHoldFlick;
    static double EndOf(GameInteractionType kind) => IsHeld(kind) ? At + 3 : At;

    /// <summary>Creates a note in the middle lane. Held notes last three seconds, and swipes go up.</summary>
    static InteractionData NoteOf(GameInteractionType kind)
    {
        var flick = IsSwiped(kind) ? FlickDirection.Up : FlickDirection.None;
        return kind switch
        {
            GameInteractionType.Tap or GameInteractionType.Flick => Chart.Tap(6, 2, flick),
            GameInteractionType.Hold or GameInteractionType.HoldFlick => Chart.Hold(6, 12, 2, flick),
            _ => Chart.SwitchHold(flick, (6, 2), (12, 2)),
        };
    }

    /// <summary>
    /// letGo is the due time of the release, and lateness shifts it just for notes that are not
    /// held. With late 0.12, a flick begins at 3.10 s and moves at 3.12 s, while a hold begins at
    /// 3.12 s and still ends 0.05 s after letGo.
    /// </summary>
    static Gesture[] Hit(GameInteractionType kind, double late, double letGo, Vector2 swipe)
    {
        // A swipe is judged when the finger moves, so the finger must touch the screen a little earlier.
        double start = kind == GameInteractionType.Flick ? At + late - 0.02 : At + late, lift = letGo + (IsHeld(kind) ? 0 : late);
        return IsSwiped(kind)
            ? [new(start, TouchPhase.Began), new(lift, TouchPhase.Moved, swipe), new(lift + 0.01, TouchPhase.Ended, swipe)]
            : [new(start, TouchPhase.Began), new(lift + 0.05, TouchPhase.Ended)];
    }

    static readonly Vector2 up = new(0, 1), down = new(0, -1);

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Every_kind_of_note_gives_fewer_points_after_a_mistake_and_none_after_a_miss(GameInteractionType kind)
    {
        var note = NoteOf(kind);
        var end = EndOf(kind);
        int Play(double late, double letGo, Vector2 swipe)
        {
            var result = PlayNote(note, Hit(kind, late, letGo, swipe));
            // The local function hides the inherited Play, hence the qualified name. The check
            // makes sure that the chart data really became the kind under test.
            Assert.Equal(kind, PlayedGame.Play.Resolve<GameInteractionController>()!.Interactions[0].Info.InteractionType);
            return result.ScoreForInteractions;
        }

        var best = Play(0, end, up);
        // Ribbons are judged by the distance between the finger and the path, not by time.
        var bestOffTime = kind is GameInteractionType.SwitchHold or GameInteractionType.SwitchHoldFlick ? best : best - 1;
        Assert.InRange(Play(-0.12, end, up), 1, bestOffTime);
        Assert.InRange(Play(0.12, end, up), 1, bestOffTime);
        if (IsHeld(kind)) Assert.InRange(Play(0, end - 1.6, up), 1, best - 1);
        // The lower bound is 0 here because a wrong swipe may cost all the points, whereas a badly
        // timed hit must keep at least one.
        if (IsSwiped(kind)) Assert.InRange(Play(0, end, down), 0, best - 1);
        var missed = PlayNote(note);
        Assert.Equal((0, 1), (missed.ScoreForInteractions, missed.ScoreTypeCounts[ScoreType.Miss]));
    }

    [Theory]
    [MemberData(nameof(Kinds))]
    public void A_swipe_across_a_note_does_not_hit_it(GameInteractionType kind)
    {
        // The finger moves from one outer lane to the other.
        Vector2 lane = new(0.3f * Display.Width / Display.Dpi, 0);
        // The finger passes the middle lane exactly on the beat but touched down elsewhere, so the
        // note has to remain a miss.
        var result = PlayNote(NoteOf(kind),
            new(At - 0.05, TouchPhase.Began, -lane), new(At, TouchPhase.Moved), new(At + 0.05, TouchPhase.Moved, lane),
            new(At + 0.06, TouchPhase.Ended, lane));
        Assert.Equal((0, 1), (result.ScoreForInteractions, result.ScoreTypeCounts[ScoreType.Miss]));
    }

    [Theory]
    [MemberData(nameof(Kinds))]
    public void A_hit_or_missed_note_does_not_react_to_touches(GameInteractionType kind)
    {
        var end = EndOf(kind);
        // Beats are twice the seconds, so the next tap is due 4 s after the first note ends: after
        // a tap at 3 s it is beat 14, or 7 s.
        var next = Chart.Tap(2 * (float)end + 8, 2);
        Gesture[] TapAt(double time) => [new(time, TouchPhase.Began), new(time + 0.03, TouchPhase.Ended)];
        // The second note is tapped on time in each run, so a difference in the total comes from
        // how the first note was touched.
        int Play(Func<Interaction, Gesture[]> gestures)
        {
            Open(ChartOf(NoteOf(kind), next));
            Run(
                new Bot(PlayedGame.Play) { Gestures = note => note.Info.Id == 0 ? gestures(note) : TapAt(note.Info.StartExecuteTime) },
                () => Flow.Result != null, 40);
            Assert.Equal(0, Scoring.NumOfMissTaps);
            return Flow.Result!.ScoreForInteractions;
        }

        // The first note must ignore these extra taps. They are also too early for the next note, so they change nothing.
        var hit = Hit(kind, 0, end, up);
        Assert.Equal(Play(_ => hit), Play(_ => [.. hit, .. TapAt(end + 0.1), .. TapAt(end + 0.2)]));
        Assert.Equal(Play(_ => []), Play(note => TapAt(note.CalculateMissTime() + 0.05)));
    }

    [Fact]
    public void Every_touch_that_hits_no_note_is_marked_with_a_cross()
    {
        Open(ChartOf(Chart.Tap(20, 2)));
        // Seven misses go to lanes 0, 1 and 2 in turn, so lanes repeat, and a mark reused per lane
        // would lower the count.
        for (var lane = 0; lane < 7; lane++) Play.Resolve<Misses>()!.FailedToHitAnyInteraction(0, 0, 0, lane % 3);
        Assert.Equal(7, SceneObject.FindAll<MissInteractionVisual>().Length);
    }
}
