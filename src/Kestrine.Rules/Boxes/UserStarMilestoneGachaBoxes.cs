/*
 * Keeps the boxes generated for star milestones in the profile, at most one stored per milestone,
 * until they are claimed or the player's stars no longer reach the milestone.
 */
namespace Kestrine.Rules.Boxes;

/// <summary>The boxes that wait at the player's star milestones.</summary>
public sealed class UserStarMilestoneGachaBoxes(MyProfileTO profileTO)
{
    [Inject] readonly UserCurrencies userCurrencies = null!;

    readonly StarMilestoneGachaBoxesTO data = profileTO.starMilestoneGachaBoxesData ??= new(profileTO.Root);

    public List<StarMilestoneGachaBoxTO> GetBoxData() => data.gachaBoxes;

    public StarMilestoneGachaBoxTO? FindDataFromMilestone(StarMilestoneTemplate? milestone) =>
        milestone == null ? null : data.gachaBoxes.Find(entry => entry.starMilestone == milestone);

    public GachaBoxTO? GetGachaBoxFromMilestone(StarMilestoneTemplate? milestone) => FindDataFromMilestone(milestone)?.gachaBox;

    public void Cmd_StoreGachaBox(StarMilestoneTemplate milestone, GachaBoxTO gachaBoxTO)
    {
        // A second box for the same milestone replaces the first. Added as another entry, it would
        // stay hidden, since Find returns the first match.
        if (FindDataFromMilestone(milestone) is { } entry) entry.gachaBox = gachaBoxTO;
        else data.gachaBoxes.Add(new(data.Root) { starMilestone = milestone, gachaBox = gachaBoxTO });
    }

    public void Cmd_GachaBoxClaimed(StarMilestoneTemplate? milestone)
    {
        if (FindDataFromMilestone(milestone) is { } entry) data.gachaBoxes.Remove(entry);
    }

    public void Cmd_OnSessionStarted() => Cmd_ForgetAbove(userCurrencies.ActualStarCurrencyAmount);

    /// <summary>
    /// An entry exactly at the limit stays: with 50 stars, a milestone at 50 is kept and one at 51
    /// removed. Entries without a milestone go too.
    /// </summary>
    public void Cmd_ForgetAbove(int stars) =>
        data.gachaBoxes.RemoveAll(entry => entry.starMilestone == null || entry.starMilestone.starsRequired > stars);
}
