/*
 * Holds the data for live-ops bundles: a reward that refers to a bundle, the settings that bundles
 * share, and the data sets for dynamic gacha bundles. The settings keep separate prefabs for
 * curated, cards, dynamic gacha and generic bundles. A data set puts the numbers of a box offer
 * together with its extra rewards and its price.
 */
namespace Kestrine.Model.LiveOps;

[Kind(16)]
public partial class LiveOpsBundleRewardTemplate : BaseRewardTemplate
{
    /// <summary>
    /// A reference to the bundle, which may be null.
    /// </summary>
    [F(1)] public partial BaseLiveOpsBundleTemplate? LiveOpsBundle { get; set; }
}

[Record]
public partial class LiveOpsBundleSettings : TesselItem
{
    [F(1)] public string activeABGroup;
    [F(2)] public string[] locales;
    [F(3)] public partial List<RequirementTemplate> allowedRequirements { get; set; }
    /// <summary>
    /// Curated and dynamic gacha bundles also have a details prefab, while cards and generic
    /// bundles have just this kind and a full-screen dialog.
    /// </summary>
    [F(4)] public partial VantorAsset? curatedBundlePrefab { get; set; }
    [F(5)] public partial ShopCategoryTemplate? defaultShopCategory { get; set; }
    [F(6)] public partial VantorAsset? curatedBundleDetailsPrefab { get; set; }
    /// <summary>The countdown's warning animation starts this long before the offer ends.</summary>
    [F(7)] public partial TimeSpan showTimerExpiringFromEnd { get; set; }
    [F(8)] public partial VantorAsset? curatedBundleFullScreenDialogPrefab { get; set; }
    [F(9)] public bool addToShopRoosters;
    /// <summary>Added to the sort order of all bundles, to move them among the offers of their category.</summary>
    [F(10)] public int categorySortOffset;
    [F(11)] public int maxTitleLength;
    [F(12)] public partial VantorAsset? cardsBundlePrefab { get; set; }
    [F(13)] public partial VantorAsset? cardsBundleFullScreenDialogPrefab { get; set; }
    [F(14)] public partial VantorAsset? dynamicGachaBundlePrefab { get; set; }
    [F(15)] public partial VantorAsset? dynamicGachaBundleDetailsPrefab { get; set; }
    [F(16)] public partial VantorAsset? dynamicGachaBundleFullScreenDialogPrefab { get; set; }
    [F(17)] public partial VantorAsset? genericBundlePrefab { get; set; }
    [F(18)] public partial VantorAsset? genericBundleFullScreenDialogPrefab { get; set; }
}

[Record]
public partial class LiveOpsDynamicGachaBundleDataSetCollection : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>
    /// Each set has its own song count, box count, rewards and price, so one collection can
    /// describe several different offers.
    /// </summary>
    [F(3)] public LiveOpsDynamicGachaBundleDataSet[] dataSets;
}

[Record]
public partial class LiveOpsDynamicGachaBundleDataSet : TesselItem
{
    [F(2)] public int remainingSongsInBox;
    [F(3)] public int boxesToGive;
    [F(4)] public BaseRewardTemplate[] additionalRewards;
    /// <summary>
    /// Refers to a price mapping instead of holding an amount, and is null if none is set.
    /// </summary>
    [F(5)] public partial BaseSkuMapping? price { get; set; }
}
