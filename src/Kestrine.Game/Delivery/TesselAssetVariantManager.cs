namespace Kestrine.Game.Delivery;

/// <summary>Replaces assets with others while a variant of the game is active.</summary>
public sealed class TesselAssetVariantManager(AssetsConfigHandle assetsConfigHandle)
{
    readonly HashSet<VantorAssetVariant> activeVariants = [];

    public AssetsConfigHandle AssetsConfigHandle { get; set; } = assetsConfigHandle;

    public bool HasActiveVariants() => activeVariants.Count > 0;
    public bool IsVariantActive(VantorAssetVariant? variant) => variant != null && activeVariants.Contains(variant);

    public void AddActiveVariant(VantorAssetVariant? variant)
    {
        if (variant != null) activeVariants.Add(variant);
    }

    public void RemoveActiveVariant(VantorAssetVariant? variant)
    {
        if (variant != null) activeVariants.Remove(variant);
    }

    /// <summary>
    /// Replaces the asset with its active variant. If several are active, the first in the configuration is used. Returns false if none is
    /// active.
    /// </summary>
    public bool TryReplaceAssetWithVariant(ref VantorAsset asset)
    {
        if (!HasActiveVariants()) return false;
        var variants = AssetsConfigHandle.Data.GetAssetsWithVariantById(asset.name)?.variants ?? [];
        if (Array.Find(variants, entry => IsVariantActive(entry.variant)) is not { asset: { } other }) return false;
        asset = other;
        return true;
    }
}
