/*
 * Adds timestamps to the Unix epoch to get dates, and scales the ticks since the epoch to get
 * timestamps. Several names lead to the same calculation. Results of type int are limited to the
 * range of int, and dates before the epoch give negative numbers.
 */
namespace Quillon.Base;

/// <summary>
/// Converts dates from and to Unix timestamps. The game's rules rely on the exact rounding, towards zero. A date's DateTimeKind is ignored.
/// </summary>
public static class DateUtils
{
    static readonly DateTime epoch = DateTime.UnixEpoch;

    /// <summary>
    /// The result has the kind Utc, like the epoch. A timestamp outside the range of DateTime
    /// throws.
    /// </summary>
    public static DateTime UnixTimeStampToDateTime(long unixTimeStampInMS) => epoch.AddMilliseconds(unixTimeStampInMS);
    public static DateTime ToDateTimeMs(long unixTimeStampInMS) => epoch.AddMilliseconds(unixTimeStampInMS);
    public static DateTime ToDateTimeMs(ulong unixTimeStampInMS) => epoch.AddMilliseconds(unixTimeStampInMS);
    public static DateTime UnixMsToDateTime(long unixTimeStampInMS) => epoch.AddMilliseconds(unixTimeStampInMS);

    public static DateTime UnixTimeStampSecondsToDateTime(long unixTimeStampInSeconds) => epoch.AddSeconds(unixTimeStampInSeconds);
    public static DateTime UnixSecondsToDateTime(long unixTimeStampInSeconds) => epoch.AddSeconds(unixTimeStampInSeconds);
    public static DateTime ToDateTimeSecs(long unixTimeStampInSecs) => epoch.AddSeconds(unixTimeStampInSecs);
    public static DateTime ToDateTimeSecs(ulong unixTimeStampInSecs) => epoch.AddSeconds(unixTimeStampInSecs);

    public static long DateTimeToUnixMSTimestamp(DateTime dateTime) => DateTimeToUnixMs(dateTime);
    public static long ToUnixMs(this DateTime dateTime) => DateTimeToUnixMs(dateTime);
    /// <summary>
    /// A tick is 100 ns, so 10,000 make a millisecond. The cast cuts off the fraction: -15,000
    /// ticks are -1.5 ms and give -1.
    /// </summary>
    public static long DateTimeToUnixMs(DateTime dateTime) => (long)(TicksSinceEpoch(dateTime) * 0.0001);

    /// <summary>Returns seconds, despite its name.</summary>
    public static int DateTimeToUnixMSTimestampSeconds(DateTime dateTime) => DateTimeToUnixSecs(dateTime);
    public static int DateTimeToUnixSecs(DateTime dateTime) => Saturate(ToUnixSecs(dateTime));
    /// <summary>
    /// The factor is 1 / 864,000,000,000, the ticks of a day.
    /// </summary>
    public static int DateTimeToUnixDays(DateTime dateTime) => Saturate(TicksSinceEpoch(dateTime) * 1.1574074074074074e-12);
    public static double ToUnixSecs(this DateTime dateTime) => TicksSinceEpoch(dateTime) * 0.0000001;
    /// <summary>
    /// A float has 24 significant bits, so around 1.7 billion seconds its steps are 128 seconds.
    /// </summary>
    public static float DateTimeToUnixTimestampFloat(DateTime dateTime) => (float)ToUnixSecs(dateTime);

    public static long MinutesToMillis(int minutes) => minutes * 60_000L;
    /// <summary>
    /// The long factor prevents an int overflow, which would start at 25 days.
    /// </summary>
    public static long DaysToMillis(int days) => days * 86_400_000L;

    static double TicksSinceEpoch(DateTime dateTime) => dateTime.Ticks - epoch.Ticks;

    /// <summary>
    /// Limits the value before the cast: 3,000,000,000 seconds become 2,147,483,647.
    /// </summary>
    static int Saturate(double value) => (int)Math.Clamp(value, int.MinValue, int.MaxValue);
}
