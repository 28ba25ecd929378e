namespace Kestrine.Rules.Execution;

/// <summary>What a session knows of its player beside the profile.</summary>
public interface IMorvicPlayerData
{
    TimeSpan OffsetFromUTC { get; }
    DateTime ProfileCreationTime { get; }
    /// <summary>When the player was last there before this session.</summary>
    DateTime PreviousSessionLastSavedTime { get; }
    /// <summary>A runtime's number for the device's platform.</summary>
    int Platform { get; }
}
