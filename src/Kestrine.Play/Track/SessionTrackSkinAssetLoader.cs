using System.Collections;

namespace Kestrine.Play.Track;

/// <summary>
/// Fetches a track skin's pictures: from a server by their id, or shipped ones. Views fall back to their own when none comes.
/// </summary>
public sealed class SessionTrackSkinAssetLoader(
    VantorFactory vantorFactory, IStreamableImageController streamableImageController, StreamingSessionUtils streamingSessionUtils)
{
    readonly List<(StreamableImage Image, Action<Texture?> Callback)> wanted = [];

    /// <summary>The callback may come before this returns. An image is kept until <see cref="RemoveInterestInImage"/>.</summary>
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

    /// <summary>Returns a sprite of the whole texture, with the pivot, scale and border of the old sprite.</summary>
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
