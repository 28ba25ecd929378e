/*
 * Checks curves, easing functions and gradients by sampling them at chosen times and comparing the
 * results with values worked out by hand. The tests share no state and need no running engine, so
 * they can run in any order.
 */
using Vantor.Animation;

namespace Vantor.Tests.Animation;

public class CurveTests
{
    [Theory]
    [InlineData(CurveWrap.Default, 2.25f, 4)]
    [InlineData(CurveWrap.ClampForever, -1, 0)]
    [InlineData(CurveWrap.Loop, 2.5f, 1)]
    [InlineData(CurveWrap.Loop, -0.5f, 3)]
    [InlineData(CurveWrap.PingPong, 2.5f, 3)]
    [InlineData(CurveWrap.PingPong, -0.5f, 1)]
    public void A_curve_is_clamped_or_repeated_outside_its_keys(CurveWrap wrap, float time, float expected)
    {
        // The curve is the line value = 2 * time from 0 to 2. Loop takes 2.5 back to 0.5, which
        // gives 1, while PingPong mirrors it to 1.5, which gives 3.
        var curve = Curve.Linear(0, 0, 2, 4);
        curve.Before = curve.After = wrap;
        Assert.Equal(expected, curve.Evaluate(time), 4);
    }

    [Fact]
    public void A_curve_from_text_passes_smoothly_through_its_points()
    {
        var curve = Curve.Parse("0,0 0.6,1.1 1,1");
        Assert.Equal(1.1f, curve.Evaluate(0.6f), 4);
        // The samples lie 0.002 apart, so the limits allow a slope from 0 to 5 at the middle key.
        Assert.InRange(curve.Evaluate(0.6f + 1e-3f) - curve.Evaluate(0.6f - 1e-3f), 0, 0.01f);
        Assert.Equal(0.5f, Curve.Parse("0,0,0,0 1,1,0,0").Evaluate(0.5f), 4);
        Assert.Throws<FormatException>(() => Curve.Parse("0,0 0,1"));
        Assert.Throws<FormatException>(() => Curve.Parse("0"));
    }

    [Fact]
    public void A_curve_keeps_its_value_until_the_next_key_if_the_tangent_is_infinite()
    {
        var curve = new Curve(new(0, 1, 0, float.PositiveInfinity), new CurveKey(1, 5));
        Assert.Equal(1, curve.Evaluate(0.99f));
        Assert.Equal(5, curve.Evaluate(1));
    }

    [Fact]
    public void Every_ease_runs_from_0_to_1_without_a_jump()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, ease.Evaluate(0), 3);
            Assert.Equal(1, ease.Evaluate(1), 3);
            // A step of 0.001 may change the value by less than 0.05, so steep eases pass but a
            // real jump fails.
            for (var i = 0; i < 1000; i++)
            {
                var step = Math.Abs(ease.Evaluate((i + 1) / 1000f) - ease.Evaluate(i / 1000f));
                Assert.True(step < 0.05f, $"{ease} jumps by {step} at {i / 1000f}");
            }
        }
    }

    [Fact]
    public void A_gradient_blends_colours_and_alphas_separately()
    {
        var gradient = new Gradient([new(new(0, 0, 0), 0), new(new(1, 0, 0), 0.5f)], [new(1, 0), new(0, 1)]);
        // Time 0.25 is halfway to the second colour key but only a quarter of the way between the
        // alpha keys, hence red 0.5 and alpha 0.75.
        Assert.Equal(new Color(0.5f, 0, 0, 0.75f), gradient.Evaluate(0.25f));
        Assert.Equal(new Color(1, 0, 0, 0), gradient.Evaluate(2));
        Assert.Equal(new Color(1, 0, 0, 0.5f), Gradient.Parse("0 #FF000000, 1 #FF0000FF").Evaluate(0.5f) with { A = 0.5f });
        gradient.Fixed = true;
        // A fixed gradient doesn't blend: between 0 and 0.5 it shows the colour of the key at 0.5.
        Assert.Equal(1, gradient.Evaluate(0.25f).R);
        Assert.Throws<ArgumentException>(() => gradient.SetKeys(new ColorKey[9], []));
    }
}
