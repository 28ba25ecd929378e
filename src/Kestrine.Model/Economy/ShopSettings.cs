namespace Kestrine.Model.Economy;

[Record]
public partial class ShopSettings : TesselItem
{
    [F(3)] public ShopItemCollection[] ShopItemCollections;
    /// <summary>The number of past featured songs that are stored.</summary>
    [F(4)] public int PreviouslyFeaturedSongsListSize;
    [F(5)] public DeviceFilter[] ShopEnabled;
    [F(6)] public DeviceFilter[] ShopIAPsEnabled;
    [F(7), Unread] public partial VantorAsset? ShopItemRenderScene { get; set; }
    [F(8)] public int PreviewsDownloadNumSongs;
    [F(15), Unread] public bool NativeCurrencySymbolFallback;
    [F(16)] public partial TimeSpan TimeBeforeItemEndToShowOnHomescreen { get; set; }
    [F(17)] public int ShopIAPStateItemMaximumCount;
    [F(18)] public partial ShopItemTemplate? defaultContinueGemsPurchaseItem { get; set; }
    [F(19)] public partial ShopItemTemplate[] shopItemsToConsiderAsGemProviders { get; set; }
    [F(20)] public float ShowBundlesIfOwnOverPercentLeftAmount;
    [F(21)] public partial TimeSpan TimeToKeepPendingIAPStateInProfile { get; set; }
    [F(22)] public string[] abGroups;
    [F(23)] public ShopThemeBoxSettings? ThemeBoxSettings;
    /// <summary>
    /// If a purchase contains songs that the player already owns, this is the refund for each of them. Null for no refund.
    /// </summary>
    [F(25)] public CurrencyAmountTO? ownedSongCurrencyRefund;
    /// <summary>The condition under which the home screen announces items of the shop.</summary>
    [F(26)] public partial RequirementTemplate? mainMenuPopupsRequirement { get; set; }
    [F(27)] public partial RequirementTemplate? shopUnlockedRequirement { get; set; }
    [F(28)] public ShopFeaturedSongSettings? FeaturedSongSettings;
    [F(29)] public partial BasePurchasableTemplate? FreeGemsPurchasble { get; set; }
    [F(30)] public LeaderboardEventBundleSettings? LeaderboardEventBundleSettings;
    [F(31)] public float HardGateRewadingProcessDelaySecs;
    [F(32)] public PlayerNameChangeSettings? PlayerNameChangeSettings;
}

[Record]
public partial class ShopFeaturedSongSettings : TesselItem
{
    [F(1)] public BeatmapPickerTemplate? beatmapPicker;
    [F(2)] public TimeCycleTemplate? cycleSettings;
    [F(3)] public partial ShopCategoryTemplate? category { get; set; }
    [F(4)] public partial VantorAsset? shopItemPrefab { get; set; }
    [F(5)] public partial BaseSkuMapping? pricePoint { get; set; }
    [F(6)] public partial VantorAsset? itemDetailsPrefab { get; set; }
    [F(7)] public BaseRewardTO[] extraRewards;
}

[Record]
public partial class ShopThemeBoxSettings : TesselItem
{
    /// <summary>The number of themed boxes that are offered at the same time. With 0, none are offered.</summary>
    [F(2)] public int pickCount;
    [F(5)] public partial VantorAsset? shopItemPrefab { get; set; }
    [F(6)] public partial ShopCategoryTemplate? category { get; set; }
    [F(7)] public partial VantorAsset? shopDetailsDialogPrefab { get; set; }
    [F(8)] public TimeCycleTemplate? cycleSettings;
}

[Record]
public partial class ShopThemedBoxTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(4)] public partial RequirementTemplate? requirements { get; set; }
    [F(5)] public CurrencyAmountTO? cost;
    [F(7)] public partial GachaBoxVisual? boxVisual { get; set; }
    [F(8)] public partial Translation? name { get; set; }
    /// <summary>The number of songs that the box gives.</summary>
    [F(9)] public int pickCount;
    /// <summary>Filters that determine which songs of songPool the box can give.</summary>
    [F(10)] public BaseBeatmapFilter[] filters;
    [F(11)] public BaseRewardTemplate[] extraRewards;
    [F(13)] public BeatmapPoolType songPool;
    [F(14)] public partial VantorAsset? shopImage { get; set; }
}
