/*
 * Checks that the feature flags take country and environment from the device information bound in
 * the current session, looked up when a question is asked. The tests build the flags before there
 * is a session, then create one whose container holds a provider and question the same flags
 * object. Engine and session are global state, so Dispose clears the session before it shuts the
 * engine down.
 */
using Quillon.Hosting.Contexts;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Configuration;

public sealed class AppContextFeatureFlagsTests : IDisposable
{
    sealed record Device(Platform DevicePlatform, string? EnvironmentName, string? CountryCode) : IDeviceFilterInfoProvider;

    readonly HeadlessPlatform platform = new();

    public AppContextFeatureFlagsTests()
    {
        Engine.Start(platform);
        AppLifeCycleSetup.ResourceInstance = new SceneObject("Setup").Add<AppLifeCycleSetup>();
    }

    public void Dispose()
    {
        SessionContext.Current = null;
        Engine.Shutdown();
        platform.Dispose();
    }

    [Fact]
    public void A_feature_for_one_country_is_enabled_as_soon_as_the_session_knows_the_country()
    {
        AppContextFeatureFlags flags = new(Game.Configuration.Config.GameConfigHandle);
        DeviceFilter[] onlyHere = [new() { countries = ["fr"] }];
        Assert.False(flags.FeatureFlags.IsEnabled(onlyHere));
        // Without a session the country is this placeholder, not null, and a filter for "fr"
        // doesn't match it.
        Assert.Equal("no_session", flags.CountryCode);

        SessionContext.Create(new DiInstallerCallback(
            container => container.Bind<IDeviceFilterInfoProvider>().FromInstance(new Device(Platform.ANDROID, null, "fr"))));
        // The flags object is the one from before the session, so a country remembered at
        // construction would fail here.
        Assert.True(flags.FeatureFlags.IsEnabled(onlyHere));
    }

    [Fact]
    public void A_feature_for_one_environment_is_enabled_if_the_session_began_in_that_environment()
    {
        AppContextFeatureFlags flags = new(Game.Configuration.Config.GameConfigHandle);
        DeviceFilter[] onlyThere = [new() { enviroments = ["staging"] }];
        Assert.False(flags.FeatureFlags.IsEnabled(onlyThere));

        SessionContext.Create(new DiInstallerCallback(
            container => container.Bind<IDeviceFilterInfoProvider>().FromInstance(new Device(Platform.ANDROID, "staging", null))));
        Assert.True(flags.FeatureFlags.IsEnabled(onlyThere));
    }

    [Fact]
    public void A_session_without_its_own_device_information_has_no_country()
    {
        AppContextFeatureFlags flags = new(Game.Configuration.Config.GameConfigHandle);
        // The flags are bound as their own source of device information. Passing the question on
        // to the bound provider would lead back to the same object without end, so the answer must
        // be the one given without a session.
        SessionContext.Create(new DiInstallerCallback(container => container.Bind<IDeviceFilterInfoProvider>().FromInstance(flags)));
        Assert.Equal("no_session", flags.CountryCode);
    }
}
