using System.Collections;

namespace Kestrine.Game.Delivery;

/// <summary>Brings streamed pictures onto the device before they are needed.</summary>
public sealed class StreamingSessionUtils(GameConfig gameConfig)
{
    const string Channel = "Streamable";

    /// <summary>Seconds, for one picture as for many.</summary>
    public float GetDownloadTimeout() => gameConfig.StreamingSettings.timeoutDuration;

    /// <summary>Ends when the picture has been downloaded or has failed, or after the timeout if that is allowed.</summary>
    public IEnumerator EnsureImageDownloaded(IStreamableImageController controller, StreamableImage image, bool allowTimeout) =>
        Wait(controller, [image], allowTimeout, "Timed out trying to pre-download image - " + image.id);

    /// <summary>Ends when all pictures have been downloaded or have failed, or after the timeout if that is allowed.</summary>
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

    /// <summary>Calls back at once if the picture is already on the device, and also when it can't be downloaded.</summary>
    public static void EnsureImageDownloaded(IStreamableImageController controller, StreamableImage image, Action onComplete)
    {
        if (controller.TestImageDownloaded(image)) onComplete();
        else controller.LoadImage(image, OnLoaded);

        // Gives the texture back: the picture is on the device by now, and needs no memory until it is shown.
        void OnLoaded(Texture? texture)
        {
            onComplete();
            controller.RemoveInterestInImage(image, OnLoaded);
        }
    }
}
