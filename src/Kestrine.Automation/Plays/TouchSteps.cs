using System.Collections;
using Kestrine.Automation.GameSteps;

namespace Kestrine.Automation.Plays;

/// <summary>Moves a finger over the play: down at the first position, up at the last. Can check how many notes it hit and failed.</summary>
public sealed class GameplayTouchStep : GameTrialwickStep<Gameplay_touch_stepContext>
{
    const int Finger = 2;
    /// <summary>Seconds until the play has judged the touch.</summary>
    const double VerdictTakes = 0.25;

    TrialwickVector2[] touchPositions = [];
    ITrialwickValue? expectedSuccessCountValue, expectedFailCountValue;

    protected override void Setup(Gameplay_touch_stepContext context)
    {
        touchPositions = TrialwickVector2.CreateAll(context.vector2(), valueFactory);
        if (context.success_count() is { } successes) expectedSuccessCountValue = ReadValue(successes.value());
        if (context.fail_count() is { } fails) expectedFailCountValue = ReadValue(fails.value());
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        var scoring = resolver.Need<GameScoring>();
        var before = Count(scoring);
        for (var i = 0; i < touchPositions.Length; i++)
        {
            var at = GameTrialwickUtils.ToScreen(touchPositions[i].GetVector2());
            Input.Inject(Finger, i == 0 ? TouchPhase.Began : TouchPhase.Moved, at, Time.Unscaled);
            yield return null;
            if (i == touchPositions.Length - 1) Input.Inject(Finger, TouchPhase.Ended, at, Time.Unscaled);
        }
        yield return Wait(VerdictTakes);
        var after = Count(scoring);
        Compare("successful", expectedSuccessCountValue, after.Successes - before.Successes);
        Compare("failed", expectedFailCountValue, after.Fails - before.Fails);
    }

    static (int Successes, int Fails) Count(GameScoring scoring)
    {
        var fails = scoring.ScoreTypeCounts[ScoreType.None] + scoring.ScoreTypeCounts[ScoreType.Miss];
        return (scoring.ScoreTypeCounts.Sum(static entry => entry.Value) - fails, fails + scoring.NumOfMissTaps);
    }

    void Compare(string kind, ITrialwickValue? expected, int actual)
    {
        if (expected != null && expected.GetIntValue() != actual) LogError($"Expected {expected} {kind} touches, but there were {actual}");
    }
}

/// <summary>
/// Plans the touch of one finger during a song. Each place has its beat: the finger comes down at the first place, moves from one to the
/// next, and lifts at the last. The next step doesn't wait for the touch, so several fingers can be planned before a song begins. Touches
/// that are left when the test ends are dropped.
/// </summary>
public sealed class RhythmGameTouchStep : GameTrialwickStep<Rhythm_game_touch_stepContext>
{
    const int FirstFinger = 3, Fingers = 8;
    const double TapTakes = 0.05, SlideStep = 1 / 60.0;

    static int nextFinger;

    readonly record struct BeatAndPosition(float Beat, Vector2 Position);

    ITrialwickValue[] numbers = [];

    /// <summary>The parser reads adjacent numbers as one value. Here they are split into threes again: a beat, and x and y.</summary>
    protected override void Setup(Rhythm_game_touch_stepContext context)
    {
        numbers = [.. context.rhythm_game_touch_beat_and_position()
            .SelectMany(static pair => pair.vector2().value().Prepend(pair.beatmap_beat_definition().value()))
            .SelectMany(static value => value.value_def()).Select(valueFactory.CreateFromContext)];
        if (numbers.Length == 0 || numbers.Length % 3 != 0)
            LogError("Rhythm Game Touch Context requires a start and end touch beat and position");
    }

    protected override void RunAction() => Routine.Start(Touch([.. numbers.Chunk(3).Select(static each =>
        new BeatAndPosition(each[0].GetFloatValue(), new(each[1].GetFloatValue(), each[2].GetFloatValue())))]));

    IEnumerator Touch(BeatAndPosition[] way)
    {
        var test = TrialwickTestRunner.Instance?.ActiveTest;
        bool HasEnded() => TrialwickTestRunner.Instance?.ActiveTest != test;
        GameController? play = null;
        yield return WaitUntil(() =>
            HasEnded() || (play = resolver.Resolve<GameController>()) is { CurrentState: GameControllerState.Playing });
        if (HasEnded()) yield break;

        double seconds = resolver.Need<BeatmapInstance>().BeatIndexToSeconds;
        SongTouches touches = new();
        var finger = FirstFinger + nextFinger++ % Fingers;
        var start = way[0].Beat * seconds;
        var end = Math.Max(way[^1].Beat * seconds, way[0].Beat * seconds + TapTakes);

        touches.Add(start, finger, TouchPhase.Began, GameTrialwickUtils.ToScreen(way[0].Position));
        for (var time = start + SlideStep; way.Length > 1 && time < end; time += SlideStep)
            touches.Add(time, finger, TouchPhase.Moved, GameTrialwickUtils.ToScreen(GetPosition(way, (float)(time / seconds))));
        touches.Add(end, finger, TouchPhase.Ended, GameTrialwickUtils.ToScreen(way[^1].Position));

        while (play && !touches.IsOver && !HasEnded())
        {
            if (play.CurrentState == GameControllerState.Playing) touches.Play(play.SongTime);
            yield return null;
        }

        // If the play ended during the touch, the finger is lifted here. Otherwise, it would stay down on the next screen.
        if (!touches.IsOver) Input.Inject(finger, TouchPhase.Canceled, Input.PointerPosition);
    }

    static Vector2 GetPosition(BeatAndPosition[] way, float beat)
    {
        var next = Array.FindIndex(way, place => place.Beat > beat);
        if (next <= 0) return next == 0 ? way[0].Position : way[^1].Position;
        var from = way[next - 1];
        var to = way[next];
        return Vector2.Lerp(from.Position, to.Position, (beat - from.Beat) / (to.Beat - from.Beat));
    }
}
