using System.Diagnostics;
using System.Globalization;

namespace Kestrine.Game.Delivery;

/// <summary>Loads charts that have an asset of their own, before they are played. Most charts are part of the configuration.</summary>
public sealed class BeatmapDataAssetsLoader(TesselAssetLoader tesselAssetLoader, GameConfig gameConfig)
{
    const string Channel = "SongAssets";

    public static bool IsDataInAssetBundle(BeatmapVariant variant) =>
        variant is { InteractionsReference_id: > 0, InteractionsReference: null };

    /// <summary>Whether the chart can be loaded without a download.</summary>
    public bool IsBeatmapDataLoaded(BeatmapVariant variant) => variant.InteractionsAsset?.bundle is not { } bundle
        || !IsDataInAssetBundle(variant) || tesselAssetLoader.AssetBundleManager.HasAssetBundleBeenDownloaded(bundle, true);

    /// <summary>Loads the chart if necessary. The callback is always called, with true if the chart can be used.</summary>
    public void EnsureBeatmapDataLoaded(BeatmapVariant? variant, Action<bool>? callback = null)
    {
        if (variant == null || !IsDataInAssetBundle(variant))
        {
            callback?.Invoke(variant != null);
            return;
        }
        if (variant.InteractionsAsset is not { } asset)
        {
            Logger.WarnCh(Channel, $"Beatmap vantor asset not found for {variant.id}: {variant.idLabel}");
            callback?.Invoke(false);
            return;
        }

        var hasDownloaded = IsBeatmapDataLoaded(variant);
        if (!hasDownloaded) Logger.WarnCh(Channel, $"Beatmap data needs downloading for {variant.id}: {variant.idLabel}");

        var start = Stopwatch.GetTimestamp();
        tesselAssetLoader.LoadObjectAsync<TextAsset>(asset, result =>
        {
            if (!hasDownloaded && !result.IsError)
                Logger.InfoCh(Channel, string.Create(CultureInfo.InvariantCulture,
                    $"Download of beatmap data for {variant.id} took {Stopwatch.GetElapsedTime(start).TotalMilliseconds:n0}ms."));

            if (result.Object is { Object: { } text } wrapper)
            {
                using (wrapper) Attach(variant, text.Bytes);
            }
            else Logger.WarnCh(Channel, $"Failed to load beatmap vantor asset for {variant.id}: {variant.idLabel}. Error: {result.Error}");
            callback?.Invoke(variant.InteractionsReference != null);
        });
    }

    void Attach(BeatmapVariant variant, byte[] chart)
    {
        try
        {
            // Another load of the same chart may have finished first.
            variant.InteractionsReference ??= ProtoItem.FromBytes<BeatmapInteractionsTemplate>(chart, gameConfig.Root);
        }
        catch (Exception broken)
        {
            Logger.WarnCh(Channel, $"The chart of {variant.id}: {variant.idLabel} can't be read: {broken.Message}");
        }
    }
}
