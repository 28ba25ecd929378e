namespace Quillon.Base;

/// <summary>
/// The server's clock, calculated from the device's clock and the time that the server last sent. "Local" means the device's clock in UTC.
/// </summary>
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
    /// <summary>Removes the correction by the server's time. Minutes that were added for debugging stay.</summary>
    void ResetServerOffset();
}

/// <summary>The server clock of the whole process. It is set at start-up, before other threads read it.</summary>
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
