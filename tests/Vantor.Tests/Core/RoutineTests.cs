/*
 * Checks how routines advance from frame to frame, how they wait, and how they end. Say prefixes
 * each word with the current frame number, so the expected lists fix both the order and the frame
 * of a step. Frame 0 is the time before the first frame is run, when the first step of a newly
 * started routine is already executed.
 */
using System.Collections;

namespace Vantor.Tests.Core;

public sealed class RoutineTests : EngineTest
{
    readonly List<string> heard = [];

    sealed class Runner : Component;

    /// <summary>
    /// Runs an action when an iterator's using block is left, which shows whether the iterator was
    /// disposed.
    /// </summary>
    sealed class Closing(Action action) : IDisposable { public void Dispose() => action(); }

    void Say(string what) => heard.Add($"{Time.FrameCount}:{what}");

    [Fact]
    public void A_routine_resumes_in_the_frame_in_which_its_inner_routine_ends()
    {
        IEnumerator Inner()
        {
            Say("inner");
            yield return null;
            Say("inner ends");
        }
        IEnumerator Outer()
        {
            Say("first");
            yield return null;
            Say("second");
            yield return Inner();
            Say("third");
            yield return Routine.Start(Inner());
            Say("fourth");
        }
        var routine = Routine.Start(Outer());
        Assert.Equal(["0:first"], heard);
        Frames(4);
        // Waiting costs no extra frame: "second" and the start of the inner routine share frame 1,
        // and its end and "third" share frame 2. This holds both for a yielded iterator and for a
        // started routine.
        Assert.Equal(["0:first", "1:second", "1:inner", "2:inner ends", "2:third", "2:inner", "3:inner ends", "3:fourth"], heard);
        Assert.True(routine.IsDone);
    }

    [Fact]
    public void A_routine_started_during_an_update_resumes_in_the_next_frame()
    {
        IEnumerator Steps()
        {
            Say("a");
            yield return null;
            Say("b");
        }
        // The routine is started in the middle of frame 1, which mustn't also run its second step.
        new SceneObject().Add<Starter>(s => s.Starting = () => Routine.Start(Steps()));
        Frames(2);
        Assert.Equal(["1:a", "2:b"], heard);
    }

    sealed class Starter : Component
    {
        public Action? Starting;
        protected override void OnStarted() => Starting!();
    }

    [Fact]
    public void A_routine_can_wait_for_seconds_or_for_a_task_or_until_a_frame_is_drawn()
    {
        var task = new TaskCompletionSource();
        IEnumerator Steps()
        {
            // Two frames last 0.033 s and three last 0.05 s. Staying just below 0.05 keeps
            // rounding from delaying the step to a fourth frame.
            yield return new WaitSeconds(0.049);
            Say("seconds");
            yield return task.Task;
            Say("task");
            yield return WaitForDrawing.Instance;
            Say("drawn");
            yield return null;
            Say("next");
        }
        Routine.Start(Steps());
        Frames(3);
        Assert.Equal(["3:seconds"], heard);
        task.SetResult();
        Frames(2);
        // The drawing phase comes later in the same frame, so "drawn" still belongs to frame 4.
        Assert.Equal(["3:seconds", "4:task", "4:drawn", "5:next"], heard);
    }

    [Fact]
    public void Every_way_to_stop_a_routine_disposes_its_resources()
    {
        var closed = 0;
        IEnumerator Inner()
        {
            // The loop never ends by itself, so this is closed only if stopping the routine
            // disposes its iterator.
            using var held = new Closing(() => closed++);
            while (true) yield return null;
        }
        IEnumerator Outer()
        {
            using var held = new Closing(() => closed++);
            yield return Inner();
        }
        var o = new SceneObject();
        var runner = o.Add<Runner>();

        runner.StopRoutine(runner.StartRoutine(Outer()));
        // Stopping the outer routine must close the inner one as well, so each stop adds 2 to the
        // count.
        Assert.Equal(2, closed);
        runner.StartRoutine(Outer());
        runner.Enabled = false; // this doesn't end the routines: only the object's activity counts
        Assert.Equal(2, closed);
        runner.StopAllRoutines();
        Assert.Equal(4, closed);
        runner.StartRoutine(Outer());
        o.Active = false;
        Assert.Equal(6, closed);
        // An inactive object can't run routines: the call returns null and leaves the count
        // unchanged.
        Assert.Null(runner.StartRoutine(Outer()));
        o.Active = true;
        runner.StartRoutine(Outer());
        o.DestroyNow();
        Assert.Equal(8, closed);
        Assert.Null(runner.StartRoutine(Outer()));
    }

    [Fact]
    public void An_exception_ends_only_its_routine_and_is_logged()
    {
        IEnumerator Failing()
        {
            using var held = new Closing(() => Say("closed"));
            yield return null;
            throw new InvalidOperationException("broken step");
        }
        IEnumerator Fine()
        {
            yield return null;
            Say("fine");
        }
        Routine.Start(Failing());
        Routine.Start(Fine());
        Frames();
        // The exception leaves the using block in frame 1, and the other routine still gets its
        // step in that frame.
        Assert.Equal(["1:closed", "1:fine"], heard);
        Assert.Contains("broken step", Assert.Single(TakeErrors()).Message);
    }

    [Fact]
    public void A_routine_that_stops_itself_finishes_its_current_step()
    {
        Routine? self = null;
        IEnumerator Steps()
        {
            yield return null;
            // Stop is called from within the running step, which goes on to its next yield but
            // isn't resumed after it.
            self!.Stop();
            Say("finished");
            yield return null;
            Say("never");
        }
        self = Routine.Start(Steps());
        Frames(3);
        Assert.Equal(["1:finished"], heard);
    }

    [Fact]
    public void Each_step_of_a_routine_reads_the_iterators_Current_once()
    {
        var steps = new Counting();
        Routine.Start(steps);
        // The start makes the first move and two frames make the next two. The move in the third
        // frame returns false, so Current isn't read again and the count is 3.
        Frames(3);
        Assert.Equal(3, steps.Reads);
    }

    sealed class Counting : IEnumerator
    {
        public int Reads, Moves;
        public object? Current { get { Reads++; return null; } }
        public bool MoveNext() => ++Moves <= 3;
        public void Reset() { }
    }
}
