/*
 * Checks which asset is shown when several variants could replace it. One shared root holds all
 * rows, the handle receives them as shipped data, and the manager replaces an asset according to
 * the variants activated so far.
 */
using Kestrine.Game.Delivery;
using Quillon.Serialisation;

namespace Kestrine.Game.Tests.Delivery;

public sealed class AssetVariantTests
{
    [Fact]
    public void An_asset_is_replaced_by_the_first_active_variant_in_its_list()
    {
        TesselRoot root = new();
        AssetsConfigHandle handle = new(root, new());
        VantorAssetVariant winter = new(root) { id = 1 }, night = new(root) { id = 2 };
        VantorAsset plain = new(root) { id = "a", name = "tree" }, other = new(root) { id = "b", name = "stone" };
        VantorAsset snowy = new(root) { id = "c" }, dark = new(root) { id = "d" };
        handle.SetBaked(new AssetsConfig
        {
            assets = [plain, other, snowy, dark], variants = [winter, night],
            assetsWithVariant =
            [
                new(root)
                {
                    // This list applies to assets by name: "tree" is the name of the plain asset,
                    // whose id is "a".
                    id = "tree",
                    variants = [new(root) { variant = winter, asset = snowy }, new(root) { variant = night, asset = dark }],
                },
            ],
        });
        TesselAssetVariantManager manager = new(handle);
        Assert.Same(plain, Shown(plain));
        manager.AddActiveVariant(night);
        Assert.Same(dark, Shown(plain));
        // Winter was activated after night but wins, because it comes first in the asset's list.
        manager.AddActiveVariant(winter);
        Assert.Same(snowy, Shown(plain));
        Assert.Same(other, Shown(other));

        VantorAsset Shown(VantorAsset asset)
        {
            // The manager replaces only this parameter, so the caller's variable still holds the
            // plain asset for the next check.
            manager.TryReplaceAssetWithVariant(ref asset);
            return asset;
        }
    }
}
