namespace Quillon.Base.Async;

/// <summary>Determines the waits between attempts. Only one wait can run at a time.</summary>
public interface IBackoff
{
    Task Wait(CancellationToken cancellationToken);
    /// <summary>Ends the current wait early, without an exception, and resets the delay.</summary>
    void Reset();
}

/// <summary>A delay that can be ended early. The waiting task then completes normally, without an exception.</summary>
public sealed class CancellableDelay
{
    CancellationTokenSource? internalTokenSource;

    public async Task Wait(TimeSpan duration, CancellationToken cancellationToken)
    {
        using var source = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        internalTokenSource = source;
        try
        {
            await Task.Delay(duration, source.Token);
        }
        catch (OperationCanceledException) when (!cancellationToken.IsCancellationRequested)
        {
        }
        finally
        {
            internalTokenSource = null;
        }
    }

    public void Cancel() => internalTokenSource?.Cancel();

    /// <summary>Rounds a wait to whole milliseconds, since a timer would ignore the fraction.</summary>
    internal static TimeSpan Round(double milliseconds) =>
        TimeSpan.FromMilliseconds(Math.Round(milliseconds, MidpointRounding.AwayFromZero));
}

public sealed class FixedDelay(TimeSpan interval) : IBackoff
{
    readonly CancellableDelay cancellableDelay = new();

    public Task Wait(CancellationToken cancellationToken) => cancellableDelay.Wait(interval, cancellationToken);

    public void Reset() => cancellableDelay.Cancel();
}

/// <summary>Each wait is twice as long as the one before, up to a maximum.</summary>
public sealed class ExponentialBackoffDelay(TimeSpan interval, TimeSpan maxInterval) : IBackoff
{
    readonly CancellableDelay cancellableDelay = new();

    public int Attempt { get; private set; }

    public Task Wait(CancellationToken cancellationToken) => cancellableDelay.Wait(Delay(++Attempt), cancellationToken);

    public void Reset()
    {
        // Attempt is reset first: Cancel may run the waiting code at once, which then waits again and counts the next attempt.
        Attempt = 0;
        cancellableDelay.Cancel();
    }

    internal TimeSpan Delay(int attempt) =>
        CancellableDelay.Round(Math.Min(interval.TotalMilliseconds * Math.Pow(2, attempt - 1), maxInterval.TotalMilliseconds));
}

/// <summary>Waits for a random time above a minimum, so that many devices don't connect at the same moment.</summary>
public sealed class JitterDelay(TimeSpan minInterval, TimeSpan randomInterval) : IBackoff
{
    readonly CancellableDelay cancellableDelay = new();

    public Task Wait(CancellationToken cancellationToken) =>
        cancellableDelay.Wait(
            minInterval + CancellableDelay.Round(Random.Shared.NextDouble() * randomInterval.TotalMilliseconds), cancellationToken);

    public void Reset() => cancellableDelay.Cancel();
}
