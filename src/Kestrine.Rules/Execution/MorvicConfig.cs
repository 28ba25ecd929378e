namespace Kestrine.Rules.Execution;

/// <summary>How strict the runtime is. All contexts of a game share it.</summary>
public sealed record MorvicConfig
{
    /// <summary>How far a command's time may be ahead of the clock. Below 0, as far as it likes.</summary>
    public float FailIfTimeStampInFutureSecs = 5;
    public float TimestampBeforeLastSaveToleranceSecs;
    public float TimestampBeforeSessionStartToleranceSecs;
    /// <summary>Each command carries along what the player had, so that the server notices a difference.</summary>
    public bool ProcessHeadersAsClient;
    public bool ProcessHeadersAsServer = true;
    /// <summary>Whether a command may be older than the last save or the session.</summary>
    public bool ValidationsEnabled = true;
    public long MinTimestampMs = 1_540_000_000_000;
    /// <summary>Wrong times are only logged.</summary>
    public bool LenientTimeValidation;
}
