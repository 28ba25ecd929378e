namespace Kestrine.Model.LiveOps;

/// <summary>An offer that is available for a limited time.</summary>
[Family]
public partial class BaseLiveOpsBundleTemplate : TesselItem
{
    [F(3, Always)] public uint id;
    [F(4)] public string idLabel;
    [F(6)] public BoxOpeningVisual? openingVisual;
    [F(7)] public partial BaseSkuMapping? pricePoint { get; set; }
    [F(8)] public partial DateTime startTime { get; set; }
    [F(9)] public partial DateTime endTime { get; set; }
    /// <summary>The offer's position in the shop. Offers with higher numbers come first.</summary>
    [F(10)] public int sortOrder;
    [F(11, Repeated)] public string[] abGroups;
    [F(14)] public StreamableImage? shopImage;
    [F(15)] public StreamableImage? shopPreviewImage;
    [F(16, Repeated)] public partial RequirementTemplate[] sharedRequirements { get; set; }
    [F(17)] public bool showOnHomescreenDialog;
    [F(18)] public Localisation? localisation;
    [F(19)] public string title;
    [F(20)] public int backgroundFillTopColor;
    [F(21)] public int backgroundFillBottomColor;
    [F(22), Unread] public bool draft;
    /// <summary>Whether the offer is only available as part of a group whose offers take turns.</summary>
    [F(23)] public bool allowInBundleGroup;
}

[Kind(2)]
public partial class CuratedLiveOpsBundleTemplate : BaseLiveOpsBundleTemplate
{
    [F(1)] public BaseRewardTemplate[] rewards;
}

[Kind(3)]
public partial class WishlistLiveOpsBundleTemplate : BaseLiveOpsBundleTemplate;

[Kind(4)]
public partial class CardsLiveOpsBundleTemplate : BaseLiveOpsBundleTemplate
{
    [F(2)] public BaseRewardTemplate[] rewards;
}

[Kind(5)]
public partial class DynamicGachaLiveOpsBundleTemplate : BaseLiveOpsBundleTemplate
{
    [F(1)] public partial GachaBoxTemplate? gachaBoxTemplate { get; set; }
    [F(2)] public partial LiveOpsDynamicGachaBundleDataSetCollection? dataSets { get; set; }
}

[Kind(6)]
public partial class GenericLiveOpsBundleTemplate : BaseLiveOpsBundleTemplate
{
    [F(1, Repeated)] public BaseRewardTemplate[] rewards;
}

/// <summary>All offers that are available for a limited time.</summary>
[Database]
public partial class LiveOpsBundleConfig : TesselDatabase
{
    [Table(1)] public BaseLiveOpsBundleTemplate[] LiveOpsBundles;
    [Table(3)] public LiveOpsBundleGroupTemplate[] LiveOpsBundleGroups;
    [F(100)] public string version;
    [F(101, Always), Unread] public uint nextBundleId;
    [F(102)] public LiveOpsBundlesSettings? settings;
}

[Record]
public partial class LiveOpsBundleGroupTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
    /// <summary>When the group's first offer begins. After the last offer, the first one follows again.</summary>
    [F(6)] public partial DateTime startTime { get; set; }
    [F(7)] public bool highPriority;
    [F(8), Unread] public bool draft;
    [F(9, Repeated)] public BundleByDuration[] bundles;
}

[Record]
public partial class BundleByDuration : TesselItem
{
    [F(1)] public partial BaseLiveOpsBundleTemplate? bundle { get; set; }
    /// <summary>How long the offer is available in each of the group's cycles.</summary>
    [F(2)] public partial TimeSpan duration { get; set; }
}

[Record]
public partial class LiveOpsBundlesSettings : TesselItem
{
    [F(2)] public partial LiveOpsBundleGroupTemplate[] bundleGroupsToUse { get; set; }
}
