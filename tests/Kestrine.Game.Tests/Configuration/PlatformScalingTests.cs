/*
 * Checks which quality level is chosen from groups of requirements for a simulated device. Each
 * test offers the levels "fine" and "Default", puts a requirement in front of "fine", and reads
 * from the chosen id whether the requirement was met.
 */
using Kestrine.Model.Scaling;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Configuration;

public sealed class PlatformScalingTests
{
    /// <summary>A server may send new kinds of requirements for later builds.</summary>
    [Fact]
    public void A_requirement_of_an_unknown_kind_is_met_by_every_device()
    {
        ScalingLevel fine = new() { id = "fine" }, usual = new() { id = "Default" };
        // No device has this much memory, so the first group is never met and can't decide the
        // result.
        MemoryRequirement tooMuch = new() { minimumSystemMemoryMb = int.MaxValue };
        ScalingConfig config = new(new())
        {
            levels = [usual, fine],
            groups =
            [
                new() { priority = 1, level = usual, requirements = [tooMuch] },
                new() { priority = 2, level = fine, requirements = [new()] },
            ],
        };
        using HeadlessPlatform device = new(1080, 1920);
        // The requirement of the second group is of the plain element type, without a condition to
        // check. If it counted as not met, no group would remain and the result would be
        // "Default".
        Assert.Equal("fine", new PlatformScaling(config, device, (1080, 1920)).CalculateQualityLevel()?.id);
    }

    /// <summary>
    /// A requirement without a graphics API and a shader level is met by any chip. The shader level is the highest that a chip may support.
    /// </summary>
    [Theory]
    [InlineData(default(GraphicsApi), ShaderLevel.None, true)]
    [InlineData(GraphicsApi.OpenGlEs30, ShaderLevel.OpenGlEs30, true)]
    [InlineData(default(GraphicsApi), ShaderLevel.OpenGlEs31, true)]
    [InlineData(default(GraphicsApi), ShaderLevel.OpenGlEs20, false)]
    [InlineData(GraphicsApi.Vulkan, ShaderLevel.None, false)]
    [InlineData(GraphicsApi.Metal, ShaderLevel.None, false)]
    [InlineData((GraphicsApi)9, ShaderLevel.None, true)]
    public void A_GPU_requirement_checks_the_graphics_API_and_the_shader_level(GraphicsApi api, ShaderLevel level, bool isMet)
    {
        ScalingLevel fine = new() { id = "fine" }, usual = new() { id = "Default" };
        // Despite its name, minimumShaderLevel acts as an upper limit: the simulated device passes
        // with OpenGlEs30 and OpenGlEs31 but fails with OpenGlEs20. An API number that the enum
        // doesn't define, such as 9, excludes nobody.
        GpuRequirement chip = new() { graphicsApi = api, minimumShaderLevel = level };
        ScalingConfig config = new(new()) { levels = [usual, fine], groups = [new() { level = fine, requirements = [chip] }] };
        using HeadlessPlatform device = new(1080, 1920);
        // "Default" is the level used when no group is met.
        Assert.Equal(isMet ? "fine" : "Default", new PlatformScaling(config, device, (1080, 1920)).CalculateQualityLevel()?.id);
    }
}
