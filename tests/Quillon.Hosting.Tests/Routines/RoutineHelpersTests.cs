using System.Collections;

namespace Quillon.Hosting.Tests.Routines;

public sealed class RoutineHelpersTests : EngineTest
{
    readonly VantorCoroutineRunner runner = new SceneObject("runner").Add<VantorCoroutineRunner>();
    readonly List<string> heard = [];
    readonly IResponseHandler handler;

    public RoutineHelpersTests()
    {
        Logger.Init([], 64);
        handler = DelegateResponseHandler.Create(() => heard.Add("success"), error => heard.Add(error.ErrorCode + error.DebugMessage));
    }

    public override void Dispose()
    {
        Logger.Destroy();
        base.Dispose();
    }

    IEnumerator Steps(int frames, bool fails = false)
    {
        for (var i = 0; i < frames; i++)
            yield return null;
        if (fails)
            throw new IOException("boom");
        heard.Add("end");
    }

    [Fact]
    public void Errors_in_a_routine_reach_its_handler_instead_of_the_engine()
    {
        CoroutineHandler routines = new("iap", runner);
        IEnumerator Outer(IResponseHandler response)
        {
            yield return Steps(1, fails: true);
            response.OnSuccess();
        }
        routines.Start(Outer, handler);
        Frames(3);
        Assert.Equal(["500100Uncaught Exception: boom", "success"], heard);
        Assert.Equal(("iap", 500100), (Logger.Ring.GetLogLine(0).channel, Logger.Ring.GetLogLine(0).errorCode));

        Assert.Null(routines.Start(_ => throw new IOException("early"), handler));
        Assert.Equal("500100Uncaught Exception: early", heard[^1]);
    }

    [Fact]
    public void An_inactive_runner_starts_no_routine()
    {
        runner.Object.Active = false;
        Assert.Null(runner.StartCoroutine(Steps(0)));
        Assert.NotNull(Steps(0).ToTask(runner).Exception);
        Assert.Empty(heard);
    }

    [Fact]
    public void A_task_made_from_a_routine_ends_like_the_routine()
    {
        Task good = Steps(2).ToTask(runner), bad = Steps(1, fails: true).ToTask(runner), stopped = Steps(100).ToTask(runner);
        Assert.False(good.IsCompleted);
        Frames(2);
        Assert.True(good.IsCompletedSuccessfully);
        Assert.IsType<IOException>(bad.Exception!.InnerException);
        runner.StopAllCoroutines();
        Assert.True(stopped.IsCanceled);
    }

    [Fact]
    public void A_routine_that_waits_for_a_task_gets_the_tasks_result_or_exception()
    {
        TaskCompletionSource<int> source = new();
        CoroutineResult<int> result = new(), failed = new();
        var waiting = runner.StartCoroutine(source.Task.ToEnumerator(result))!;
        Frames(2);
        Assert.False(waiting.IsDone);
        source.SetResult(5);
        Frames();
        Assert.Equal((true, 5), (waiting.IsDone, result.Result));

        Assert.True(runner.StartCoroutine(Task.FromException<int>(new IOException()).ToEnumerator(failed))!.IsDone);
        Assert.IsType<IOException>(failed.Exception);
    }

    [Fact]
    public void Actions_from_other_threads_run_in_order_even_if_one_fails()
    {
        MainThreadDispatcher dispatcher = new(runner);
        Thread worker = new(() =>
        {
            dispatcher.Invoke(() => heard.Add("first"));
            dispatcher.Invoke(() => throw new IOException());
            dispatcher.Invoke(() => dispatcher.Invoke(() => heard.Add("last")));
        });
        worker.Start();
        worker.Join();
        Assert.Empty(heard);
        Frames();
        Assert.Equal(["first", "last"], heard);

        // A thread that keeps posting actions must not block the frame.
        Thread busy = new(Post);
        void Post() => dispatcher.Invoke(Again);
        void Again()
        {
            if (heard.Count > 10) return;
            heard.Add("busy");
            Thread poster = new(Post);
            poster.Start();
            poster.Join();
        }
        busy.Start();
        busy.Join();
        Frames();
        Assert.Equal(3, heard.Count);
    }
}
