namespace Kestrine.Model.Player;

[Record]
public partial class StarMilestonesTO : TesselItem
{
    [F(1)] public partial List<StarMilestoneTemplate> claimedMilestones { get; set; }
    [F(2)] public partial VenueTemplate? currentVenue { get; set; }
    [F(3)] public partial DateTime venueReachedTime { get; set; }
}

[Record]
public partial class StarMilestoneGachaBoxesTO : TesselItem
{
    [F(1)] public List<StarMilestoneGachaBoxTO> gachaBoxes;
}

[Record]
public partial class StarMilestoneGachaBoxTO : TesselItem
{
    [F(1)] public partial StarMilestoneTemplate? starMilestone { get; set; }
    [F(2)] public GachaBoxTO? gachaBox;
}

[Record]
public partial class PlayerSeasonsTO : TesselItem
{
    [F(1)] public partial LiveOpsSeasonTemplate? season { get; set; }
    [F(2)] public bool premiumPassActive;
    [F(3)] public int levelIndex;
    // These two fields are swapped in saves and on servers. Use ClaimedLevels instead.
    [F(4)] public List<uint> claimedFreeLevels;
    [F(5)] public List<uint> claimedPremiumLevels;
    [F(7)] public partial List<LiveOpsSeasonTemplate> unclaimablePremiumPassSeasons { get; set; }

    /// <summary>Returns the levels of the free or the premium track whose rewards have been claimed.</summary>
    public List<uint> ClaimedLevels(bool premium) => premium ? claimedFreeLevels : claimedPremiumLevels;
}
