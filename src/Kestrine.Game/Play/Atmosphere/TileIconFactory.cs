/*
 * Requests the event's icon as a streamed texture, waits for it up to a configured time, and keeps
 * the sprite made from it. PreLoadEventTileIcon runs as a coroutine before GetTileIconSprite is of
 * use. OnLoaded, the callback of the request, stores the sprite and ends the wait. OnDiDestroyed
 * withdraws the request and resets the state.
 */
using System.Collections;
using Vantor.Graphics;

namespace Kestrine.Game.Play.Atmosphere;

/// <summary>Fetches the icon that an event puts on notes, while the play loads. A play doesn't wait for it for long.</summary>
public sealed class TileIconFactory : IDiDestroyedHandler
{
    readonly GameSetup gameSetup;
    readonly GameConfig gameConfig;
    readonly IStreamableImageController streamableImageController;
    StreamableImage? tileStreamableImage;
    Sprite? tileIcon;

    public TileIconFactory(GameSetup gameSetup, GameConfig gameConfig, IStreamableImageController streamableImageController, IDiDestroyer destroyer)
    {
        (this.gameSetup, this.gameConfig, this.streamableImageController) = (gameSetup, gameConfig, streamableImageController);
        destroyer.AddDestroyable(this);
    }

    /// <summary>
    /// Means that loading is over, not that there is an icon: it is also true if the event has none
    /// or no texture came.
    /// </summary>
    public bool IsTileIconLoaded { get; private set; }

    public IEnumerator PreLoadEventTileIcon()
    {
        if (tileIcon)
        {
            Logger.ErrorCh("Game", 1521, "Trying to load streaming image but already have an icon loaded.");
            yield break;
        }
        // Without an event, or with one of another kind, the cast gives null and there is nothing
        // to wait for.
        tileStreamableImage = (gameSetup.AssociatedLiveOpsEvent as LiveOpsTotaliserEventTemplate)?.tileIcon;
        if (tileStreamableImage == null)
        {
            IsTileIconLoaded = true;
            yield break;
        }
        streamableImageController.LoadImage(tileStreamableImage, OnLoaded);
        // After the deadline the request stays open, so a late texture still becomes the icon.
        double deadline = Time.Unscaled + gameConfig.LiveOpsTotaliserEventSettings.tileIconLoadingTimeoutSecs;
        while (!IsTileIconLoaded && Time.Unscaled < deadline) yield return null;
    }

    void OnLoaded(Texture? texture)
    {
        if (texture) tileIcon = new(texture, new(0, 0, texture.Width, texture.Height), new(0.5f));
        IsTileIconLoaded = true;
    }

    /// <summary>Null where there is none.</summary>
    public Sprite? GetTileIconSprite()
    {
        if (!IsTileIconLoaded) Logger.WarnCh("Game", "Trying to get the tile icon and it hasn't loaded yet.");
        return tileIcon;
    }

    public void OnDiDestroyed()
    {
        // Names the same image and callback as LoadImage did, so it must come before the field is
        // cleared.
        if (tileStreamableImage != null) streamableImageController.RemoveInterestInImage(tileStreamableImage, OnLoaded);
        (tileStreamableImage, tileIcon, IsTileIconLoaded) = (null, null, false);
    }
}
