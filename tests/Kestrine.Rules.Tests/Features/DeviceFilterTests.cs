namespace Kestrine.Rules.Tests.Features;

public class DeviceFilterTests
{
    sealed record Device(Platform DevicePlatform, string? EnvironmentName, string? CountryCode) : IDeviceFilterInfoProvider;

    [Theory]
    [InlineData("!US", "US", false)]
    [InlineData("!US", "FR", true)]
    [InlineData("!US", null, false)]
    [InlineData("GB !US", "FR", true)]
    [InlineData("GB", "FR", false)]
    [InlineData("GB", "gb", false)]
    [InlineData("!prod prod", "prod", false)]
    public void A_filter_lists_countries_to_allow_or_to_deny(string entries, string? country, bool expected)
    {
        DeviceFilter filter = new() { countries = [.. entries.Split(' ')] };
        Assert.Equal(expected, new Device(Platform.ANDROID, "prod", country).MatchesFilter(filter));
    }

    [Fact]
    public void A_flag_needs_a_filter_that_matches()
    {
        FeatureFlagsConfig config = new()
        {
            ShufflePlayAutoShuffleEnabled = Group(new DeviceFilter()), EnableTapBelowFix = Group(new DeviceFilter()),
            LogTapBelowBug = Group(new DeviceFilter()), HoldScoreFix = Group(new DeviceFilter { platforms = [Platform.IOS] }),
            SeasonsEnabled = Group()
        };
        FeatureFlags flags = new(new(), config, new Device(Platform.ANDROID, "prod", "GB"));
        Assert.True(flags.EnableTapBelowFix);
        // Some flags also need another flag, or its absence.
        Assert.False(flags.ShufflePlayAutoShuffleEnabled || flags.LogTapBelowBug || flags.HoldScoreFix || flags.SeasonsEnabled
            || flags.FriendListEnabled);
    }

    static FeatureFlagGroup Group(params DeviceFilter[] filters) => new() { matches = [.. filters] };
}
