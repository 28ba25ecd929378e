using System.Numerics;

namespace Quillon.Hosting.Tests;

public sealed class MathVantorUtilsTests
{
    [Fact]
    public void The_average_and_the_median_and_the_standard_deviation_are_calculated()
    {
        Assert.Equal((0, 0, 0), (MathVantorUtils.Average([]), MathVantorUtils.StandardDeviation([]), MathVantorUtils.Median([])));
        Assert.Equal(2, MathVantorUtils.StandardDeviation([2, 4, 4, 4, 5, 5, 7, 9]));
        Assert.Equal(2.5f, MathVantorUtils.Median([1, 2, 3, 4]));
        Assert.Equal(2, MathVantorUtils.MedianUnsorted([3, 1, 2]));
        Assert.Equal(1, MathVantorUtils.SafeDot(new(1.0001f, 0, 0), Vector3.UnitX));
    }

    [Theory]
    [InlineData(5, 0, 10, 20, 30, 5)]
    [InlineData(-1, 0, 10, 20, 30, 0)]
    [InlineData(15, 0, 10, 20, 30, 15)]
    [InlineData(25, 0, 10, 20, 30, 25)]
    [InlineData(99, 0, 10, 20, 30, 30)]
    [InlineData(25, 30, 20, 10, 0, 5)]
    [InlineData(15, 30, 20, 10, 0, 15)]
    [InlineData(5, 30, 20, 10, 0, 25)]
    public void Values_are_interpolated_between_rising_or_falling_thresholds(float t, float w, float x, float y, float z, float expected)
    {
        Vector2 a = new(0, 1), b = new(10, 1), c = new(20, 1), d = new(30, 1);
        Assert.Equal(new(expected, 1), MathVantorUtils.Interpclamp(a, b, c, d, t, w, x, y, z));
        Assert.Equal(new(Math.Min(expected, 20), 1), MathVantorUtils.Interpclamp(a, b, c, t, w, x, y));
        Assert.Equal(new(Math.Min(expected, 10), 1), MathVantorUtils.Interpclamp(a, b, t, w, x));
        Assert.Equal(a, MathVantorUtils.Interpclamp(a, b, t, x, x));
    }
}
