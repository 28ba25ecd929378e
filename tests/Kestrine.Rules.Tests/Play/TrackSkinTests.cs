/*
 * Checks which track skin is chosen for a genre, using a hand-built profile with a global skin and
 * skins for two genres. The test class supplies the device data for the feature flag.
 */
using Quillon.Serialisation;

namespace Kestrine.Rules.Tests.Play;

public class TrackSkinTests : IDeviceFilterInfoProvider
{
    Platform IDeviceFilterInfoProvider.DevicePlatform => Platform.ANDROID;
    string? IDeviceFilterInfoProvider.EnvironmentName => null;
    string? IDeviceFilterInfoProvider.CountryCode => null;

    /// <summary>
    /// Genre 1 has its own skin, and genre 2 has none and gets the global one. Genre 3 refers to a
    /// skin that doesn't exist, and then the global skin is not used instead.
    /// </summary>
    [Theory]
    [InlineData(true, 1, "neon")]
    [InlineData(true, 2, "plain")]
    [InlineData(true, 3, null)] // its skin is gone
    [InlineData(false, 1, null)]
    public void A_genre_uses_its_own_track_skin_or_else_the_players_global_skin(bool playersHaveSkins, int genre, string? skin)
    {
        LiveOpsTrackSkinConfig skins = new()
        {
            LiveOpsTrackSkins = [new() { id = 11, idLabel = "neon" }, new() { id = 12, idLabel = "plain" }],
        };
        GameConfig config = new() { SongGenres = [new() { id = 1 }, new() { id = 2 }, new() { id = 3 }] };
        // The templates are registered so that the ids in the profile can be resolved.
        TesselRoot root = new();
        root.Register(config, replaceExisting: false);
        root.Register(skins, replaceExisting: false);
        MyProfileTO profile = new(root);
        FeatureFlagsConfig flags = new() { TrackSkinsEnabled = new() { matches = playersHaveSkins ? [new()] : [] } };
        profile.subProfileTOs.Add(new PlayerTrackSkinsTO(root)
        {
            globalSkin_id = 12, skinsSetToGenres = [new(root) { genre_id = 1, skin_id = 11 }, new(root) { genre_id = 3, skin_id = 99 }],
        });
        UserTrackSkins chosen = new(profile, new(new(), flags, this));
        Assert.Equal(skin, chosen.GetSelectedTrackSkinForGenre(config.SongGenres[genre - 1])?.idLabel);
        // Reading a skin must not add a second record to the profile.
        Assert.Single(profile.subProfileTOs);
    }
}
