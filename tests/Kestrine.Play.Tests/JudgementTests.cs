using Gallery.Play;
using Kestrine.Rules.Play;
using Kestrine.Rules.Songs;
using static Gallery.Play.Bot;

namespace Kestrine.Play.Tests;

/// <summary>What fingers do to each kind of note.</summary>
public sealed class JudgementTests : PlayedGame
{
    /// <summary>A real song, at 120 beats a minute, with these notes only.</summary>
    static BeatmapTemplate ChartOf(params InteractionData[] notes)
    {
        BeatmapTemplate real = Config.SongConfig.Beatmaps[0];
        SongTemplate song = (SongTemplate)real.Song!.DeepCopy();
        song.BPM = 120;
        return new(Config.Root)
        {
            id = 999,
            Song = song,
            BeatmapVariantReference = new(Config.Root)
            {
                id = 999, MaxNumLanes = 3, MaxScore = 1000, Difficulty = real.GetDifficulty(),
                InteractionsReference = new(Config.Root) { id = 999, InteractionData = notes },
            },
        };
    }

    static RhythmGameResult PlayNote(InteractionData note, params Gesture[] gestures)
    {
        Open(ChartOf(note));
        Run(new Bot(Play) { Gestures = _ => gestures }, () => Flow.Result != null, 40);
        return Flow.Result!;
    }

    const double At = 3;

    [Fact]
    public void A_tap_is_judged_by_its_distance_from_the_beat()
    {
        foreach ((double late, ScoreType expected) in new[]
        {
            (0, ScoreType.APLUS), (-0.04, ScoreType.APLUS), (0.04, ScoreType.APLUS), (-0.09, ScoreType.A), (0.09, ScoreType.A),
            (-0.14, ScoreType.B), (0.14, ScoreType.B), (-0.19, ScoreType.C), (0.19, ScoreType.C),
        })
        {
            RhythmGameResult result = PlayNote(Chart.Tap(6, 2), new(At + late, TouchPhase.Began), new(At + late + 0.05, TouchPhase.Ended));
            Assert.Equal((late, 1), (late, result.ScoreTypeCounts[expected]));
            Assert.Equal(0, result.ScoreTypeCounts[ScoreType.Miss]);
        }
    }

    [Fact]
    public void A_hold_gives_its_beats_only_while_it_is_held()
    {
        InteractionData hold = Chart.Hold(6, 12, 1);
        int held = PlayNote(hold, new(At, TouchPhase.Began), new(At + 3.1, TouchPhase.Ended)).ScoreForInteractions;
        int released = PlayNote(hold, new(At, TouchPhase.Began), new(At + 1.1, TouchPhase.Ended)).ScoreForInteractions;
        Assert.True(held > released && released > 0, $"{held} and {released}");
        Assert.Equal(1, PlayNote(hold).ScoreTypeCounts[ScoreType.Miss]);
    }

    [Fact]
    public void Swipes_count_in_their_direction_only()
    {
        Vector2 up = new(0, 1), left = new(-1, 0);
        foreach (InteractionData note in new[] { Chart.Tap(6, 2, FlickDirection.Up), Chart.Hold(6, 10, 2, FlickDirection.Up) })
        {
            double end = note.InteractionType == InteractionType.Tap ? At : At + 2;
            Gesture[] Swipe(Vector2 way) => [new(At - 0.02, TouchPhase.Began), new(end, TouchPhase.Moved, way), new(end + 0.01, TouchPhase.Ended, way)];

            RhythmGameResult right = PlayNote(note, Swipe(up)), wrong = PlayNote(note, Swipe(left)), none = PlayNote(note, Swipe(default));
            Assert.Equal(0, right.ScoreTypeCounts[ScoreType.Miss]);
            Assert.True(right.ScoreForInteractions > wrong.ScoreForInteractions);
            Assert.Equal(wrong.ScoreForInteractions, none.ScoreForInteractions);
        }
    }

    [Theory]
    [InlineData(GameInteractionType.Tap)]
    [InlineData(GameInteractionType.Flick)]
    [InlineData(GameInteractionType.Hold)]
    [InlineData(GameInteractionType.HoldFlick)]
    [InlineData(GameInteractionType.SwitchHold)]
    [InlineData(GameInteractionType.SwitchHoldFlick)]
    public void Every_kind_of_note_can_be_hit_early_late_or_not_and_be_let_go(GameInteractionType kind)
    {
        bool isHeld = kind is not (GameInteractionType.Tap or GameInteractionType.Flick);
        bool isSwiped = kind is GameInteractionType.Flick or GameInteractionType.HoldFlick or GameInteractionType.SwitchHoldFlick;
        FlickDirection flick = isSwiped ? FlickDirection.Up : FlickDirection.None;
        InteractionData note = kind switch
        {
            GameInteractionType.Tap or GameInteractionType.Flick => Chart.Tap(6, 2, flick),
            GameInteractionType.Hold or GameInteractionType.HoldFlick => Chart.Hold(6, 12, 2, flick),
            _ => Chart.SwitchHold(flick, (6, 2), (12, 2)),
        };
        double end = isHeld ? At + 3 : At;

        int Hit(double late, double letGo, Vector2 swipe)
        {
            // A swipe is judged where it happens, so the finger is there before.
            double start = kind == GameInteractionType.Flick ? At + late - 0.02 : At + late, lift = letGo + (isHeld ? 0 : late);
            Gesture[] gestures = isSwiped
                ? [new(start, TouchPhase.Began), new(lift, TouchPhase.Moved, swipe), new(lift + 0.01, TouchPhase.Ended, swipe)]
                : [new(start, TouchPhase.Began), new(lift + 0.05, TouchPhase.Ended)];
            RhythmGameResult result = PlayNote(note, gestures);
            Assert.Equal(kind, Play.Resolve<GameInteractionController>()!.Interactions[0].Info.InteractionType);
            return result.ScoreForInteractions;
        }

        Vector2 up = new(0, 1), down = new(0, -1);
        int best = Hit(0, end, up);
        // On a ribbon the distance from its path counts, and not the time.
        int bestOffTime = kind is GameInteractionType.SwitchHold or GameInteractionType.SwitchHoldFlick ? best : best - 1;
        Assert.InRange(Hit(-0.12, end, up), 1, bestOffTime);
        Assert.InRange(Hit(0.12, end, up), 1, bestOffTime);
        if (isHeld) Assert.InRange(Hit(0, end - 1.6, up), 1, best - 1);
        if (isSwiped) Assert.InRange(Hit(0, end, down), 0, best - 1);
        RhythmGameResult missed = PlayNote(note);
        Assert.Equal((0, 1), (missed.ScoreForInteractions, missed.ScoreTypeCounts[ScoreType.Miss]));
    }

    [Fact]
    public void What_is_over_cannot_be_touched()
    {
        RhythmGameResult result = PlayNote(Chart.Tap(6, 2),
            new(At, TouchPhase.Began), new(At + 0.03, TouchPhase.Ended), new(At + 0.06, TouchPhase.Began), new(At + 0.1, TouchPhase.Ended));
        Assert.Equal((1, 0), (result.ScoreTypeCounts[ScoreType.APLUS], result.ScoreTypeCounts[ScoreType.Miss]));
    }

    [Fact]
    public void Normally_distributed_errors_get_the_judgements_that_they_deserve()
    {
        const double Spread = 0.06;
        BeatmapTemplate chart = Config.SongConfig.Beatmaps.Where(beatmap => beatmap.Song!.idLabel == "glass_tides").MaxBy(beatmap => beatmap.GetInteractionData().Length)!;
        Random random = new(1);
        double Normal() => Math.Sqrt(-2 * Math.Log(1 - random.NextDouble())) * Math.Cos(2 * Math.PI * random.NextDouble()) * Spread;
        Dictionary<ScoreType, int> expected = [];
        Open(chart);
        Run(new Bot(Play)
        {
            Error = note =>
            {
                if (note is not TapInteraction) return 0;
                double late = Normal();
                ScoreType type = Math.Abs(late) switch { <= 0.05 => ScoreType.APLUS, <= 0.1 => ScoreType.A, <= 0.15 => ScoreType.B, _ => ScoreType.C };
                expected[type] = expected.GetValueOrDefault(type) + 1;
                return late;
            },
        }, () => Flow.Result != null);
        ScoreTypeDictionary<int> taps = Flow.Result!.InteractionTypeCounts[GameInteractionType.Tap].ScoreTypeAndCounts;
        // Touches that fall between two crowded notes may go to the other one.
        foreach (ScoreType type in new[] { ScoreType.APLUS, ScoreType.A, ScoreType.B }) Assert.Equal(expected[type], taps[type], expected.Values.Sum() * 0.04);
    }
}
