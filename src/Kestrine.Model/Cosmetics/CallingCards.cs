/*
 * Holds the calling card catalogue and its settings. LiveOpsCallingCardsConfig is the root, with
 * its own version, the table of cards and the settings that name the starting cards. A card may
 * belong to a CallingCardSet, which supplies a title and a sort order.
 */
namespace Kestrine.Model.Cosmetics;

[Database]
public partial class LiveOpsCallingCardsConfig : TesselDatabase
{
    /// <summary>
    /// SyncReq sends a callingCardConfigVersion, so this catalogue is versioned apart from the
    /// other configs.
    /// </summary>
    [F(1)] public string version;
    [Table(4)] public CallingCardTemplate[] CallingCards;
    [F(5)] public LiveOpsCallingCardSettings? CallingCardSettings;
}

[Record]
public partial class LiveOpsCallingCardSettings : TesselItem
{
    /// <summary>
    /// Refers to cards by template, so a card removed from the table should be removed here as
    /// well.
    /// </summary>
    [F(1)] public partial CallingCardTemplate[] StartingCallingCards { get; set; }
}

[Record]
public partial class CallingCardTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string name;
    /// <summary>
    /// A readable label besides the numeric id; SetShopItemAlertShownDate_MorvicAudit and similar
    /// audits use uint ids, not labels.
    /// </summary>
    [F(8, Always)] public string idLabel;
    [F(9)] public bool showsSeasonLevel;
    [F(10)] public partial VantorAsset? visualsPrefab { get; set; }
    [F(14)] public CmsVisualModifier[] visualModifiers;
    [F(15)] public partial CallingCardSet? set { get; set; }
    /// <summary>
    /// Nullable like visualsPrefab, so a card's look may come from a streamed image or from a
    /// prefab, and code that draws it must handle either being null.
    /// </summary>
    [F(16)] public StreamableImage? streamedImage;
    [F(17)] public partial CosmeticRewardTag[] rewardTags { get; set; }
}

[Record]
public partial class CallingCardSet : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial Translation? TitleLoc { get; set; }
    [F(4)] public int SortOrder;
    [F(5), Unread] public string TagColour;
}

[Record]
public partial class CallingCardSettings : TesselItem
{
    [F(3)] public partial CallingCardSet? DefaultSet { get; set; }
    /// <summary>
    /// Shared by normal cards, with a second prefab below for elite ones, so a change here affects
    /// many cards at once.
    /// </summary>
    [F(4)] public partial VantorAsset? sharedNormalCallingCardPrefab { get; set; }
    [F(5)] public partial VantorAsset? sharedEliteCallingCardPrefab { get; set; }
    [F(6)] public BaseActionTemplate? lockedCallingCardBubble;
}

[Record]
public partial class CallingCardConfigTemplate : TesselItem
{
    [F(1)] public partial VantorAsset? EmptyProfileImage { get; set; }
}

[Record]
public partial class CallingCardBackgroundGradient : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public GradientTO? gradient;
}
