/*
 * Checks how a batch loop picks its waits and how the exponential backoff computes, ends and
 * cancels one. The loop gets a scripted Sender and three Recorders that write to one shared list,
 * so the order of that list is the result. Their tasks are already complete when returned, so the
 * loop runs inside Start and the steps can be checked right after it.
 */
using static Quillon.Base.Async.IBatchSender;

namespace Quillon.Base.Tests.Async;

public sealed class BatchLoopTests
{
    readonly List<string> steps = [];

    [Fact]
    public void The_wait_after_a_batch_depends_on_its_result()
    {
        Sender sender = new(SendResult.Success, SendResult.Error, SendResult.Error, SendResult.Offline);
        BatchLoop loop = new(sender, Backoff("ok"), Backoff("offline"), Backoff("error"));
        // Stop is called during the last send, before its result is returned, so the wait for
        // Offline is still recorded.
        sender.Finished = loop.Stop;
        loop.Start();
        // Only Success resets the other two backoffs.
        Assert.Equal(["reset error", "reset offline", "ok", "error", "error", "offline"], steps);
        Assert.True(loop.IsRunning);
        Assert.Throws<InvalidOperationException>(loop.Start);
    }

    [Fact]
    public void Each_wait_is_twice_as_long_as_the_previous_one_up_to_a_maximum()
    {
        ExponentialBackoffDelay backoff = new(TimeSpan.FromSeconds(1.5), TimeSpan.FromSeconds(5));
        // Doubling gives 1.5, 3 and then 6, which is cut to 5; attempt 5000 must give the maximum
        // too.
        Assert.Equal([1.5, 3, 5, 5, 5], new[] { 1, 2, 3, 4, 5000 }.Select(attempt => backoff.Delay(attempt).TotalSeconds));
        backoff = new(TimeSpan.FromMilliseconds(0.5), TimeSpan.FromSeconds(5));
        Assert.Equal([1, 1, 2], new[] { 1, 2, 3 }.Select(attempt => backoff.Delay(attempt).TotalMilliseconds));
    }

    [Fact]
    public async Task A_reset_ends_a_wait_without_an_exception_but_a_cancellation_throws()
    {
        // Five minutes is far longer than the test, so only the reset or the cancellation can end
        // a wait.
        ExponentialBackoffDelay backoff = new(TimeSpan.FromMinutes(5), TimeSpan.FromMinutes(5));
        var wait = backoff.Wait(TestContext.Current.CancellationToken);
        backoff.Reset();
        await wait;
        Assert.Equal(0, backoff.Attempt);

        using CancellationTokenSource source = new();
        wait = backoff.Wait(source.Token);
        source.Cancel();
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => wait);
    }

    Recorder Backoff(string name) => new(name, steps);

    sealed class Recorder(string name, List<string> steps) : IBackoff
    {
        public Task Wait(CancellationToken cancellationToken)
        {
            steps.Add(name);
            return Task.CompletedTask;
        }

        public void Reset() => steps.Add("reset " + name);
    }

    sealed class Sender(params SendResult[] results) : IBatchSender
    {
        int sent;
        public Action? Finished;

        public void Start() { }

        public Task<SendResult> Send(CancellationToken cancellationToken)
        {
            if (sent == results.Length - 1)
                Finished?.Invoke();
            return Task.FromResult(results[sent++]);
        }
    }
}
