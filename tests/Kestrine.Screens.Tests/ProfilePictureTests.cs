using Kestrine.Game.Social;
using Kestrine.Game.UI.Images;
using Kestrine.Rules.Features;
using Quillon.UI.Layout;

namespace Kestrine.Screens.Tests;

/// <summary>The pictures that are shown for players.</summary>
public sealed class ProfilePictureTests : IDisposable, IProfilePictures, IDeviceFilterInfoProvider
{
    readonly Stage stage = new(static container => container.Bind<IStreamableImageController>().From<ShippedImages>());
    readonly List<(string Key, string Url, Action<Texture?> Answer)> loads = [];
    readonly GameConfig config = new(new());

    public ProfilePictureTests() => config.AddMissing();

    public void Dispose() => stage.Dispose();

    void IProfilePictures.Load(string? storageKey, string url, Action<Texture?> onLoaded) => loads.Add((storageKey!, url, onLoaded));
    Platform IDeviceFilterInfoProvider.DevicePlatform => Platform.ANDROID;
    string? IDeviceFilterInfoProvider.EnvironmentName => null;
    string? IDeviceFilterInfoProvider.CountryCode => null;

    ProfileImageProvider CreateProvider() =>
        new(config, Config.LiveOpsProfileIconConfig, this, this, new(config.Config, config.FeatureFlags, this), null);

    StreamableImageUI AddImage() =>
        stage.Factory.InstantiateFromPrefab<StreamableImageUI>(
            Assets.Load<Template>("people/picture")!.Original, stage.Canvas.TopLayer.Object)!;
    static RawImage Shown(StreamableImageUI image) => image.Object.Get<RawImage>()!;

    [Fact]
    public void A_custom_profile_picture_is_loaded_once_with_an_icon_as_its_fallback()
    {
        config.Config.qlProfilePicturesUrl = [new() { value = "https://pictures.example/[imageKey]" }];
        var provider = CreateProvider();
        SocialPlayer player = new("somebody");
        player.PopulateFromTO(new() { clide = "somebody", name = "Somebody", qlCustomImageKey = "../../secrets?x" });

        StreamableImageUI[] images = [AddImage(), AddImage(), AddImage()];
        foreach (var image in images) provider.SetProfilePicture(image, player);
        var load = Assert.Single(loads);
        Assert.Matches("^[0-9A-F]{64}$", load.Key);
        Assert.Equal("https://pictures.example/..%2F..%2Fsecrets%3Fx", load.Url);
        var texture = Assets.Load<Texture>("cosmetics/icons/owl")!;
        load.Answer(texture);
        Assert.All(images, image => Assert.Same(texture, Shown(image).Texture));

        // The next load fails: a shipped icon is shown instead, always the same one for this player.
        var another = AddImage();
        provider.SetProfilePicture(another, player);
        loads[1].Answer(null);
        Assert.True(stage.Until(() => Shown(another).Texture));
        Assert.Equal(provider.GetStreamingImageForProfile(player), provider.GetStreamingImageForProfile(new("somebody")));

        // If a player's picture can't be loaded, but its element already shows another player's picture, that one stays.
        var reused = AddImage();
        provider.SetProfilePicture(reused, player);
        reused.Load("else", show => show(texture));
        loads[2].Answer(null);
        Assert.Same(texture, Shown(reused).Texture);
    }

    [Fact]
    public void Another_part_of_the_same_picture_replaces_the_shown_part()
    {
        var image = AddImage();
        foreach (var x in new[] { 0, 50 })
        {
            image.Load(new() { id = "cosmetics/icons/owl", width = 100, height = 100, rect = new() { x = x, width = 50, height = 100 } });
            Assert.True(stage.Until(() => Shown(image).Texture));
            Assert.Equal(x / 100f, Shown(image).UVArea.X);
        }
    }

    [Theory]
    [InlineData("WidthControlsHeight", 1, 50)]
    [InlineData("HeightControlsWidth", 0, 200)]
    public void The_layout_keeps_the_proportions_of_a_picture_whether_its_width_or_its_height_is_given(string mode, int axis, float length)
    {
        var image = stage.Factory.InstantiateFromPrefab<StreamableImageUI>(Template.Parse("test/shaped", $"""
            <Template id="test/shaped" size="100 100">
              <StreamableImageUI rawImage="#." aspectRatioFitter="#."/><RawImage/><AspectRatioFitterLayoutElement aspectMode="{mode}" target="#."/>
            </Template>
            """).Original, stage.Canvas.TopLayer.Object)!;
        image.Load(new() { id = "cosmetics/icons/owl", width = 200, height = 100 });
        Assert.Equal(length, image.Object.Get<AspectRatioFitterLayoutElement>()!.PreferredSize(axis));
    }

    [Fact]
    public void Facebook_pictures_are_preferred_while_they_are_enabled()
    {
        config.Config.qlProfilePicturesUrl = [new() { value = "https://pictures.example/[imageKey]" }];
        config.Config.facebookGraphProfileUrl = "https://faces.example/[facebookId]/picture?t=[accessToken]";
        SocialPlayer player = new("somebody");
        player.PopulateFromTO(new() { clide = "somebody", name = "Somebody", qlCustomImageKey = "own", facebookAppScopedId = "1/2" });
        Assert.Equal("https://pictures.example/own", CreateProvider().DetermineImageData(player)!.Value.ImageUrl);

        config.Config.FacebookEnabled = [new()];
        config.FeatureFlags.FacebookProfilePicturesEnabled = new() { matches = [new()] };
        Assert.Equal("https://faces.example/1%2F2/picture?t=", CreateProvider().DetermineImageData(player)!.Value.ImageUrl);
        // An address with a token is only used over an encrypted connection.
        config.Config.facebookGraphProfileUrl = "http://faces.example/[facebookId]?t=[accessToken]";
        Assert.Equal("https://pictures.example/own", CreateProvider().DetermineImageData(player)!.Value.ImageUrl);
    }

    [Fact]
    public void A_picture_that_arrives_late_does_not_replace_a_newer_one()
    {
        var image = AddImage();
        Action<Texture?>? late = null;
        image.Load("first", show => late = show);
        image.Load("second", static show => show(Assets.Load<Texture>("cosmetics/icons/owl")));
        late!(Assets.Load<Texture>("cosmetics/icons/fox"));
        Assert.Same(Assets.Load<Texture>("cosmetics/icons/owl"), Shown(image).Texture);
    }
}
