namespace Kestrine.Rules.Execution;

/// <summary>Settings for how strictly commands are checked. All contexts of a game share them.</summary>
public sealed record MorvicConfig
{
    /// <summary>How far a command's time may be ahead of the clock. If negative, there is no limit.</summary>
    public float FailIfTimeStampInFutureSecs = 5;
    public float TimestampBeforeLastSaveToleranceSecs;
    public float TimestampBeforeSessionStartToleranceSecs;
    /// <summary>Whether each command gets a header with the player's state, so that the server notices differences.</summary>
    public bool ProcessHeadersAsClient;
    public bool ProcessHeadersAsServer = true;
    /// <summary>Whether commands are checked for being older than the last save or the session's start.</summary>
    public bool ValidationsEnabled = true;
    public long MinTimestampMs = 1_540_000_000_000;
    /// <summary>Whether commands with wrong times are only logged instead of refused.</summary>
    public bool LenientTimeValidation;
}
