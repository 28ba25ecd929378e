namespace Kestrine.Model.Economy;

[Record]
public partial class ShopSettings : TesselItem
{
    [F(3)] public ShopItemCollection[] ShopItemCollections;
    /// <summary>How many songs of the day are remembered.</summary>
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
    /// <summary>What the player gets back for each song in a purchase that they own already. With none, nothing.</summary>
    [F(25)] public CurrencyAmountTO? ownedSongCurrencyRefund;
    /// <summary>The home screen announces items of the shop while this is met.</summary>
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
    /// <summary>How many themed boxes are on offer at a time; 0 offers none.</summary>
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
    /// <summary>How many songs the box gives.</summary>
    [F(9)] public int pickCount;
    /// <summary>Which songs of songPool it may give.</summary>
    [F(10)] public BaseBeatmapFilter[] filters;
    [F(11)] public BaseRewardTemplate[] extraRewards;
    [F(13)] public BeatmapPoolType songPool;
    [F(14)] public partial VantorAsset? shopImage { get; set; }
}
