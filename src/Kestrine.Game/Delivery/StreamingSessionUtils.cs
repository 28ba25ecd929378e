using System.Collections;

namespace Kestrine.Game.Delivery;

/// <summary>Downloads streamed pictures before they are needed.</summary>
public sealed class StreamingSessionUtils(GameConfig gameConfig)
{
    const string Channel = "Streamable";

    /// <summary>Returns the timeout in seconds, which is the same for one picture and for several.</summary>
    public float GetDownloadTimeout() => gameConfig.StreamingSettings.timeoutDuration;

    /// <summary>Downloads a picture. Ends after a success, a failure or, if <paramref name="allowTimeout"/> is set, the timeout.</summary>
    public IEnumerator EnsureImageDownloaded(IStreamableImageController controller, StreamableImage image, bool allowTimeout) =>
        Wait(controller, [image], allowTimeout, "Timed out trying to pre-download image - " + image.id);

    /// <summary>
    /// Downloads several pictures. Ends when all downloads have succeeded or failed, or after the timeout if
    /// <paramref name="allowTimeout"/> is set.
    /// </summary>
    public IEnumerator EnsureImagesDownloaded(IStreamableImageController controller, StreamableImage?[]? images, bool allowTimeout) =>
        Wait(controller, images ?? [], allowTimeout, "Timed out trying to pre-download images");

    IEnumerator Wait(IStreamableImageController controller, StreamableImage?[] images, bool allowTimeout, string complaint)
    {
        var missing = images.Count(static image => image != null);
        foreach (var image in images)
            if (image != null) EnsureImageDownloaded(controller, image, () => missing--);
        for (float timer = 0; missing > 0; timer += Time.UnscaledDelta)
        {
            if (allowTimeout && timer >= GetDownloadTimeout())
            {
                Logger.WarnCh(Channel, complaint);
                yield break;
            }
            yield return null;
        }
    }

    /// <summary>Downloads a picture. Calls back at once if it is already on the device, and also if the download fails.</summary>
    public static void EnsureImageDownloaded(IStreamableImageController controller, StreamableImage image, Action onComplete)
    {
        if (controller.TestImageDownloaded(image)) onComplete();
        else controller.LoadImage(image, OnLoaded);

        // Releases the texture: the picture is on the device by now, and needs no memory until it is shown.
        void OnLoaded(Texture? texture)
        {
            onComplete();
            controller.RemoveInterestInImage(image, OnLoaded);
        }
    }
}
