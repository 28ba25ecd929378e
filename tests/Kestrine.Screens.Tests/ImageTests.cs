/*
 * Exercises picture loading, from the bare asset loaders up to the widgets that show sprites, song
 * covers and streamed images. Loads finish some time after they are requested, so a test typically
 * issues its requests, lets the stage run through Until until a condition holds, and then checks
 * what callbacks or listeners recorded. Requests written back to back, with no Until between them,
 * overlap on purpose; inserting a wait there would change what is tested. Widgets come from small
 * inline templates placed on the stage's canvas, while two nested recorders stand in for the image
 * streamer and the load listeners.
 */
using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Tests;

public sealed class ImageTests : IDisposable
{
    /// <summary>
    /// xUnit constructs the class anew for each test case, so bindings and loaded objects on this
    /// stage belong to one case and end with Dispose.
    /// </summary>
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    static VantorAsset Asset(string id) => new() { id = id, name = id };

    [Fact]
    public void The_same_picture_can_be_loaded_as_a_sprite_and_as_a_texture()
    {
        Texture? texture = null;
        Sprite? sprite = null;
        stage.Factory.LoadAsync<Texture>(Asset("ui/disc"), loaded => texture = loaded);
        stage.Factory.LoadAsync<Sprite>(Asset("ui/disc"), loaded => sprite = loaded);
        // Both objects convert to bool, so this waits until each callback has delivered something
        // usable. The second request is made without waiting for the first, under the same id but
        // another type.
        Assert.True(stage.Until(() => texture && sprite));
    }

    [Fact]
    public void An_image_shows_the_last_requested_sprite_and_reports_a_missing_one()
    {
        var image = stage.Factory.AddComponent<TamberFlowImage>(new("Image", stage.Canvas.Object));
        var answers = new List<string?>();
        var placeholder = image.Sprite = Assets.Load<Sprite>("ui/row");
        // Superseded by the ui/disc request before the stage runs again. Its callback must stay
        // silent, which the final list proves by lacking "too late".
        image.LoadImage(Asset("ui/panel"), _ => answers.Add("too late"));
        // Requesting a picture must not blank the image: the old sprite stays until the new one
        // arrives.
        Assert.Equal(placeholder, image.Sprite);
        void Answer(TamberFlowImage image) => answers.Add(image.Sprite ? image.Sprite.Name : "none");
        image.LoadImage(Asset("ui/disc"), Answer);
        // A repeated request for the same picture does not supersede the first; both callbacks are
        // answered, giving two "ui/disc" entries.
        image.LoadImage(Asset("ui/disc"), Answer);
        Assert.True(stage.Until(() => answers.Count > 1));
        // Unlike ui/panel above, this request must be answered although another follows at once,
        // because ui/disc is already on the image. The missing picture then answers with no
        // sprite, so the count reaches 2 + 1 + 1 = 4.
        image.LoadImage(Asset("ui/disc"), _ => answers.Add("again"));
        image.LoadImage(Asset("ui/nothing"), Answer);
        Assert.True(stage.Until(() => answers.Count > 3));
        Assert.Equal(["ui/disc", "ui/disc", "again", "none"], answers);
    }

    [Fact]
    public void SetImage_calls_one_callback_when_the_image_is_loaded_and_the_other_when_it_is_cleared()
    {
        var shown = stage.Factory.InstantiateFromPrefab(Template.Parse("test/picture", """
            <Template id="test/picture" at="fill"><TamberFlowImage id="Own"/><DynamicContextImage image="#Own"/></Template>
            """).Original, stage.Canvas.BottomLayer.Object)!;
        var picture = shown.Get<DynamicContextImage>()!;
        List<string?> heard = [];
        // Replaced before it loads, so neither callback may run: the first because the picture
        // never appeared, the second because replacing is not clearing.
        picture.SetImage(Asset("ui/panel"), () => heard.Add("too late"), () => heard.Add("only replaced"));
        // The loaded callback reads the sprite's name from the widget, so the sprite has to be in
        // place before the callback runs.
        picture.SetImage(Asset("ui/disc"), () => heard.Add(picture.Image!.Sprite!.Name), () => heard.Add("gone"));
        Assert.True(stage.Until(() => heard.Count > 0));
        Assert.True(shown.Active);
        picture.Clear();
        Assert.False(picture.Image!.Sprite);
        Assert.Equal(["ui/disc", "gone"], heard);
    }

    [Fact]
    public void A_placeholder_replaces_a_cover_that_must_not_be_shown()
    {
        Config.GameConfig.SongDisableSettings.disabledCoverArt = Asset("ui/panel");
        // The song has a loadable cover of its own, so receiving ui/panel shows that the ban
        // group's hideCoverArt decided the result, not a failed load.
        SongTemplate song = new(Config.Root) { CoverArtAsset = Asset("ui/disc"), banGroup = new(Config.Root) { hideCoverArt = true } };
        string? shown = null;
        song.AlbumArtworkSprite(stage.Factory, cover => shown = cover!.Name);
        Assert.True(stage.Until(() => shown != null));
        Assert.Equal("ui/panel", shown);
    }

    [Fact]
    public void A_cover_that_was_cleared_while_loading_can_be_shown_again()
    {
        var shown = stage.Factory.InstantiateFromPrefab(Template.Parse("test/cover", """
            <Template id="test/cover" at="fill"><Image/><SongArtworkElement artworkImage="#."/></Template>
            """).Original, stage.Canvas.BottomLayer.Object)!;
        var cover = shown.Get<SongArtworkElement>()!;
        SongTemplate song = new() { id = 8, CoverArtAsset = Asset("ui/disc") };
        cover.Setup(song);
        // Cleans up while the first load is still pending. The second Setup gets the very same
        // song, so the element must not take it for one already being handled.
        cover.CleanupArtwork();
        cover.Setup(song);
        Assert.True(stage.Until(() => cover.ArtworkImage is { Enabled: true, Sprite.Name: "ui/disc" }));
    }

    [Fact]
    public void A_request_for_a_cover_is_answered_even_if_the_cover_was_cleared_meanwhile()
    {
        var cover = stage.Factory.InstantiateFromPrefab<SongArtworkElement>(Template.Parse("test/cover", """
            <Template id="test/cover" at="fill"><Image/><SongArtworkElement artworkImage="#."/></Template>
            """).Original, stage.Canvas.BottomLayer.Object)!;
        var answers = 0;
        cover.Setup(new() { id = 8, CoverArtAsset = Asset("ui/disc") }, () => answers++);
        cover.CleanupArtwork();
        // Cleanup drops the picture but not the caller's callback. Activating brings the cover
        // back, and the callback must have run exactly once by then, neither lost nor doubled.
        cover.ActivateImage();
        Assert.True(stage.Until(() => cover.ArtworkImage!.Enabled));
        Assert.Equal(1, answers);
    }

    [Fact]
    public void A_cover_can_be_set_up_before_its_dependencies_are_injected()
    {
        var answers = 0;
        var cover = Template.Parse("test/cover", """
            <Template id="test/cover" at="fill"><Image/><SongArtworkElement artworkImage="#."/></Template>
            """).Original.Instantiate(stage.Canvas.BottomLayer.Object, prepare: copy =>
        {
            // The prepare step runs Setup ahead of InjectSceneObject, so the element has no loader
            // yet and must hold the request until injection. Swapping these two lines would leave
            // nothing to test.
            copy.Get<SongArtworkElement>()!.Setup(new() { id = 8, CoverArtAsset = Asset("ui/disc") }, () => answers++);
            stage.Container.InjectSceneObject(copy);
        }).Get<SongArtworkElement>()!;
        Assert.True(stage.Until(() => cover.ArtworkImage is { Enabled: true, Sprite.Name: "ui/disc" }));
        Assert.Equal(1, answers);
    }

    [Fact]
    public void Two_song_templates_with_the_same_id_share_the_cover()
    {
        var template = Template.Parse("test/cover", """
            <Template id="test/cover" at="fill"><Image/><SongArtworkElement artworkImage="#."/></Template>
            """);
        for (var record = 0; record < 2; record++)
        {
            var cover = stage.Factory.InstantiateFromPrefab<SongArtworkElement>(template.Original, stage.Canvas.BottomLayer.Object)!;
            /// <summary>
            /// A new song object on each pass with the same id 8. The second pass starts after the
            /// first cover has loaded, so it must be served even though that id is already known.
            /// </summary>
            cover.Setup(new() { id = 8, CoverArtAsset = Asset("ui/disc") });
            Assert.True(stage.Until(() => cover.ArtworkImage is { Enabled: true, Sprite.Name: "ui/disc" }));
        }
    }

    [Fact]
    public void A_cover_that_loads_late_does_not_replace_the_next_picture()
    {
        var picture = stage.Factory.InstantiateFromPrefab<DynamicContextImage>(Template.Parse("test/picture", """
            <Template id="test/picture" at="fill"><Image/><DynamicContextImage image="#."/></Template>
            """).Original, stage.Canvas.BottomLayer.Object)!;
        var panel = Assets.Load<Sprite>("ui/panel");
        picture.SetImage(new SongTemplate { id = 9, CoverArtAsset = Asset("ui/disc") });
        // The explicit parameter type selects the overload that takes a loading function. It
        // answers synchronously, so the panel is visible on the next line while the song's cover
        // is still pending.
        picture.SetImage((Action<Sprite?> answer) => answer(panel));
        Assert.True(picture.Image!.Enabled);
        Sprite? cover = null;
        // A separate request for the same asset signals when ui/disc has arrived. The five extra
        // frames then give the outdated cover a chance to overwrite the panel wrongly.
        stage.Factory.LoadAsync<Sprite>(Asset("ui/disc"), loaded => cover = loaded);
        Assert.True(stage.Until(() => cover));
        stage.Frames(5);
        Assert.Equal(panel, picture.Image.Sprite);
    }

    /// <summary>
    /// Covers two layouts: all components on one object, and an image on a child that both the
    /// artwork element and the picture refer to. In the second, clearing must empty an image that
    /// has two users.
    /// </summary>
    [Theory]
    [InlineData("""<Image/><SongArtworkElement artworkImage="#."/><DynamicContextImage artworkImage="#."/>""")]
    [InlineData("""
        <SongArtworkElement artworkImage="#Shared"/><DynamicContextImage artworkImage="#." image="#Shared"/>
        <Object name="Shared" at="fill"><Image/></Object>
        """)]
    public void DynamicContextImage_shows_a_songs_cover_in_its_SongArtworkElement(string parts)
    {
        var picture = stage.Factory.InstantiateFromPrefab<DynamicContextImage>(Template.Parse("test/picture", $"""
            <Template id="test/picture" at="fill">{parts}</Template>
            """).Original, stage.Canvas.BottomLayer.Object)!;
        var image = picture.ArtworkImage!.ArtworkImage!;
        picture.SetImage(new SongTemplate { id = 10, CoverArtAsset = Asset("ui/disc") });
        Assert.True(stage.Until(() => image is { IsActiveAndEnabled: true, Sprite.Name: "ui/disc" }));
        picture.Clear();
        Assert.False(image.Sprite);
    }

    /// <summary>
    /// Never answers a request, so Wanted holds the callbacks still outstanding. Remove takes out
    /// one equal delegate per call, so a callback registered twice must also be withdrawn twice.
    /// </summary>
    sealed class Streams : IStreamableImageController
    {
        public readonly List<Action<Texture?>> Wanted = [];

        public bool TestImageDownloaded(StreamableImage image) => false;
        public void LoadImage(StreamableImage image, Action<Texture?> onLoaded) => Wanted.Add(onLoaded);
        public void RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded) => Wanted.Remove(onLoaded);
    }

    [Fact]
    public void Clearing_a_streamed_picture_cancels_all_its_requests_even_if_the_menus_were_shown_again()
    {
        Streams streams = new();
        stage.Container.Bind<IStreamableImageController>().FromInstance(streams);
        stage.Container.Bind<Signal<ContextEnabledEvent>>();
        var picture = stage.Factory.InstantiateFromPrefab<DynamicContextImage>(Template.Parse("test/picture", """
            <Template id="test/picture" at="fill"><RawImage/><DynamicContextImage rawImage="#."/></Template>
            """).Original, stage.Canvas.BottomLayer.Object)!;
        picture.SetImage(new StreamableImage { id = "picture" });
        // Announces the menus again while the image is outstanding, which may register further
        // callbacks. Clear has to withdraw them all, and the NotEmpty check keeps the final Empty
        // from passing trivially.
        stage.Get<Signal<ContextEnabledEvent>>().Dispatch(default!);
        Assert.NotEmpty(streams.Wanted);
        picture.Clear();
        Assert.Empty(streams.Wanted);
    }

    /// <summary>
    /// Listens to both loaders and records states in order. Last is overwritten by every update,
    /// even with null, so it reflects only the latest one.
    /// </summary>
    sealed class Watcher : iVantorAssetLoadProgressListener, iSongArtworkLoadListener
    {
        public readonly List<string> Heard = [];
        public Asset? Last;

        public void AssetBundleLoadUpdate(VantorAssetLoadState state, VantorAssetLoadProgressData data) =>
            Hear(state.ToString(), data.LoadedObject);
        public void SongArtworkLoadUpdate(SongArtworkLoadState state, SongArtworkLoadData data) => Hear(state.ToString(), data.Artwork);

        void Hear(string state, Asset? asset)
        {
            Heard.Add(state);
            Last = asset;
        }
    }

    [Fact]
    public void A_later_request_gets_the_asset_that_is_already_loaded()
    {
        var loader = stage.Get<VantorAssetAssetLoader>();
        Watcher first = new(), second = new(), gone = new();
        loader.LoadVantorAsset<Sprite>(Asset("ui/disc"), gone);
        // Withdraws after the immediate "LoadingObject" notice, so that stays the only state
        // heard. The next listener's request for the same asset must still complete.
        loader.StopCaringAboutVantorAssetDownload<Sprite>(Asset("ui/disc"), gone);
        loader.LoadVantorAsset<Sprite>(Asset("ui/disc"), first);
        Assert.True(stage.Until(() => first.Last));
        loader.LoadVantorAsset<Sprite>(Asset("ui/disc"), second);
        // There is no wait before this check: the loaded asset has to reach the second listener
        // during the request call itself, as the same instance.
        Assert.Same(first.Last, second.Last);
        Assert.Equal(["LoadingObject"], gone.Heard);
        Watcher quiet = new();
        // With notifyImmediately off, even an asset that is already loaded causes no notice during
        // the call.
        loader.LoadVantorAsset<Sprite>(Asset("ui/disc"), quiet, notifyImmediately: false);
        Assert.Empty(quiet.Heard);
    }

    [Fact]
    public void A_cover_that_cannot_be_loaded_is_reported_and_requested_again()
    {
        var loader = stage.Get<SongAssetLoader>();
        SongTemplate song = new() { id = 7, CoverArtAsset = Asset("songs/lost/cover") };
        // The second pass proves that a failure is not final: once both listeners have withdrawn,
        // a new request must go through "LoadingArtwork" and "Unknown" again. Fresh watchers make
        // the count of 2 start from zero each time.
        for (var i = 0; i < 2; i++)
        {
            Watcher first = new(), second = new();
            loader.RequestSongArtwork(song, first);
            loader.RequestSongArtwork(song, second);
            Assert.True(stage.Until(() => second.Heard.Count == 2));
            Assert.Equal(["LoadingArtwork", "Unknown"], first.Heard);
            Assert.Equal(first.Heard, second.Heard);
            loader.StopCaringAboutSongArtwork(song, first);
            loader.StopCaringAboutSongArtwork(song, second);
        }
    }

    [Fact]
    public void A_screen_shows_placeholders_for_missing_pictures_and_texts()
    {
        var template = Template.Parse("test/gaps", """
            <Template id="test/gaps" at="fill">
              <Image sprite="@ui/nowhere"/>
              <Object name="Text" at="fill"><TamberText font="@nowhere" formatTranslation="no-such-text"/></Object>
            </Template>
            """);
        var shown = stage.Factory.InstantiateFromPrefab(template.Original, stage.Canvas.BottomLayer.Object)!;
        stage.Frames(2);
        // The sprite name resolves to nothing, yet the image must still hold some sprite. The
        // unknown translation likewise falls back to its own key as the text.
        Assert.True(shown.Get<Image>()!.Sprite);
        Assert.Equal("no-such-text", shown.GetInChildren<TamberText>()!.Text);
    }
}
