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
    /// <summary>How long before its end the timer begins to hurry.</summary>
    [F(30)] public partial TimeSpan ShowTimerExpiringFromEnd { get; set; }
    [F(32)] public partial AudioTrigger? UIOpenPopupSound { get; set; }
    [F(33)] public partial AudioTrigger? UIClosePopupSound { get; set; }
    [F(34)] public partial Translation? SpecialDisplayBannerTextLoc { get; set; }
    [F(37)] public ShopItemCarouselOptions CarouselVisibility;
    [F(40)] public partial VantorAsset? HomeScreenDialogAsset { get; set; }
}

/// <summary>Something on sale, for whom and until when.</summary>
[Record]
public partial class ShopItemTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(4)] public RequirementTemplate? ShowRequirements;
    [F(5)] public partial DateTime ShowBeginTime { get; set; }
    /// <summary>Shown until then. An item that doesn't repeat daily needs one.</summary>
    [F(6)] public partial DateTime ShowEndTime { get; set; }
    /// <summary>How often a player can buy it; 0 has no limit.</summary>
    [F(7)] public int MaximumPurchaseCount;
    /// <summary>Whether its timer is hidden while it can be bought.</summary>
    [F(8)] public bool HideEndTime;
    [F(9)] public bool HideInShop;
    [F(10)] public partial ShopCategoryTemplate? ShopCategory { get; set; }
    [F(12)] public partial ShopItemVisualTemplate? ItemVisual { get; set; }
    /// <summary>Its place in the section, the smallest first.</summary>
    [F(13)] public int CategoryOrdering;
    [F(14)] public partial BasePurchasableTemplate? PurchasableTemplate { get; set; }
    [F(16, Always)] public string idLabel;
    /// <summary>Whether a dialog on the home screen announces it.</summary>
    [F(17)] public bool showOnHomescreenDialog;
    /// <summary>Whether a bubble on the home screen's shop tab announces it.</summary>
    [F(18)] public bool showOnHomescreenBubble;
    /// <summary>Whether it leaves the shop once the player can't buy any more of it.</summary>
    [F(19)] public bool HideInShopListWhenAtMaxPurchases;
    [F(20)] public partial Translation? TitleLoc { get; set; }
    [F(21)] public partial Translation? SubtitleLoc { get; set; }
    [F(22)] public ShopItemInclusionType InclusionType;
    [F(23)] public partial Translation? BundleFooterLoc { get; set; }
    [F(24, Repeated)] public string[] abGroups;
    /// <summary>Whether it can be bought again each day, counted from ShowBeginTime. It then never ends.</summary>
    [F(25)] public bool repeatsDaily;
}

[Record]
public partial class ShopItemCollection : TesselItem
{
    [F(3)] public ShopItemCollectionInfo? CollectionInfo;
    /// <summary>The section shows the items of these categories.</summary>
    [F(4)] public partial ShopCategoryTemplate[] ShopCategories { get; set; }
}

[Record]
public partial class ShopItemCollectionInfo : TesselItem
{
    /// <summary>The section's template. With none, the section isn't shown.</summary>
    [F(2)] public partial VantorAsset? ContainerAsset { get; set; }
    [F(3)] public bool ShowRefreshDuration;
    /// <summary>The section counts down to the end of a cycle of this length.</summary>
    [F(4)] public partial TimeSpan RefreshDuration { get; set; }
    [F(5)] public partial VantorAsset? RefreshDurationAsset { get; set; }
    /// <summary>Whether a new item here puts a mark on the shop's tab.</summary>
    [F(6)] public bool ContributesToShopRooster;
    /// <summary>Whether a new free item here puts a mark on the shop's tab.</summary>
    [F(7)] public bool UnClaimedContributesToShopRooster;
    [F(8)] public bool RefreshDurationBasedOnSoonestItem;
    [F(9), Unread] public string DisplaySubTitle;
    [F(10)] public bool ShowEvenIfNoItems;
    [F(11)] public partial Translation? DisplayTitleLoc { get; set; }
    [F(12)] public partial Translation? DisplaySubTitleLoc { get; set; }
}
