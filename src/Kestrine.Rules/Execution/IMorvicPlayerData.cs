namespace Kestrine.Rules.Execution;

/// <summary>The session's data about its player. It is part of the profile, and only the runtime changes it.</summary>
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
    /// <summary>How many commands have changed the profile. If device and server have different numbers, their profiles differ.</summary>
    int SaveCount { get; }
    DateTime PreviousSessionStartedTime { get; }
    /// <summary>When the profile was last saved before this session.</summary>
    DateTime PreviousSessionLastSavedTime { get; }
    /// <summary>The device's platform as a number, for example 8 for iOS.</summary>
    int Platform { get; }
    string AppId { get; }
    string InstallId { get; }
    string ClientVersion { get; }
}
