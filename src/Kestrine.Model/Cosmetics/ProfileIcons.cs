/*
 * Defines the profile icons and the sets that group them. LiveOpsProfileIconConfig is the
 * database: its table holds the icons, and its settings select some of them for the start and for
 * the collection.
 */
namespace Kestrine.Model.Cosmetics;

[Database]
public partial class LiveOpsProfileIconConfig : TesselDatabase
{
    [Table(1)] public LiveOpsProfileIconTemplate[] LiveOpsProfileIcons;
    [F(5)] public LiveOpsProfileIconSettings? ProfileIconSettings;
    [F(100)] public string version;
}

[Record]
public partial class LiveOpsProfileIconTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public StreamableImage? icon;
    [F(3, Always)] public string idLabel;
    /// <summary>The set in which the collection shows the icon. Null for the defaultSet.</summary>
    [F(4)] public partial ProfileIconSet? set { get; set; }
    [F(5)] public partial List<CosmeticRewardTag> rewardTags { get; set; }
}

[Record]
public partial class LiveOpsProfileIconSettings : TesselItem
{
    [F(1)] public partial LiveOpsProfileIconTemplate[] startingProfileIcons { get; set; }
    /// <summary>
    /// Takes in the icons whose own set is null, so changing it moves them all to another set.
    /// </summary>
    [F(2)] public partial ProfileIconSet? defaultSet { get; set; }
    [F(3)] public partial LiveOpsProfileIconTemplate[] iconsToDisplayInCollection { get; set; }
}

[Record]
public partial class ProfileIconSet : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public partial Translation? TitleLoc { get; set; }
    /// <summary>
    /// Belongs to the set, not to its icons.
    /// </summary>
    [F(4)] public int SortOrder;
    [F(5), Unread] public string TagColour;
}
