/*
 * Checks the arithmetic behind render resolution: the list of DPI options for a screen, the choice
 * among them, and the scale that a scaling module asks for.
 */
using Kestrine.Model.Scaling;

namespace Kestrine.Game.Tests.Configuration;

public sealed class RenderResolutionTests
{
    /// <summary>
    /// On a screen of 400 a target of 300 replaces the option 320 and moves 240 to 220. Targets
    /// close to the screen or below 160 leave the list alone, and 0 selects the screen's own
    /// resolution.
    /// </summary>
    [Theory]
    [InlineData(0, "160 240 320 400*")]
    [InlineData(300, "160 220 300* 400")]
    [InlineData(390, "160 240 320 400*")]
    [InlineData(10, "160* 240 320 400")]
    public void The_resolution_option_nearest_to_the_target_is_the_default(float target, string expected) =>
        Assert.Equal(expected, string.Join(' ', RenderResolution.GetDpiOptions(target, screen: 400)
            .Select(static option => $"{option.DPI:0}{(option.Default ? "*" : "")}")));

    [Theory]
    [InlineData(null, 300)]
    [InlineData(230f, 220)]
    [InlineData(1000f, 400)]
    [InlineData(-1f, 400)]
    public void The_resolution_option_nearest_to_the_choice_of_a_developer_is_used(float? wanted, float chosen) =>
        Assert.Equal(chosen, RenderResolution.Choose(RenderResolution.GetDpiOptions(300, 400), wanted, 400).DPI, 1f);

    /// <summary>
    /// A preferred 300 DPI on a 480 DPI screen gives 300 / 480 = 0.625, and a width limit gives 720
    /// / 1080 = 0.6667. 100 DPI would give 0.208 but is raised to 0.333. A scale of 0 doesn't
    /// reduce the result to nothing, and 1.5 isn't cut to 1.
    /// </summary>
    [Theory]
    [InlineData(0.75f, 0, 0, 0.75f)]
    [InlineData(0, 300, 0, 0.625f)]
    [InlineData(1, 100, 0, 0.333f)]
    [InlineData(1, 0, 720, 0.6667f)]
    [InlineData(1.5f, 480, 0, 1.5f)]
    public void A_scaling_module_determines_the_render_scale(float scale, int preferredDpi, int maxWidth, float expected)
    {
        ResolutionScalingModule module = new() { scale = scale, preferredDpi = preferredDpi, maxWidth = maxWidth };
        Assert.Equal(expected, RenderResolution.GetScale(module, dpi: 480, width: 1080, height: 2400), 0.001f);
    }
}
