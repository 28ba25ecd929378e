using System.Globalization;

namespace Kestrine.Game.App;

/// <summary>Where no server knows the player, the device remembers since when somebody has been playing on it, and when last.</summary>
public sealed class DevicePlayerData : IMorvicPlayerData, IDiDestroyedHandler
{
    const string FirstSeenKey = "Player_FirstSeen", LastSeenKey = "Player_LastSeen";

    readonly IDeviceFilterInfoProvider device;

    public DevicePlayerData(IDeviceFilterInfoProvider device)
    {
        this.device = device;
        ProfileCreationTime = Read(FirstSeenKey) ?? Write(FirstSeenKey);
        PreviousSessionLastSavedTime = Read(LastSeenKey) ?? ProfileCreationTime;
        Write(LastSeenKey);
    }

    public TimeSpan OffsetFromUTC => TimeZoneInfo.Local.GetUtcOffset(Time.UtcNow);
    public DateTime ProfileCreationTime { get; }
    public DateTime PreviousSessionLastSavedTime { get; }
    public string Clide => "";
    public int GameLogicVersion => 0;
    public string SessionGuid => "";
    public int SessionCount => 0;
    public DateTime SessionStartedTime => default;
    public DateTime LastSavedTime => default;
    public int SaveCount => 0;
    public DateTime PreviousSessionStartedTime => default;
    public string AppId => "";
    public string InstallId => "";
    public string ClientVersion => "";
    public int Platform => MorvicDeviceFilterInfoProvider.GetPlatformIntFromEnum(device.DevicePlatform);

    public void OnDiDestroyed() => Write(LastSeenKey);

    static DateTime? Read(string key) =>
        DateTime.TryParse(Prefs.GetString(key), CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var time) ? time : null;

    static DateTime Write(string key)
    {
        Prefs.SetString(key, Time.UtcNow.ToString("O", CultureInfo.InvariantCulture));
        return Time.UtcNow;
    }
}
