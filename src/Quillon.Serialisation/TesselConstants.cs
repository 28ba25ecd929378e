namespace Quillon.Serialisation;

public static class TesselConstants
{
    /// <summary>The time from which all stored times are counted, in milliseconds.</summary>
    public static readonly DateTime Epoch = DateTime.UnixEpoch;

    static readonly long firstMs = -Epoch.Ticks / TimeSpan.TicksPerMillisecond;
    static readonly long lastMs = (DateTime.MaxValue.Ticks - Epoch.Ticks) / TimeSpan.TicksPerMillisecond;

    /// <summary>Converts a stored time. If it is out of DateTime's range, returns the nearest possible one.</summary>
    public static DateTime ToTime(long milliseconds) =>
        Epoch.AddTicks(Math.Clamp(milliseconds, firstMs, lastMs) * TimeSpan.TicksPerMillisecond);

    /// <summary>Converts a stored duration. If it is out of TimeSpan's range, returns the nearest possible one.</summary>
    public static TimeSpan ToDuration(long milliseconds) => new(Math.Clamp(
        milliseconds, long.MinValue / TimeSpan.TicksPerMillisecond, long.MaxValue / TimeSpan.TicksPerMillisecond)
            * TimeSpan.TicksPerMillisecond);

    public const int ReservedFieldNumberPolymorphicId = 1;
    public const int ReservedFieldNumberPolymorphicContent = 2;
    public const int ReservedBaseClassTagUnknown = 0;
    public const int ReservedBaseClassTagDefault = 1;
    /// <summary>The name of the constant in which each subtype declares its id.</summary>
    public const string PolymorphicIdKey = "_PolymorphicId";
}
