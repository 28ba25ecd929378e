namespace Kestrine.Screens.Journey;

public enum StarMilestonesElementSizeType { Small = 0, Medium = 1, Large = 2, Mega = 3, Initial = 4, Last = 5 }

/// <summary>A place on the road: a venue, or a reward on the way to the next one.</summary>
/// <param name="Mirror">Whether the road bends to the other side there.</param>
public sealed record StarMilestonesListEntryData(int Index, StarMilestoneGroup MilestoneGroup, bool Mirror)
{
    public VenueTemplate? Venue => MilestoneGroup.GetVenueReward()?.Venue;

    public StarMilestonesElementSizeType Size
    {
        get
        {
            if (Venue != null)
                return MilestoneGroup.StarsRequired == 0 ? StarMilestonesElementSizeType.Initial : StarMilestonesElementSizeType.Mega;
            if (MilestoneGroup.IsLastMilestoneGroup) return StarMilestonesElementSizeType.Last;
            return MilestoneGroup.Milestones.Exists(static milestone => milestone.reward != null)
                ? StarMilestonesElementSizeType.Medium : StarMilestonesElementSizeType.Small;
        }
    }
}

/// <summary>
/// The part of the road that belongs to a venue: the venue's place, and all places before the next venue. The end of the road is a part of
/// its own.
/// </summary>
public sealed class StarMilestoneVenueVisualsInfo(StarMilestoneGroup first)
{
    public List<StarMilestoneGroup> MilestoneGroups { get; } = [first];
    public int StarsRequired => MilestoneGroups[0].StarsRequired;
    public VenueTemplate? Venue => MilestoneGroups[0].GetVenueReward()?.Venue;
    public StarMilestoneGroup? PreviousVenueLastMilestone { get; init; }
    public StarMilestoneGroup? NextVenueFirstMilestone { get; set; }
}

/// <summary>The places on the star road, and how much of the player's progress along it has been shown.</summary>
public sealed class StarMilestonesScreenModel
{
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly UserStarMilestoneGachaBoxes boxes = null!;
    [Inject] readonly StarMilestoneGachaBoxSystem starMilestoneGachaBoxes = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly IPrefsStorage prefs = null!;

    /// <summary>The places on the road, from the first venue on. The last one only says that the road ends.</summary>
    public List<StarMilestonesListEntryData> EntryData =>
        field ??= [.. starMilestonesSystem.MilestoneGroups
        .Select(static (group, index) => new StarMilestonesListEntryData(index, group, index % 2 == 0))];

    /// <summary>The place to which the road scrolls when it opens. Null for the player's position.</summary>
    public StarMilestoneGroup? MilestoneToFocusOn { get; set; }

    /// <summary>The number of stars that the player has already seen arrive.</summary>
    public int SeenStars => userCurrencies.GetLastSeenValue(userCurrencies.StarCurrencyDefinition);

    /// <summary>How far the road is lit: 3.5 is halfway between the places with index 3 and 4.</summary>
    public float ShownProgress { get; set; }

    List<StarMilestoneVenueVisualsInfo> Stretches => field ??= FindStretches();

    public StarMilestoneGroup? LastClaimableMilestoneGroup =>
        EntryData.FindLast(entry => entry.MilestoneGroup.StarsRequired <= userCurrencies.ActualStarCurrencyAmount)?.MilestoneGroup;
    public StarMilestoneGroup? NextClaimableMilestoneGroup =>
        EntryData.Find(entry => entry.MilestoneGroup.StarsRequired > userCurrencies.ActualStarCurrencyAmount)?.MilestoneGroup;
    public float ProgressToNextMilestoneGroup => Math.Max(0, GetProgressFor(userCurrencies.ActualStarCurrencyAmount)) % 1;

    public float GetProgressFor(int stars)
    {
        var last = EntryData.FindLastIndex(entry => entry.MilestoneGroup.StarsRequired <= stars);
        if (last < 0 || last == EntryData.Count - 1) return last;
        int from = EntryData[last].MilestoneGroup.StarsRequired, to = EntryData[last + 1].MilestoneGroup.StarsRequired;
        return last + (stars - from) / (float)(to - from);
    }

    /// <summary>
    /// Returns the reward that a place shows. A box is created when the player reaches its place, and may differ from the one that was
    /// announced. If no songs are left for a box, the place shows the reward that replaces it, even before the player gets there.
    /// </summary>
    public BaseRewardTemplate? GetShownReward(StarMilestoneTemplate? milestone)
    {
        if (milestone == null) return null;
        var promised = milestone.reward as GachaBoxRewardTemplate;
        if (promised != null && PlacesWithoutSongs.Contains(milestone.id))
            return starMilestoneGachaBoxes.CreateRewardInPlaceOfSongs(promised);
        if (!userStarMilestones.HasClaimed(milestone) && starMilestoneGachaBoxes.FindReplacement(milestone) is { } replacement)
            return replacement;
        if (promised != null && boxes.GetGachaBoxFromMilestone(milestone)?.box is { } made && made != promised.GachaBox)
            return new GachaBoxRewardTemplate(promised.Root) { GachaBox = made };
        return milestone.reward;
    }

    /// <summary>
    /// Remembers that a place had no songs left to give. This is stored on the device, since the profile only notes that the place was
    /// claimed.
    /// </summary>
    public void RememberWithoutSongs(StarMilestoneTemplate milestone)
    {
        prefs.SetString(PlacesKey, string.Join(' ', PlacesWithoutSongs.Append(milestone.id)));
        prefs.Save();
    }

    // The key contains the player's id, since a device may have several players.
    string PlacesKey => $"{basicInfo.Clide}_StarRoadWithoutSongs";
    IEnumerable<uint> PlacesWithoutSongs =>
        prefs.GetString(PlacesKey, "").Split(' ').Select(static id => uint.TryParse(id, out var place) ? place : 0);

    public int FindGroup(StarMilestoneGroup? group) => EntryData.FindIndex(entry => entry.MilestoneGroup == group);
    public int FindVenue(VenueTemplate? venue) => EntryData.FindIndex(entry => entry.Venue != null && entry.Venue == venue);

    /// <summary>
    /// Returns the index of the last venue that the player has moved into. Stops searching at the first venue that they haven't moved into.
    /// </summary>
    public int GetMilestoneGroupIndexOfFurthestUnlockedVenue() => EntryData.Where(static entry => entry.Venue != null)
        .TakeWhile(entry => userStarMilestones.HasClaimed(entry.MilestoneGroup.GetMilestoneWithRewardOfType<VenueRewardTemplate>()!))
        .LastOrDefault()?.Index ?? 0;

    /// <summary>
    /// Returns the parts of the road whose backgrounds lie behind a place. For the first or last place of a part, these include the
    /// neighbouring part.
    /// </summary>
    public IEnumerable<StarMilestoneVenueVisualsInfo> GetVenueVisualsInfos(StarMilestoneGroup group) =>
        !Stretches.Exists(stretch => stretch.MilestoneGroups.Contains(group)) ? [] : Stretches.Where(stretch =>
            stretch.MilestoneGroups.Contains(group) || stretch.NextVenueFirstMilestone == group
            || stretch.PreviousVenueLastMilestone == group);

    List<StarMilestoneVenueVisualsInfo> FindStretches()
    {
        List<StarMilestoneVenueVisualsInfo> stretches = [];
        foreach (var entry in EntryData)
        {
            var group = entry.MilestoneGroup;
            var current = stretches.LastOrDefault();
            if (entry.Venue == null && !group.IsLastMilestoneGroup) current?.MilestoneGroups.Add(group);
            else
            {
                current?.NextVenueFirstMilestone = group;
                stretches.Add(new(group) { PreviousVenueLastMilestone = current?.MilestoneGroups[^1] });
            }
        }
        return stretches;
    }
}
