/*
 * Calls the hooks of EngineCleanup by hand, in the order of a test run, and checks which of them
 * stops the engine and empties PlatformBridge.
 */
using Kestrine.Online.Bridge;
using Vantor.Platforms;

namespace Kestrine.Online.Tests;

/// <summary>Tests the cleanup of what other tests leave behind when their constructor fails.</summary>
public sealed class EngineCleanupTests
{
    readonly EngineCleanup cleanup = new();

    [Fact]
    public void The_engine_and_the_simulated_phone_are_removed_after_each_test()
    {
        cleanup.OnTestStarting(null!);
        PlatformBridge.Add("phone", new PlatformListener(static (_, _) => null));
        Engine.Start(new HeadlessPlatform());
        cleanup.OnTestFinished(null!);
        Assert.False(Engine.IsRunning);
        Assert.Null(PlatformBridge.FindClass("phone"));
    }

    [Fact]
    public void An_engine_shared_by_several_tests_is_stopped_after_the_last_one()
    {
        cleanup.OnTestCollectionStarting(null!);
        Engine.Start(new HeadlessPlatform());
        // The engine is already running when this test starts, so OnTestFinished must leave it
        // alone and OnTestCollectionFinished has to stop it.
        cleanup.OnTestStarting(null!);
        cleanup.OnTestFinished(null!);
        Assert.True(Engine.IsRunning);
        cleanup.OnTestCollectionFinished(null!);
        Assert.False(Engine.IsRunning);
    }
}
