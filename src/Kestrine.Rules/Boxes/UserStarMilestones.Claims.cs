namespace Kestrine.Rules.Boxes;

// What happens when a milestone is reached.
public sealed partial class UserStarMilestones
{
    /// <summary>Claims the currency and venues of reached milestones that were never claimed, and generates missing boxes.</summary>
    public void Cmd_OnSessionStarted()
    {
        BuildCachesIfNecessary();
        if (data.currentVenue_id != null && starMilestones.GetStarMilestoneTemplateForVenue(data.currentVenue) == null)
            data.currentVenue = null;

        // The stars are read only once. Further stars from these milestones are considered in the next session.
        var stars = Stars;
        var changed = false;
        foreach (var milestone in StarMilestones.TakeWhile(milestone => milestone.starsRequired <= stars))
        {
            // The player may have lost the stars for this milestone since it was given, and won them back.
            if (WasGiven(milestone)) OnVenueReached(milestone.GetVenue());
            else if (milestone.reward is VenueRewardTemplate or CurrencyRewardTemplate) changed |= ClaimSilently(milestone);
            else changed |= starMilestoneGachaBoxes.Cmd_EnsureRewardsGeneratedForMilestone(milestone);
        }
        if (changed) cases.Cmd_NewStarMilestoneUnlocked();
    }

    /// <summary>
    /// The milestones that the player reaches when the number of stars rises from <paramref name="oldValue"/> to
    /// <paramref name="newValue"/>.
    /// </summary>
    public List<StarMilestoneTemplate> GetNewMilestones(int oldValue, int newValue) =>
        [.. StarMilestones.Where(milestone => oldValue < milestone.starsRequired && milestone.starsRequired <= newValue)];

    /// <summary>Handles the milestones that a play has reached: a new venue opens at once, all other rewards wait to be claimed.</summary>
    public void Cmd_CalculateMilestoneChanges(Transaction transaction, int starsBefore, int starsNow)
    {
        var reached = GetNewMilestones(starsBefore, starsNow);
        foreach (var milestone in reached)
        {
            if (milestone.GetVenue() is not { } venue) continue;
            if (WasGiven(milestone)) ReturnToVenue(venue);
            else CreateClaim().ClaimMilestone(milestone, transaction, null, RewardSource.SongEnd);
            starMilestoneGachaBoxes.Cmd_VenueUnlocked();
            campaignGachaBoxes.Cmd_NewVenueUnlocked();
            deluxeBeatmaps.Cmd_NewVenueUnlocked();
        }

        foreach (var milestone in reached)
        {
            starMilestones.Cmd_SendUnlockMilestoneAnalyticEvent(milestone);
            starMilestoneGachaBoxes.Cmd_ReachedStarMilestone(milestone);
            cases.Cmd_NewStarMilestoneUnlocked();
        }
    }

    public void Cmd_EnsureMilestoneGachaBoxesAreGenerated()
    {
        foreach (var milestone in StarMilestones.TakeWhile(milestone => milestone.starsRequired <= Stars))
            if (!WasGiven(milestone)) starMilestoneGachaBoxes.Cmd_EnsureRewardsGeneratedForMilestone(milestone);
    }

    ClaimStarMilestone_MorvicAuditCmd CreateClaim() => container.CreateInstance<ClaimStarMilestone_MorvicAuditCmd>();

    bool ClaimSilently(StarMilestoneTemplate milestone)
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.StarMilestone);
        if (!CreateClaim().ClaimMilestone(milestone, transaction, null, RewardSource.StarMilestone).IsSuccessful) return false;
        userTransactions.MarkAllTransactionStepsSeen(transaction);
        return true;
    }

    /// <summary>Returns the player to a venue that they had lost along with their stars. No reward is given twice.</summary>
    void ReturnToVenue(VenueTemplate venue)
    {
        OnVenueReached(venue);
        campaignGachaBoxes.Cmd_RefreshAnyVenueBoxes();
        shopSubSystems.Cmd_OnNewVenueReached();
    }
}
