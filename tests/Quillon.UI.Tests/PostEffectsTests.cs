using Quillon.UI.Shading;
using Vantor.Animation;

namespace Quillon.UI.Tests;

public sealed class PostEffectsTests
{
    [Fact]
    public void Only_colour_channels_with_a_curve_are_changed()
    {
        var pixels = PostEffects.MakeCurves(null, Curve.Parse("0,1 1,0"), Curve.Parse("0,-1 1,3"));
        Assert.Equal(256 * 4, pixels.Length);
        foreach (var (at, expected) in new[] { (0, new byte[] { 0, 255, 0, 255 }), (64, [64, 191, 1, 255]), (255, [255, 0, 255, 255]) })
            Assert.Equal(expected, pixels.AsSpan(at * 4, 4));
    }
}
