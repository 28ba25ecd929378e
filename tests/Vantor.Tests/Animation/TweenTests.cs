/*
 * Checks the timing of tweens and sequences by animating one float and comparing it, and the
 * callbacks noted on the way, with expected values. X builds a linear tween of the field x, Run
 * draws enough frames to cover a time span, and Note makes a callback that adds a word to heard.
 * Most tests set up a tween, run or seek it, and then look at x and heard. The engine is started
 * by the base class, so tweens advance only when a frame is run.
 */
using System.Numerics;
using Vantor.Animation;
using Vantor.Tests.Core;

namespace Vantor.Tests.Animation;

public class TweenTests : EngineTest
{
    float x;
    readonly List<string> heard = [];

    /// <summary>
    /// Linear easing keeps the expected values simple: a tween from 0 to 10 over 1 s is at 2.5
    /// after 0.25 s.
    /// </summary>
    ValueTween<float> X(float end, float seconds)
    {
        var tween = Tweens.To(() => x, v => x = v, end, seconds);
        tween.SetEase(Ease.Linear);
        return tween;
    }

    /// <summary>
    /// The small tolerance keeps rounding in the sum from adding a frame. A span of zero or less
    /// runs none. The step stays set after the call.
    /// </summary>
    static void Run(float seconds, float step = 0.125f)
    {
        Time.Step = step;
        for (var t = 0f; t < seconds - 1e-4f; t += step) Engine.Frame();
    }

    Action Note(string what) => () => heard.Add(what);

    [Fact]
    public void A_tween_runs_after_its_delay_and_is_killed_when_it_is_complete()
    {
        var tween = X(10, 1).SetDelay(0.5f).OnStart(Note("start")).OnComplete(Note("complete"));
        x = 2;
        Run(0.25f);
        Assert.Equal(2, x);
        x = 4; // the start value is read when the tween begins
        // A quarter second of the delay is left, so the tween then runs for half its duration from
        // 4 to 10 and reaches 7.
        Run(0.75f);
        Assert.Equal(7, x);
        Run(0.5f);
        Assert.Equal(10, x);
        Assert.True(tween.IsDone && !tween.IsAlive);
        Assert.Equal(["start", "complete"], heard);
    }

    /// <summary>
    /// With 3 loops from 0 to 10, position 2.25 is a quarter into the third loop: Restart gives 2.5
    /// and Incremental 20 + 2.5. Yoyo runs back in its second loop, so 1.25 gives 7.5.
    /// </summary>
    [Theory]
    [InlineData(LoopMode.Restart, 2.25f, 2.5f)]
    [InlineData(LoopMode.Yoyo, 1.25f, 7.5f)]
    [InlineData(LoopMode.Yoyo, 3, 10)]
    [InlineData(LoopMode.Incremental, 2.25f, 22.5f)]
    public void A_jump_to_a_position_gives_a_tween_the_same_value_as_playing_to_it(LoopMode mode, float position, float expected)
    {
        var seen = new List<float>();
        foreach (var nested in new[] { false, true })
        {
            x = 0;
            Tween tween = X(10, 1);
            // The loops are set on the outer tween, so in the nested case the sequence repeats and
            // its inner tween has a single run.
            if (nested) tween = Tweens.Sequence().Append(tween);
            tween.SetLoops(3, mode).KillAtEnd = false;

            tween.Pause().FullPosition = position;
            seen.Add(x);
            tween.FullPosition = 0;
            // Going back to 0 must restore x to 0. Adding the expected value lets the shared
            // assertion at the end check this too.
            seen.Add(x + expected);
            tween.Play();
            Run(position);
            seen.Add(x);
            tween.FullPosition = 2.75f;
            tween.PlayBackwards();
            Run(2.75f - position);
            // Position 3 lies after 2.75, so playing backwards can't reach it and x isn't
            // compared.
            if (position < 2.75f) seen.Add(x);
        }
        Assert.All(seen, v => Assert.Equal(expected, v, 3));
    }

    [Fact]
    public void A_sequence_that_is_not_killed_can_be_restarted_and_played_backwards()
    {
        var sequence = Tweens.Sequence();
        sequence.PrependCallback(() => heard.Add("prepare " + sequence.CompletedLoops));
        // The tween starts at 0.001, just after the prepended callback, which makes one loop 1.001
        // s long.
        sequence.Insert(0.001f, X(8, 1)).InsertCallback(0.5f, Note("half"));
        sequence.SetDelay(0.25f).SetLoops(2).OnComplete(Note("complete")).OnRewind(Note("rewind"));
        sequence.KillAtEnd = false;
        sequence.Pause();
        Run(1);
        Assert.Empty(heard);

        sequence.Play();
        Run(3);
        Assert.Equal(["prepare 0", "half", "prepare 1", "half", "complete"], heard);
        Assert.Equal(2 * 1.001f + 0.25f, sequence.FullPosition, 5);
        Assert.Equal(sequence.FullDuration, sequence.FullPosition);
        Assert.True(sequence is { IsAlive: true, IsPlaying: false, IsDone: true });

        heard.Clear();
        sequence.Play(); // at its end there is nothing left to play
        Assert.False(sequence.IsPlaying);
        sequence.Restart();
        Assert.Equal(0, x);
        Run(0.125f);
        Assert.Empty(heard);
        // Together with the run before, 0.5 s have passed: 0.25 s of delay and 0.25 s of the first
        // loop, which is too early for "half".
        Run(0.375f);
        Assert.Equal(["prepare 0"], heard);

        // Playing back over the same 0.5 s adds only "rewind". The prepended callback isn't called
        // again on the way back.
        sequence.PlayBackwards();
        Run(0.5f);
        Assert.Equal(["prepare 0", "rewind"], heard);
        Assert.Equal(0, sequence.FullPosition);
        Assert.Equal(0, x);
    }

    [Fact]
    public void The_callbacks_of_a_sequence_are_called_by_Complete_but_not_by_a_jump_to_its_end()
    {
        var sequence = Tweens.Sequence().Append(X(8, 1)).AppendCallback(Note("end"));
        sequence.OnComplete(Note("complete"));
        sequence.KillAtEnd = false;
        sequence.Pause();
        sequence.FullPosition = sequence.FullDuration;
        Assert.Equal(8, x);
        Assert.Empty(heard);

        sequence.Restart();
        sequence.Complete();
        Assert.Equal(["end", "complete"], heard);
        sequence.Complete();
        Assert.Equal(2, heard.Count);
    }

    [Fact]
    public void Several_tweens_of_the_same_value_run_one_after_another_in_a_sequence()
    {
        var second = X(0, 1);
        // The second tween from 1 to 2 goes from -4 to 4, so it passes 0 at 1.5. The added delay
        // ends at 4, which sets the duration. The tween made first is placed third, so creation
        // order doesn't matter.
        var sequence = Tweens.Sequence().Append(X(-4, 1)).Append(X(4, 1)).Append(second).AppendDelay(1).Insert(2, X(6, 1));
        sequence.KillAtEnd = false;
        sequence.Pause();
        sequence.FullPosition = 1.5f;
        Assert.Equal(0, x);
        sequence.FullPosition = 2;
        Assert.Equal(4, x);
        Assert.Equal(4, sequence.Duration);
        sequence.Rewind();
        Assert.Equal(0, x);
    }

    [Fact]
    public void The_start_value_of_a_tween_can_be_set()
    {
        var given = X(10, 1);
        given.StartValue = 8;
        Run(0.5f);
        Assert.Equal(9, x);
    }

    [Fact]
    public void A_tween_without_duration_is_undone_when_its_sequence_seeks_back()
    {
        // At 0.001 the tween lies after position 0, so seeking to 0 passes back over it and must
        // restore x.
        var sequence = Tweens.Sequence().Insert(0.001f, X(5, 0));
        sequence.KillAtEnd = false;
        sequence.Pause();
        sequence.FullPosition = sequence.FullDuration;
        Assert.Equal(5, x);
        sequence.FullPosition = 0;
        Assert.Equal(0, x);
    }

    [Fact]
    public void A_callback_can_restart_or_kill_tweens_and_add_new_ones()
    {
        var runs = 0;
        Tween? tween = null;
        // The first two completions restart the tween and the third lets it end, which makes three
        // runs.
        tween = X(1, 0.25f).OnComplete(() => { if (++runs < 3) tween!.Restart(); });
        Run(2);
        Assert.Equal(3, runs);
        Assert.False(tween.IsAlive);

        var sequence = Tweens.Sequence();
        sequence.AppendDelay(0.1f).AppendCallback(() => sequence.Kill()).AppendCallback(Note("never"));
        Run(1);
        Assert.Empty(heard);

        // The inner delay is added while a frame is being processed, so even with no duration it
        // is first due in the next frame.
        Tweens.Delay(0, () => Tweens.Delay(0, Note("later")));
        Run(0.125f);
        Assert.Empty(heard);
        Run(0.125f);
        Assert.Equal(["later"], heard);
    }

    [Fact]
    public void Delayed_calls_ignore_the_time_scale_by_default()
    {
        Tweens.Delay(1, Note("real"));
        Tweens.Delay(1, Note("game"), unscaled: false);
        // At half speed, 1 s of frames is only 0.5 s of game time. The other 0.5 s follows at full
        // speed.
        Time.Scale = 0.5f;
        Run(1);
        Assert.Equal(["real"], heard);
        Time.Scale = 1;
        Run(0.5f);
        Assert.Equal(["real", "game"], heard);
    }

    [Fact]
    public void A_punch_tween_returns_to_its_start_and_a_path_tween_stops_at_its_last_point()
    {
        Vector3 at = Vector3.One, farthest = at;
        // The setter also records the largest value on each axis, as the punch is back at its
        // start when the run ends.
        Tweens.Punch(() => at, v => farthest = Vector3.Max(farthest, at = v), new(10, 0, 0), 1);
        Run(1, 1 / 64f);
        Assert.Equal(Vector3.One, at);
        Assert.InRange(farthest.X, 8, 11);

        Tweens.Through(() => at, v => at = v, [new(2, 0, 0), new(2, 4, 0)], [0.25f, 0.5f]);
        // After 0.5 s the first part (0.25 s) is over and half of the second has passed, so y is
        // halfway from 0 to 4.
        Run(0.5f);
        Assert.Equal(new Vector3(2, 2, 0), at);
        Run(0.25f);
        Assert.Equal(new Vector3(2, 4, 0), at);
    }

    [Fact]
    public void Running_tweens_allocate_nothing()
    {
        for (var i = 0; i < 500; i++) X(i, 100).SetLoops(-1, LoopMode.Yoyo);
        // The first second lets the tweens start and their storage grow, so that only steady
        // running is measured.
        Run(1);
        Assert.Equal(0, AllocatedBytes.Of(() => Run(1)));
    }
}
