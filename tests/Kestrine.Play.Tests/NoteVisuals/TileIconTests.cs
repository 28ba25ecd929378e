/*
 * Checks how long a play waits for an event's icon and what becomes of a late answer. The test
 * class is itself the image controller: it stores the callbacks of requests and calls them when a
 * test wants the server to answer.
 */
namespace Kestrine.Play.Tests.NoteVisuals;

/// <summary>The image for an event's tiles, which comes from a server that may be slow.</summary>
public sealed class TileIconTests : PlayTest, IStreamableImageController
{
    readonly List<Action<Texture?>> asked = [];

    bool IStreamableImageController.TestImageDownloaded(StreamableImage image) => false;
    void IStreamableImageController.LoadImage(StreamableImage image, Action<Texture?> onLoaded) => asked.Add(onLoaded);
    void IStreamableImageController.RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded) => asked.Remove(onLoaded);

    TileIconFactory Load(StreamableImage? image, out Routine loading)
    {
        Setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate { tileIcon = image };
        Config.LiveOpsTotaliserEventSettings.tileIconLoadingTimeoutSecs = 1;
        TileIconFactory icons = new(Setup, Config, this, Get<IDiDestroyer>());
        loading = Routine.Start(icons.PreLoadEventTileIcon());
        return icons;
    }

    [Fact]
    public void A_play_does_not_wait_for_an_icon_if_its_event_has_none()
    {
        var icons = Load(null, out var loading);
        Assert.Equal((true, true, null), (icons.IsTileIconLoaded, loading.IsDone, icons.GetTileIconSprite()));
    }

    [Fact]
    public void A_play_waits_for_the_icon_of_its_event_for_a_limited_time()
    {
        var icons = Load(new(), out var loading);
        // The limit is 1 s, so the routine must still wait after 50 frames and be over after 70.
        for (var i = 0; i < 50; i++) Engine.Frame();
        Assert.False(loading.IsDone);
        for (var i = 0; i < 20; i++) Engine.Frame();
        Assert.Equal((false, true, null), (icons.IsTileIconLoaded, loading.IsDone, icons.GetTileIconSprite()));

        // An answer after the timeout is still used. Destroying the factory must then withdraw the
        // same callback that it registered, or the list would not become empty.
        asked.Single()(new(40, 20));
        Assert.Equal(20, icons.GetTileIconSprite()!.Area.Height);
        icons.OnDiDestroyed();
        Assert.Empty(asked);
    }
}
