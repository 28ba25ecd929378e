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
    public void A_device_filter_can_allow_or_deny_certain_countries(string entries, string? country, bool expected)
    {
        DeviceFilter filter = new() { countries = [.. entries.Split(' ')] };
        Assert.Equal(expected, new Device(Platform.ANDROID, "prod", country).MatchesFilter(filter));
    }

    [Fact]
    public void A_feature_flag_is_on_only_if_one_of_its_filters_matches_the_device()
    {
        FeatureFlagsConfig config = new()
        {
            ShufflePlayAutoShuffleEnabled = Group(new DeviceFilter()), EnableTapBelowFix = Group(new DeviceFilter()),
            LogTapBelowBug = Group(new DeviceFilter()), HoldScoreFix = Group(new DeviceFilter { platforms = [Platform.IOS] }),
            SeasonsEnabled = Group()
        };
        FeatureFlags flags = new(new(), config, new Device(Platform.ANDROID, "prod", "GB"));
        Assert.True(flags.EnableTapBelowFix);
        // Some flags also require another flag to be on, or off.
        Assert.False(flags.ShufflePlayAutoShuffleEnabled || flags.LogTapBelowBug || flags.HoldScoreFix || flags.SeasonsEnabled
            || flags.FriendListEnabled);
    }

    static FeatureFlagGroup Group(params DeviceFilter[] filters) => new() { matches = [.. filters] };
}
