namespace Kestrine.Model.Economy;

public enum ShopItemCarouselOptions { ShowIfAvailable, NeverShow }

public enum ShopItemInclusionType { Generic, DeprecatedLocalisedCampaign }

[Record]
public partial class ShopCategoryTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
}

[Record]
public partial class ShopItemVisualTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public partial VantorAsset? PrefabAsset { get; set; }
    [F(10), Unread] public string[] ActiveStates;
    [F(11)] public partial VantorAsset? PreviewDialogAsset { get; set; }
    [F(20)] public GradientTO? BannerGradient;
    [F(21, Always)] public string idLabel;
    [F(23)] public partial VantorAsset? AdditiveBackground { get; set; }
    [F(24)] public partial VantorAsset? MultiplyBackground { get; set; }
    [F(25)] public partial VantorAsset? BundleBoxImage { get; set; }
    [F(26)] public GradientTO? BundleGradient;
    [F(27)] public partial VantorAsset? DefaultImage { get; set; }
    [F(28)] public partial VantorAsset? BundleBoxShadowImage { get; set; }
    [F(29)] public bool ShowTimerExpiringAnimation;
    /// <summary>The countdown's warning animation starts this long before the offer ends.</summary>
    [F(30)] public partial TimeSpan ShowTimerExpiringFromEnd { get; set; }
    [F(32)] public partial AudioTrigger? UIOpenPopupSound { get; set; }
    [F(33)] public partial AudioTrigger? UIClosePopupSound { get; set; }
    [F(34)] public partial Translation? SpecialDisplayBannerTextLoc { get; set; }
    [F(37)] public ShopItemCarouselOptions CarouselVisibility;
    [F(40)] public partial VantorAsset? HomeScreenDialogAsset { get; set; }
}

/// <summary>An item of the shop, with the players and the time for which it is on sale.</summary>
[Record]
public partial class ShopItemTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(4)] public RequirementTemplate? ShowRequirements;
    [F(5)] public partial DateTime ShowBeginTime { get; set; }
    /// <summary>When the item is removed from the shop. Required unless the item repeats daily.</summary>
    [F(6)] public partial DateTime ShowEndTime { get; set; }
    /// <summary>How often a player can buy the item; 0 means no limit.</summary>
    [F(7)] public int MaximumPurchaseCount;
    /// <summary>Whether the item's timer is hidden while the item can be bought.</summary>
    [F(8)] public bool HideEndTime;
    [F(9)] public bool HideInShop;
    [F(10)] public partial ShopCategoryTemplate? ShopCategory { get; set; }
    [F(12)] public partial ShopItemVisualTemplate? ItemVisual { get; set; }
    /// <summary>The item's position in its section. Items with smaller numbers come first.</summary>
    [F(13)] public int CategoryOrdering;
    [F(14)] public partial BasePurchasableTemplate? PurchasableTemplate { get; set; }
    [F(16, Always)] public string idLabel;
    /// <summary>Whether a dialog on the home screen announces the item.</summary>
    [F(17)] public bool showOnHomescreenDialog;
    /// <summary>Whether a bubble on the home screen's shop tab announces the item.</summary>
    [F(18)] public bool showOnHomescreenBubble;
    /// <summary>Whether the item is hidden after the player has bought it as often as allowed.</summary>
    [F(19)] public bool HideInShopListWhenAtMaxPurchases;
    [F(20)] public partial Translation? TitleLoc { get; set; }
    [F(21)] public partial Translation? SubtitleLoc { get; set; }
    [F(22)] public ShopItemInclusionType InclusionType;
    [F(23)] public partial Translation? BundleFooterLoc { get; set; }
    [F(24, Repeated)] public string[] abGroups;
    /// <summary>Whether the item can be bought again each day, counted from ShowBeginTime. Such an item never expires.</summary>
    [F(25)] public bool repeatsDaily;
}

[Record]
public partial class ShopItemCollection : TesselItem
{
    [F(3)] public ShopItemCollectionInfo? CollectionInfo;
    /// <summary>The categories whose items the section shows.</summary>
    [F(4)] public partial ShopCategoryTemplate[] ShopCategories { get; set; }
}

[Record]
public partial class ShopItemCollectionInfo : TesselItem
{
    /// <summary>The UI template that shows the section. If null, the section isn't shown.</summary>
    [F(2)] public partial VantorAsset? ContainerAsset { get; set; }
    [F(3)] public bool ShowRefreshDuration;
    /// <summary>The interval at which the section's items change. It is only used for the section's countdown.</summary>
    [F(4)] public partial TimeSpan RefreshDuration { get; set; }
    [F(5)] public partial VantorAsset? RefreshDurationAsset { get; set; }
    /// <summary>Whether the shop's tab gets a badge when this section has a new item.</summary>
    [F(6)] public bool ContributesToShopRooster;
    /// <summary>Whether the shop's tab gets a badge when this section has a new free item.</summary>
    [F(7)] public bool UnClaimedContributesToShopRooster;
    [F(8)] public bool RefreshDurationBasedOnSoonestItem;
    [F(9), Unread] public string DisplaySubTitle;
    [F(10)] public bool ShowEvenIfNoItems;
    [F(11)] public partial Translation? DisplayTitleLoc { get; set; }
    [F(12)] public partial Translation? DisplaySubTitleLoc { get; set; }
}
