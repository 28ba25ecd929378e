using System.Collections;

namespace Kestrine.Game.Delivery;

/// <summary>Brings streamed pictures onto the device before they are needed.</summary>
public sealed class StreamingSessionUtils(GameConfig gameConfig)
{
    /// <summary>Ends when all have come, or are known not to.</summary>
    public IEnumerator EnsureImagesDownloaded(IStreamableImageController controller, StreamableImage?[] images, bool allowTimeout)
    {
        var missing = 0;
        foreach (var image in images)
        {
            if (image == null || controller.IsOnDevice(image)) continue;
            missing++;
            controller.LoadImage(image, OnLoaded);

            // From now on it is on the device, and needs no memory until somebody shows it.
            void OnLoaded(Texture? texture)
            {
                missing--;
                controller.RemoveInterestInImage(image, OnLoaded);
            }
        }
        for (float timer = 0; missing > 0; timer += Time.UnscaledDelta)
        {
            if (allowTimeout && timer >= gameConfig.StreamingSettings.timeoutDuration)
            {
                Logger.WarnCh("Streamable", "Timed out trying to pre-download images");
                yield break;
            }
            yield return null;
        }
    }
}
