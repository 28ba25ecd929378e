namespace Kestrine.Model.App;

[Kind(2)]
public partial class LinkInterstitialActionTemplate : InterstitialActionTemplate
{
    [F(1), Unread] public partial Translation? iosUrlLoc { get; set; }
    [F(2)] public partial Translation? androidUrlLoc { get; set; }
}

[Kind(3)]
public partial class HYIDInterstitialActionTemplate : InterstitialActionTemplate;

[Kind(4)]
public partial class AppleMusicInterstitialActionTemplate : InterstitialActionTemplate;

[Kind(5)]
public partial class GoToShopInterstitialActionTemplate : InterstitialActionTemplate;

[Family]
public partial class InterstitialActionTemplate : TesselItem;

[Record]
public partial class PromoInterstitialSettings : TesselItem
{
    [F(1)] public partial VantorAsset? defaultDialogPrefab { get; set; }
    [F(2)] public partial TimeSpan cooldownBetweenInterstitials { get; set; }
    [F(3)] public RequirementTemplate? globalShowRequirement;
}

[Record]
public partial class PromoInterstitialTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public bool enabled;
    [F(4)] public partial Translation? title { get; set; }
    [F(5)] public partial Translation? description { get; set; }
    [F(6)] public partial Translation? callToActionText { get; set; }
    [F(7)] public StreamableImage? artwork;
    [F(8)] public int sortOrder;
    /// <summary>The shortest time until the same player sees this promotion again.</summary>
    [F(9)] public partial TimeSpan cooldown { get; set; }
    [F(10)] public RequirementTemplate? showRequirement;
    [F(11)] public InterstitialActionTemplate? interstitalActionTemplate;
    /// <summary>Whether no further popups follow if the player has pressed this promotion's button.</summary>
    [F(12)] public bool breakPopupsFlow;
    [F(13)] public bool forceCallToAction;
    [F(14)] public partial VantorAsset? prefab { get; set; }
    /// <summary>The largest number of times that a player sees this promotion; -1 means no limit.</summary>
    [F(15)] public int maxShowCount;
    [F(16)] public bool dontCloseAfterCTA;
}
