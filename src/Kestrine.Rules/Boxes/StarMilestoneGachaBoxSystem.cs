namespace Kestrine.Rules.Boxes;

/// <summary>Makes the box of a star milestone when it is reached, keeps it worth opening, and gives it.</summary>
public sealed class StarMilestoneGachaBoxSystem
{
    // empty yet: all of these
    public void Cmd_ReachedStarMilestone(StarMilestoneTemplate? milestone) { }
    public bool Cmd_EnsureRewardsGeneratedForMilestone(StarMilestoneTemplate? milestone) => false;
    public void Cmd_OnSessionStarted() { }
    public void Cmd_RefreshOnSongUnlocked() { }
    public void Cmd_StartedCampaignBoxUnlocking() { }
    public void Cmd_VenueUnlocked() { }
    public void Cmd_RefreshAfterSongAllocation() { }
    public void Cmd_CheckExistingBoxesAreValid() { }
    public bool GachaBoxValid(GachaBoxTO? box) => false;
    public bool HasGachaBoxReward(StarMilestoneTemplate? milestone) => false;
    public bool GachaBoxCanBeClaimed(StarMilestoneTemplate? milestone) => false;
    public void Cmd_ForgetGachaBoxesAboveMyStar(int starCurrency) { }
    public List<BeatmapTemplate> GetStarRoadBeatmaps() => [];
}
