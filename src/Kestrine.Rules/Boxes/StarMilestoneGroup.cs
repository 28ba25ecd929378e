namespace Kestrine.Rules.Boxes;

/// <summary>The milestones that need the same number of stars. The last group is empty: it only marks the end of the road.</summary>
public sealed class StarMilestoneGroup(int starsRequired)
{
    public int StarsRequired => starsRequired;
    public List<StarMilestoneTemplate> Milestones { get; } = [];
    public StarMilestoneGroup? NextGroup { get; internal set; }
    public StarMilestoneGroup? PreviousGroup { get; internal set; }
    public bool IsLastMilestoneGroup { get; internal init; }

    public bool ContainsRewardOfType<T>() where T : BaseRewardTemplate => GetMilestoneWithRewardOfType<T>() != null;
    public StarMilestoneTemplate? GetMilestoneWithRewardOfType<T>() where T : BaseRewardTemplate =>
        Milestones.Find(milestone => milestone.reward is T);
    public T? GetRewardOfType<T>() where T : BaseRewardTemplate => GetMilestoneWithRewardOfType<T>()?.reward as T;
    public VenueRewardTemplate? GetVenueReward() => GetRewardOfType<VenueRewardTemplate>();
}
