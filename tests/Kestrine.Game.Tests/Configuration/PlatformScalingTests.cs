using Kestrine.Model.Scaling;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Configuration;

public sealed class PlatformScalingTests
{
    /// <summary>A server may have new ones for later builds.</summary>
    [Fact]
    public void A_requirement_of_an_unknown_kind_keeps_no_device_out()
    {
        ScalingLevel fine = new() { id = "fine" }, usual = new() { id = "Default" };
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
        Assert.Equal("fine", new PlatformScaling(config, device, (1080, 1920)).CalculateQualityLevel()?.id);
    }
}
