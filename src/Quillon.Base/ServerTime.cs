namespace Quillon.Base;

/// <summary>The server's clock: the device's own in UTC, moved by what the server told. "Local" means the device's clock in UTC.</summary>
public interface IServerTime
{
    /// <summary>Server clock minus device clock, in milliseconds.</summary>
    long serverTimeMsOffset { get; }
    long GetCurrentTimeLongMs();
    void SetCurrentTime(long serverUnixUtcTime);
    DateTime GetCurrentTime();
    DateTime ServerToLocalTime(long serverTime);
    DateTime LocalToServerTime(DateTime localTime);
    DateTime ServerToLocalTime(DateTime serverTime);
    void AddDebugMinutes(int amount);
    /// <summary>Forgets what the server told; debug minutes stay.</summary>
    void ResetServerOffset();
}

/// <summary>The process's one server clock. Start-up installs it before other threads read it.</summary>
public static class ServerTime
{
    static IServerTime? instance;

    public static IServerTime Instance
    {
        get => instance ??= new BasicServerTime();
        set => instance = value;
    }

    public static DateTime Now => Instance.GetCurrentTime();

    public static long NowMs => Instance.GetCurrentTimeLongMs();
}
