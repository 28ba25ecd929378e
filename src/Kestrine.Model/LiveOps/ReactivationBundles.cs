namespace Kestrine.Model.LiveOps;

[Record]
public partial class ReactivationBundleTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>The condition for getting the present, such as a long absence.</summary>
    [F(3)] public RequirementTemplate? requirements;
    [F(4, Repeated)] public BaseRewardTemplate[] rewards;
    /// <summary>The shortest time until a player can get the present again.</summary>
    [F(5)] public partial TimeSpan cooldown { get; set; }
    /// <summary>How often a player can get the present; 0 means no limit.</summary>
    [F(6)] public int maxTimesClaimable;
    [F(7)] public bool enabled;
    [F(8)] public int sortOrder;
    [F(9)] public partial Translation? titleReplacementLoc { get; set; }
    [F(10)] public partial Translation? descriptionReplacementLoc { get; set; }
    [F(11)] public partial Translation? buttonTextReplacementLoc { get; set; }
    [F(12)] public StreamableImage? imageReplacement;
}

[Record]
public partial class FreeSongChoicePromoTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public bool enabled;
    [F(4)] public RequirementTemplate? requirements;
    [F(5)] public partial VantorAsset? dialog { get; set; }
    [F(6)] public partial BeatmapTemplate[] beatmapChoices { get; set; }
    [F(7)] public string analyticsSource;
}
