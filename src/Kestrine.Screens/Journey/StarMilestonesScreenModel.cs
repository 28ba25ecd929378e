namespace Kestrine.Screens.Journey;

public enum StarMilestonesElementSizeType { Small = 0, Medium = 1, Large = 2, Mega = 3, Initial = 4, Last = 5 }

/// <summary>A place on the road: a venue, or a reward on the way to the next one.</summary>
/// <param name="Mirror">The road bends to the other side there.</param>
public sealed record StarMilestonesListEntryData(int Index, StarMilestoneGroup MilestoneGroup, bool Mirror)
{
    public VenueTemplate? Venue => MilestoneGroup.GetVenueReward()?.Venue;

    public StarMilestonesElementSizeType Size =>
        Venue != null ? MilestoneGroup.StarsRequired == 0 ? StarMilestonesElementSizeType.Initial : StarMilestonesElementSizeType.Mega
            : MilestoneGroup.IsLastMilestoneGroup ? StarMilestonesElementSizeType.Last
            : MilestoneGroup.Milestones.Exists(static milestone => milestone.reward != null)
                ? StarMilestonesElementSizeType.Medium : StarMilestonesElementSizeType.Small;
}

/// <summary>The places on the star road, and how far along it the player has been seen to come.</summary>
public sealed class StarMilestonesScreenModel
{
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;

    /// <summary>From the first venue on. The last one only says that the road ends.</summary>
    public List<StarMilestonesListEntryData> EntryData =>
        field ??= [.. starMilestonesSystem.MilestoneGroups
        .Select(static (group, index) => new StarMilestonesListEntryData(index, group, index % 2 == 0))];

    /// <summary>The road opens there, and not where the player is.</summary>
    public StarMilestoneGroup? MilestoneToFocusOn { get; set; }

    /// <summary>Stars count once they have been seen to arrive.</summary>
    public int SeenStars => userCurrencies.GetLastSeenValue(userCurrencies.StarCurrencyDefinition);

    /// <summary>Where the light on the road ends: 3.5 is halfway from the place of index 3 to the next.</summary>
    public float ShownProgress { get; set; }

    public float GetProgressFor(int stars)
    {
        var last = EntryData.FindLastIndex(entry => entry.MilestoneGroup.StarsRequired <= stars);
        if (last < 0 || last == EntryData.Count - 1) return last;
        int from = EntryData[last].MilestoneGroup.StarsRequired, to = EntryData[last + 1].MilestoneGroup.StarsRequired;
        return last + (stars - from) / (float)(to - from);
    }

    public int FindVenue(VenueTemplate? venue) => EntryData.FindIndex(entry => entry.Venue != null && entry.Venue == venue);
}
