/*
 * Follows one device through two sessions and checks the times that the second session finds in
 * the preferences. The test class is itself the device information provider, and the clock moves
 * only by a fixed step for each frame.
 */
using Kestrine.Game.App;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Configuration;

public sealed class DevicePlayerDataTests : IDisposable, IDeviceFilterInfoProvider
{
    readonly HeadlessPlatform platform = new();

    public DevicePlayerDataTests()
    {
        Engine.Start(platform);
        Prefs.DeleteAll();
        // An hour for each frame keeps the creation, the save and the second start clearly apart.
        Time.Step = 3600;
    }

    Platform IDeviceFilterInfoProvider.DevicePlatform => Platform.ANDROID;
    string? IDeviceFilterInfoProvider.EnvironmentName => null;
    string? IDeviceFilterInfoProvider.CountryCode => null;

    [Fact]
    public void A_device_remembers_when_its_player_came_and_was_there_last()
    {
        var first = Time.UtcNow;
        DevicePlayerData session = new(this);
        Assert.Equal((first, first, 11), (session.ProfileCreationTime, session.PreviousSessionLastSavedTime, session.Platform));
        Engine.Frame();
        session.OnDiDestroyed();
        var last = Time.UtcNow;
        // This extra hour separates the save from the second start, so a session that reported its
        // own start time would fail.
        Engine.Frame();
        session = new(this);
        Assert.Equal((first, last), (session.ProfileCreationTime, session.PreviousSessionLastSavedTime));
        Assert.Equal(3600, (last - first).TotalSeconds, 1);
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }
}
