using Kestrine.Online.Bridge;
using Vantor.Platforms;

namespace Kestrine.Online.Tests;

/// <summary>What tests leave behind when their constructor fails.</summary>
public sealed class EngineCleanupTests
{
    readonly EngineCleanup leftovers = new();

    [Fact]
    public void An_engine_and_a_pretended_phone_end_with_their_test()
    {
        leftovers.OnTestStarting(null!);
        PlatformBridge.Add("phone", new PlatformListener(static (_, _) => null));
        Engine.Start(new HeadlessPlatform());
        leftovers.OnTestFinished(null!);
        Assert.False(Engine.IsRunning);
        Assert.Null(PlatformBridge.FindClass("phone"));
    }

    [Fact]
    public void An_engine_that_tests_share_ends_after_the_last_of_them()
    {
        leftovers.OnTestCollectionStarting(null!);
        Engine.Start(new HeadlessPlatform());
        leftovers.OnTestStarting(null!);
        leftovers.OnTestFinished(null!);
        Assert.True(Engine.IsRunning);
        leftovers.OnTestCollectionFinished(null!);
        Assert.False(Engine.IsRunning);
    }
}
