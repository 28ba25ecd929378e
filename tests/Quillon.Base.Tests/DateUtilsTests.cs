/*
 * Checks conversions between DateTime and Unix time at their limits: negative fractions, 32-bit
 * overflow and part days.
 */
namespace Quillon.Base.Tests;

public sealed class DateUtilsTests
{
    [Fact]
    public void Timestamps_are_rounded_towards_zero_and_limited_to_32_bits()
    {
        var epoch = DateUtils.UnixMsToDateTime(0);
        Assert.Equal(DateTimeKind.Utc, epoch.Kind);
        Assert.Equal(0, DateUtils.DateTimeToUnixMs(epoch.AddTicks(-5000)));
        Assert.Equal(-1, DateUtils.DateTimeToUnixSecs(epoch.AddSeconds(-1.5)));
        // The largest 32-bit second is 03:14:07, so this is two seconds beyond it.
        Assert.Equal(int.MaxValue, DateUtils.DateTimeToUnixSecs(new DateTime(2038, 1, 19, 3, 14, 9)));
        Assert.Equal(1, DateUtils.DateTimeToUnixDays(epoch.AddHours(47)));
        Assert.Throws<ArgumentOutOfRangeException>(() => DateUtils.ToDateTimeMs(1ul << 63));
    }
}
