/*
 * Checks that loading a track skin waits for missing images, but gives up after the configured
 * timeout. The test class itself is the image controller: it stores the callbacks in a list, and
 * the test answers them by hand or not at all. The loader's enumerator is stepped once per frame,
 * and the number of steps shows how long it waited.
 */
namespace Kestrine.Play.Tests.Track;

public sealed class TrackSkinLoadingTests : PlayTest, IStreamableImageController
{
    readonly List<Action<Texture?>> pending = [];

    bool IStreamableImageController.TestImageDownloaded(StreamableImage image) => image.id == "there";
    void IStreamableImageController.LoadImage(StreamableImage image, Action<Texture?> onLoaded) => pending.Add(onLoaded);
    void IStreamableImageController.RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded) { }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_play_waits_for_the_images_of_its_track_for_a_limited_time(bool comes)
    {
        Config.StreamingSettings.timeoutDuration = 1;
        Container.Bind<TesselAssetLoader>().Lazy();
        Container.Bind<VantorFactory>().Lazy();
        Container.Bind<IStreamableImageController>().FromInstance(this);
        Container.Bind<StreamingSessionUtils>().Lazy();
        Container.Bind<SessionTrackSkinAssetLoader>().Lazy();
        var waiting = Get<SessionTrackSkinAssetLoader>().EnsureSkinAssetsDownloaded(new(Root)
        {
            laneImage = new(Root) { id = "lane" }, topBgImage = new(Root) { id = "there" }, topCircleImage = new(Root) { id = "circle" },
        });
        var frames = 0;
        for (; waiting.MoveNext(); frames++)
        {
            // Three images are named, but "there" counts as downloaded, so two are requested, both
            // before the first wait.
            Assert.Equal(2, pending.Count);
            // One request is answered per frame, so the wait ends after 2 frames. A null texture
            // also counts as an answer.
            if (comes && frames < 2) pending[frames](null);
            Engine.Frame();
        }
        // Without answers, the timeout of 1 s lasts about 60 frames of 1/60 s, with one frame of
        // tolerance either way.
        Assert.InRange(frames, comes ? 2 : 59, comes ? 2 : 61);
    }
}
