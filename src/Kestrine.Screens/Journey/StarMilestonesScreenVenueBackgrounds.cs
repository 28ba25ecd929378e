using Kestrine.Game.Widgets.Songs;
using Quillon.UI.Pools;

namespace Kestrine.Screens.Journey;

/// <summary>
/// Draws one background behind all places of a venue, for as long as one of the places is visible. Only some templates use this.
/// </summary>
public sealed class StarMilestonesScreenVenueBackgrounds : UIElement
{
    [Inject] readonly StarMilestonesScreenModel model = null!;
    [Inject] readonly KestrinePooling pooling = null!;

    [Authored] StarMilestonesScreenListElement listElement = null!;
    /// <summary>
    /// The backgrounds for a venue on the way, for the first venue, and for the end of the road. Null for no background there. Each prefab
    /// must be at the bottom of a parent that is as large as the list's window.
    /// </summary>
    [Authored] StarMilestonesScreenVenueBackgroundElement? venueBackgroundElementPrefab = null,
        initialVenueBackgroundElementPrefab = null, lastBackgroundElementPrefab = null;

    readonly Dictionary<StarMilestoneVenueVisualsInfo, StarMilestonesScreenVenueBackgroundElement> shown = [];
    (int Lowest, int Count) inSight;

    [Inject]
    void Prepare()
    {
        PrePool(venueBackgroundElementPrefab, 3);
        PrePool(initialVenueBackgroundElementPrefab, 1);
        PrePool(lastBackgroundElementPrefab, 1);
        // The backgrounds are moved after the list has scrolled. Otherwise they would lag a frame behind the road.
        listElement.GetFlowList().AddLateUpdateCompleteCallback(FollowRoad);
    }

    void PrePool(StarMilestonesScreenVenueBackgroundElement? template, int amount)
    {
        if (!template) return;
        template.Object.Active = false;
        pooling.PrePool(template.Object, amount, PrePoolMode.EnsureCapacity);
    }

    void FollowRoad()
    {
        var before = inSight;
        inSight = (listElement.GetFlowList().CalculateLowestVisibleIndex(), listElement.ActiveElements.Count);
        if (inSight != before) ShowThoseInSight();
        foreach (var background in shown.Values) background.UpdatePosition();
    }

    void ShowThoseInSight()
    {
        var needed = listElement.ActiveElements
            .SelectMany(element => model.GetVenueVisualsInfos(element.Config!.MilestoneGroup)).ToHashSet();
        foreach (var (stretch, background) in shown.Where(pair => !needed.Contains(pair.Key)).ToList())
        {
            KestrinePooling.Release(background.Object);
            shown.Remove(stretch);
        }

        foreach (var stretch in needed.Except(shown.Keys).ToList())
        {
            var template = stretch.StarsRequired == 0 ? initialVenueBackgroundElementPrefab
                : stretch.MilestoneGroups is [{ IsLastMilestoneGroup: true }] ? lastBackgroundElementPrefab
                : venueBackgroundElementPrefab;
            if (!template) continue;
            var background = pooling.TryGet(template, template.Object.Parent, worldPositionStays: false)!;
            shown[stretch] = background;
            background.Object.Active = true;
            background.Setup(listElement, stretch, isStretched: template == venueBackgroundElementPrefab);
        }

        // Lower venues are drawn in front of higher ones, and all backgrounds behind everything else.
        foreach (var (_, background) in shown.OrderBy(static pair => pair.Key.StarsRequired)) background.Object.SiblingIndex = 0;
    }
}

public sealed class StarMilestonesScreenVenueBackgroundElement : UIElement
{
    /// <summary>How far below the middle of its venue a background begins.</summary>
    const float Overlap = 125;

    [Authored] UIRect moveableRectTransform = null!;
    [Authored] VenueElement? venueElement = null;

    StarMilestonesScreenListElement listElement = null!;
    float start;

    /// <param name="isStretched">
    /// Whether the background reaches to the next venue. The backgrounds of the road's two ends keep their size.
    /// </param>
    public void Setup(StarMilestonesScreenListElement list, StarMilestoneVenueVisualsInfo stretch, bool isStretched)
    {
        listElement = list;
        start = list.GetYPositionOfMilestone(stretch.MilestoneGroups[0]);
        if (venueElement) venueElement.Setup(stretch.Venue);
        if (isStretched)
        {
            var end = list.GetYPositionOfMilestone(stretch.NextVenueFirstMilestone ?? stretch.MilestoneGroups[^1]);
            moveableRectTransform.SizeDelta = moveableRectTransform.SizeDelta with { Y = end - start };
            start -= Overlap;
        }
        UpdatePosition();
    }

    public void UpdatePosition() => moveableRectTransform.AnchoredPosition = new(0, start + listElement.GetScrollOffset());
}
