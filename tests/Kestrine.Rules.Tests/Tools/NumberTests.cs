/*
 * Pins the edge cases of the number helpers: fixed-point arithmetic in thousandths, mapping
 * between ranges, approximate equality and weighted picks from a curve. Each test calls static
 * methods or small objects directly and needs no profile or configuration.
 */
namespace Kestrine.Rules.Tests.Tools;

public class NumberTests
{
    [Fact]
    public void Calculations_with_thousandths_truncate_their_results()
    {
        // 1500 stands for 1.5, so the first product is 2.25. A product of -0.001 becomes 0, not
        // -1. Divide3dps cuts 1.5 to a whole 1, which is 1000. Dividing by zero gives 0 instead of
        // throwing.
        Assert.Equal([2250, 0, 1000, 2, 0, 0],
            [FixedNumberUtils.Multiply3dps(1500, 1500), FixedNumberUtils.Multiply3dps(-1, 1), FixedNumberUtils.Divide3dps(1500, 1000),
                FixedNumberUtils.DivideWholeWith3dp(3, 1500), FixedNumberUtils.Divide3dps(5, 0),
                FixedNumberUtils.DivideWholeWith3dp(5, 0)]);
        MorvicRandom random = new(1), untouched = new(1);
        Assert.True(!FixedNumberUtils.Chance3dp(random, 0) && FixedNumberUtils.Chance3dp(random, 1000));
        // Chances of 0 and 1000 are certain and draw no random number. Drawing one would shift all
        // later results from the same seed.
        Assert.Equal(untouched.Seed1, random.Seed1);
        Assert.True(FixedNumberUtils.Chance3dp(random, 999));
        Assert.NotEqual(untouched.Seed1, random.Seed1);
    }

    /// <summary>
    /// The range from x to y is mapped to 0 to 10. It may fall: 2 between 10 and 0 is 8 tenths of
    /// the way. If x equals y, the result is the start value.
    /// </summary>
    [Theory]
    [InlineData(5, 0, 10, 5)]
    [InlineData(-1, 0, 10, 0)]
    [InlineData(11, 0, 10, 10)]
    [InlineData(11, 3, 3, 0)]
    [InlineData(2, 10, 0, 8)]
    [InlineData(11, 10, 0, 0)]
    public void A_value_is_mapped_from_one_range_to_another_and_clamped(float t, float x, float y, float expected)
    {
        Assert.Equal(expected, MathUtils.Interpclamp(0f, 10f, t, x, y));
        Assert.Equal(expected, MathUtils.Interpclamp(0d, 10d, t, x, y));
        var day = DateTime.UnixEpoch.AddDays(20);
        Assert.Equal(expected, MathUtils.Interpclamp(0, 10, day.AddHours(t), day.AddHours(x), day.AddHours(y)));
        Assert.Equal(day.AddSeconds(expected), MathUtils.Interpclamp(day, day.AddSeconds(10), t, x, y));
    }

    [Fact]
    public void An_interpolation_accepts_its_points_in_rising_or_falling_order()
    {
        // The values 0, 10, 20 and 30 belong to the points 3, 2, 1 and 0. So 2.5 lies halfway
        // between the first two and gives 5, and times outside the points get the nearest end
        // value.
        Assert.Equal([5, 25, 0, 30], new[] { 2.5f, 0.5f, 9, -1 }.Select(t => MathUtils.Interpclamp(0, 10, 20, 30, t, 3, 2, 1, 0)));
        Assert.Equal([5, 25, 0, 30], new[] { 0.5f, 2.5f, -1, 9 }.Select(t => MathUtils.Interpclamp(0, 10, 20, 30, t, 0, 1, 2, 3)));
    }

    [Fact]
    public void Approximate_equality_allows_a_small_relative_difference()
    {
        Assert.True(
            MathUtils.Approximately(0, 0) && MathUtils.Approximately(1_000_000, 1_000_000.5f) && !MathUtils.Approximately(1, 1.000002f));
        Assert.Equal(0.12, MathUtils.GetFloatTo2dp(0.125f));
    }

    [Fact]
    public void Random_times_are_picked_in_proportion_to_the_area_below_a_curve()
    {
        // The curve is a triangle from 1 to 3 with its peak at 2. Beyond the last key it keeps
        // that key's value.
        AnimationCurveTO curve = new() { keyFrames = [new() { time = 1 }, new() { time = 2, value = 4 }, new() { time = 3 }] };
        Assert.Equal([2, 4, 0], new[] { 1.5f, 2, 7 }.Select(time => curve.Evaluate(time)));
        AnimationCurveWeight weights = new(curve, 31);
        Assert.Equal((1, 3), (weights.EvaluateArea(0), weights.EvaluateArea(1)));
        // Half of the area lies before the peak, so 0.5 gives a time near 2. The result is
        // approximate, hence the tolerance.
        Assert.InRange(weights.EvaluateArea(0.5f), 1.9f, 2.1f);
        Assert.Throws<ArgumentOutOfRangeException>(() => new AnimationCurveWeight(curve, 1));
    }
}
