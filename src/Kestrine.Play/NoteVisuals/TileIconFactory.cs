/*
 * Loads the tile icon of a totaliser event and keeps it as a sprite. PreLoadEventTileIcon is a
 * coroutine that requests the image and waits until OnLoaded has run or a timeout has passed.
 * GetTileIconSprite then returns the sprite or null, so callers have to cope with a missing icon.
 * When the container is destroyed, the request is withdrawn and the state is reset.
 */
using System.Collections;

namespace Kestrine.Play.NoteVisuals;

/// <summary>Provides the icon that an event puts on some tiles of this play. It is fetched while the play loads.</summary>
public sealed class TileIconFactory : IDiDestroyedHandler
{
    const float PixelsPerUnit = 100;

    readonly GameSetup gameSetup;
    readonly LiveOpsTotaliserEventSettings totaliserEventSettings;
    readonly IStreamableImageController streamableImageController;
    /// <summary>
    /// Kept so that OnDiDestroyed can withdraw interest in the same image.
    /// </summary>
    StreamableImage? tileStreamableImage;
    Sprite? tileIcon;

    public TileIconFactory(
        GameSetup gameSetup, GameConfig gameConfig, IStreamableImageController streamableImageController, IDiDestroyer destroyer)
    {
        this.gameSetup = gameSetup;
        this.streamableImageController = streamableImageController;
        totaliserEventSettings = gameConfig.LiveOpsTotaliserEventSettings;
        destroyer.AddDestroyable(this);
    }

    /// <summary>
    /// Means that loading is over, not that there is an icon: it is also true if the event has none
    /// or the texture came back null.
    /// </summary>
    public bool IsTileIconLoaded { get; private set; }

    public IEnumerator PreLoadEventTileIcon()
    {
        if (tileIcon != null)
        {
            Logger.Error(
                ErrorCodes.LoadedTileIconTwiceWhenAlreadyLoaded, "Trying to load streaming image but already have an icon loaded.");
            yield break;
        }
        // Null if the play has no event, an event of another type, or one without an icon. Loading
        // then counts as done and the loop below ends without waiting a frame.
        tileStreamableImage = (gameSetup.AssociatedLiveOpsEvent as LiveOpsTotaliserEventTemplate)?.tileIcon;
        if (tileStreamableImage == null) IsTileIconLoaded = true;
        else streamableImageController.LoadImage(tileStreamableImage, OnLoaded);
        // With a timeout of 3 and a start at 20, the wait ends at 23 at the latest. The request
        // isn't cancelled then, so OnLoaded can still supply the icon later.
        for (var deadline = Time.Now + totaliserEventSettings.tileIconLoadingTimeoutSecs; !IsTileIconLoaded && Time.Now < deadline;)
            yield return null;
    }

    void OnLoaded(Texture? texture)
    {
        if (texture) tileIcon = new(texture, new(0, 0, texture.Width, texture.Height), new(0.5f), PixelsPerUnit);
        // Set even without a texture, or a failed load would hold up the coroutine until its
        // deadline.
        IsTileIconLoaded = true;
    }

    public Sprite? GetTileIconSprite()
    {
        if (!IsTileIconLoaded) Logger.Warn("Trying to get the tile icon and it hasn't loaded yet.");
        return tileIcon;
    }

    public void OnDiDestroyed()
    {
        if (tileStreamableImage != null) streamableImageController.RemoveInterestInImage(tileStreamableImage, OnLoaded);
        tileStreamableImage = null;
        tileIcon = null;
        IsTileIconLoaded = false;
    }
}
