using Quillon.UI.Lists;

namespace Kestrine.Screens.Journey;

public enum ElementYPositionType { Center = 0, Top = 1, Bottom = 2 }

/// <summary>The list of the places on the star road, from the bottom up. Only visible places have a row.</summary>
public sealed class StarMilestonesScreenListElement : TamberListFiller<StarMilestonesScreenElement, StarMilestonesListEntryData>
{
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;

    [Authored] StarMilestonesScreenElement venueElement = null!, lastElement = null!;
    /// <summary>
    /// Prefabs for the first venue, for venues without songs, and for places without a reward. Null to show these places like the others.
    /// </summary>
    [Authored] StarMilestonesScreenElement? initialElement = null, venueElementNoSongs = null, smallElement = null;

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var template in new[] { venueElement, lastElement, initialElement, venueElementNoSongs, smallElement })
            if (template) template.Object.Active = false;
    }

    protected override StarMilestonesScreenElement GetItemPrefab(int index) => Configs[index].Size switch
    {
        StarMilestonesElementSizeType.Initial when initialElement => initialElement,
        StarMilestonesElementSizeType.Mega when venueElementNoSongs
            && campaignSongs.GetNumberOfNewBeatmapsUnlockedInVenue(Configs[index].Venue!) == 0 => venueElementNoSongs,
        StarMilestonesElementSizeType.Initial or StarMilestonesElementSizeType.Mega => venueElement,
        StarMilestonesElementSizeType.Last => lastElement,
        StarMilestonesElementSizeType.Small when smallElement => smallElement,
        _ => prefab!,
    };

    /// <summary>
    /// Returns the distance from the road's beginning to a point of a place, whether the place is visible or not. 0 if it isn't on the
    /// road.
    /// </summary>
    public float GetYPositionOfMilestone(StarMilestoneGroup group, ElementYPositionType point = ElementYPositionType.Center)
    {
        var place = GetFlowList().PaddingBottom;
        for (var i = 0; i < Configs.Count; i++)
        {
            var height = GetItemPrefab(i).Rect.SizeDelta.Y;
            if (Configs[i].MilestoneGroup == group) return place + height / 2 + GetItemPrefab(i).GetOffset(point);
            place += height + GetFlowList().Spacing;
        }
        return 0;
    }

    /// <summary>
    /// Returns the height of the road's beginning above the bottom of the window. Calculated from a visible place, since the list only
    /// estimates the positions of hidden places.
    /// </summary>
    public float GetScrollOffset() => ActiveElements is [{ Config: { } seen }, ..] && FindCenter(seen.Index) is { } center
        ? center - GetFlowList().ContentPosition - GetYPositionOfMilestone(seen.MilestoneGroup) : 0;

    /// <summary>Scrolls a point of the road to the middle of the window.</summary>
    public void MoveTo(float progress)
    {
        var scroll = GetFlowList();
        var below = Math.Max(0, (int)progress);
        if (FindCenter(below) == null) scroll.GoToListItem(below, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle);
        if (FindCenter(below) is not { } center || ScrollableHeight <= 0) return;
        var place = float.Lerp(center, FindCenter(below + 1) ?? center, progress - below) - ViewportHeight / 2;
        scroll.NormalizedPosition = scroll.NormalizedPosition with { Y = Math.Clamp(place / ScrollableHeight, 0, 1) };
    }

    /// <summary>
    /// Returns the point of the road to show in the middle of the window for a given progress. Between a venue and the next place, this
    /// point stays close to the venue, so that the venue and its name remain visible.
    /// </summary>
    public float GetRest(float progress)
    {
        var left = (int)progress;
        if (progress <= 0 || left + 1 >= Configs.Count || Configs[left].Venue == null) return progress;
        float height = GetItemPrefab(left).Rect.SizeDelta.Y, nextHeight = GetItemPrefab(left + 1).Rect.SizeDelta.Y;
        var room = (ViewportHeight - height) / 2 - GetFlowList().PaddingBottom;
        return left + Math.Clamp(room / ((height + nextHeight) / 2 + GetFlowList().Spacing), 0, progress - left);
    }

    /// <summary>Returns the point of the road that is in the middle of the window.</summary>
    public float FindMiddle()
    {
        var middle = GetFlowList().ContentPosition + ViewportHeight / 2;
        var last = -1;
        var lastCenter = 0f;
        for (var i = GetFlowList().CalculateLowestVisibleIndex(); FindCenter(i) is { } center; i++)
        {
            if (center > middle) return last < 0 ? i : last + (middle - lastCenter) / (center - lastCenter);
            last = i;
            lastCenter = center;
        }
        return Math.Max(0, last);
    }

    /// <summary>Returns the height of a visible place's middle above the bottom of the window.</summary>
    public float GetHeightInWindow(StarMilestonesScreenElement element) => GetCenter(element) - GetFlowList().ContentPosition;

    /// <summary>
    /// Returns the distance from the road's beginning to the middle of a place, as the list has laid it out. Null if the place is out of
    /// sight.
    /// </summary>
    float? FindCenter(int index)
    {
        foreach (var element in ActiveElements)
            if (element.Index == index) return GetCenter(element);
        return null;
    }

    static float GetCenter(StarMilestonesScreenElement element) => element.Rect.AnchoredPosition.Y + element.Rect.Area.Size.Y / 2;
}
