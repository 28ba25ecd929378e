namespace Kestrine.Online.Gateway;

/// <summary>How long an attempt may take: the first ones must be quick, later ones get more time.</summary>
public sealed class TimeoutStrategy(TimeSpan connectionTimeout, TimeSpan responseTimeout, float multiplier, int fastAttempts)
{
    /// <param name="attempt">Counted from 1.</param>
    public TimeSpan ConnectionTimeout(int attempt) => For(attempt, connectionTimeout);
    public TimeSpan ResponseTimeout(int attempt) => For(attempt, responseTimeout);

    TimeSpan For(int attempt, TimeSpan time) => attempt <= fastAttempts ? time
        : TimeSpan.FromMilliseconds(Math.Round(time.TotalMilliseconds * multiplier, MidpointRounding.AwayFromZero));
}

/// <summary>How long to wait before the next attempt: each time twice as long, up to a maximum.</summary>
public sealed class ExponentialBackoffStrategy(TimeSpan baseDelay, TimeSpan maxBackoffTime)
{
    public const int MAX_RETRIES = 30;

    /// <summary>Returns the rest of the delay, which began with the last attempt.</summary>
    public TimeSpan DelayBeforeNextRetry(DateTime lastAttempt, int attempt, DateTime now)
    {
        var delay = TimeSpan.FromMilliseconds(Math.Round(Math.Min(
            baseDelay.TotalMilliseconds * Math.Pow(2, Math.Min(attempt - 1, MAX_RETRIES)), maxBackoffTime.TotalMilliseconds)));
        var remaining = lastAttempt + delay - now;
        if (remaining < TimeSpan.Zero) return TimeSpan.Zero;
        return remaining < delay ? remaining : delay;
    }
}
