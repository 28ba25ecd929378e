namespace Kestrine.Game.Delivery;

/// <summary>Puts other assets in the place of some, as long as a variant of the game is switched on.</summary>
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

    /// <summary>The asset's first active variant in the configuration counts, whichever was activated first.</summary>
    public bool TryReplaceAssetWithVariant(ref VantorAsset asset)
    {
        if (!HasActiveVariants()) return false;
        var variants = AssetsConfigHandle.Data.GetAssetsWithVariantById(asset.name)?.variants ?? [];
        if (Array.Find(variants, entry => IsVariantActive(entry.variant)) is not { asset: { } other }) return false;
        asset = other;
        return true;
    }
}
