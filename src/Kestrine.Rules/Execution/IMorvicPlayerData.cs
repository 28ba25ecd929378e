namespace Kestrine.Rules.Execution;

/// <summary>What a session knows of its player. It is part of the profile; only the runtime changes it.</summary>
public interface IMorvicPlayerData
{
    TimeSpan OffsetFromUTC { get; }
    /// <summary>The player's id.</summary>
    string Clide { get; }
    int GameLogicVersion { get; }
    DateTime ProfileCreationTime { get; }
    string SessionGuid { get; }
    int SessionCount { get; }
    DateTime SessionStartedTime { get; }
    DateTime LastSavedTime { get; }
    /// <summary>How many commands have changed the profile: device and server agree when they count alike.</summary>
    int SaveCount { get; }
    DateTime PreviousSessionStartedTime { get; }
    /// <summary>When the player was last there before this session.</summary>
    DateTime PreviousSessionLastSavedTime { get; }
    /// <summary>The device's platform as a number, for example 8 for iOS.</summary>
    int Platform { get; }
    string AppId { get; }
    string InstallId { get; }
    string ClientVersion { get; }
}
