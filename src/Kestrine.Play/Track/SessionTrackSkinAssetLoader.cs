using System.Collections;

namespace Kestrine.Play.Track;

/// <summary>
/// Loads the images of a track's skin, either from a server or from the game's own files. If an image isn't available, the views keep their
/// default.
/// </summary>
public sealed class SessionTrackSkinAssetLoader(
    VantorFactory vantorFactory, IStreamableImageController streamableImageController, StreamingSessionUtils streamingSessionUtils)
{
    readonly List<(StreamableImage Image, Action<Texture?> Callback)> wanted = [];

    /// <summary>
    /// Loads a texture. The callback may be called before this method returns. An image stays in memory until <see
    /// cref="RemoveInterestInImage"/> is called.
    /// </summary>
    public void LoadTextureOrNull(StreamableImage? image, VantorAsset? asset, Action<Texture?> callback)
    {
        if (image != null)
        {
            wanted.Add((image, callback));
            streamableImageController.LoadImage(image, callback);
        }
        else if (asset != null) vantorFactory.LoadAsync(asset, callback);
        else callback(null);
    }

    /// <summary>Waits for a skin's images while a play loads, so that the track's look doesn't change during the play.</summary>
    public IEnumerator EnsureSkinAssetsDownloaded(LiveOpsTrackSkinTemplate skin) =>
        streamingSessionUtils.EnsureImagesDownloaded(streamableImageController,
        [skin.laneImage, skin.bottomBgImage, skin.IconImage, skin.perfectIndentImage, skin.perfectLineImage, skin.tapZoneImage,
            skin.topBgImage, skin.topCircleImage],
        allowTimeout: true);

    /// <summary>Returns a sprite that shows the whole texture, with the pivot, the scale and the border of the old sprite.</summary>
    public static Sprite ReplaceSpriteWithTexture(Sprite sprite, Texture texture) =>
        new(texture, new(0, 0, texture.Width, texture.Height), sprite.Pivot, sprite.PixelsPerUnit, sprite.Border);

    public static void SetTextureToMaterial(Renderer? renderer, Texture? texture)
    {
        if (renderer is SpriteRenderer picture && texture)
            picture.Sprite = new(texture, new(0, 0, texture.Width, texture.Height), new(0.5f), 1);
        else if (renderer && renderer.SharedMaterial is { } material && material) material.MainTexture = texture;
    }

    public void RemoveInterestInImage(StreamableImage? image)
    {
        var index = wanted.FindIndex(known => known.Image == image);
        if (index < 0) return;
        streamableImageController.RemoveInterestInImage(wanted[index].Image, wanted[index].Callback);
        wanted.RemoveAt(index);
    }
}
