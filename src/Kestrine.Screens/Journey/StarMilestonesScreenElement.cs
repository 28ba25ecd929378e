using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Rewards;
using Quillon.UI.Lists;
using static Kestrine.Rules.Boxes.UserStarMilestones;
using Shown = Kestrine.Screens.Journey.StarMilestonesScreenElementState.State;

namespace Kestrine.Screens.Journey;

/// <summary>The state of a place on the road, for templates that show it.</summary>
public sealed class StarMilestonesScreenElementState : TypedFlowMultiToggle<StarMilestonesScreenElementState.State>
{
    public enum State
    {
        // The state of the venue, or of the reward if the place has no venue.
        Locked, Claimable, Claimed,
        InvalidGachaBox,
        // Only for venues, and for the box that comes with a venue.
        ShowCampaignFeatureUnlocks, HasBadge, VenueRewardsReadyToClaim, VenueRewardsClaimed, VenueGachaBoxCannotBeClaimedYet, GivesGachaBox,
    }

    public void ShowStatus(MilestoneState status, bool canBeClaimed)
    {
        Setup();
        this[Shown.Locked] = status == MilestoneState.Locked;
        this[Shown.Claimable] = status == MilestoneState.Claimable && canBeClaimed;
        this[Shown.Claimed] = status == MilestoneState.Claimed;
    }
}

/// <summary>A place on the road, with what it gives and the number of stars that it takes.</summary>
public sealed class StarMilestonesScreenElement : BaseListItem<StarMilestonesListEntryData>
{
    [Inject] readonly StarMilestonesScreenModel model = null!;
    [Inject] readonly StarMilestonesScreenController controller = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    /// <summary>This place's part of the road, lit as far as the player has come.</summary>
    [Authored] Image? road = null;
    /// <summary>The unlit road behind <see cref="road"/>. At the last place, only its lower half is shown.</summary>
    [Authored] Image? roadAhead = null;
    /// <summary>A round end for the lit part of the road. Without it, the lit part would be cut off horizontally.</summary>
    [Authored] UIRect? lightHead = null;
    /// <summary>How far this part of the road bends to the right. Negative if it bends to the left.</summary>
    [Authored] float roadBend = 0;
    [Authored] TamberText? starCostLabel = null;
    [Authored] UIButton? selectButton = null;
    /// <summary>Opens the venue's page, as <see cref="selectButton"/> does. Hidden if the venue unlocks no songs.</summary>
    [Authored] UIButton? infoButton = null;
    [Authored] TamberText[] songsUnlockedLabels = [];
    [Authored] StarMilestonesScreenElementState? states = null;
    /// <summary>Claims the box at this place. At a venue, <see cref="selectButton"/> opens the venue's page instead.</summary>
    [Authored] UIButton? rewardButton = null;
    /// <summary>Explains how to win the songs of a deluxe box.</summary>
    [Authored] UIButton? gachaBoxUnclaimableButton = null;
    /// <summary>Shown when the player has all that the place's box could give.</summary>
    [Authored] SceneObject? invalidGachaBox = null;
    [Authored] SceneObject? reached = null, claimable = null, claimed = null;
    [Authored] RewardElement? rewardElement = null;
    [Authored] VenueElement? venueElement = null;
    /// <summary>Contains the venue's own template, if it has one. Not used for the first venue.</summary>
    [Authored] UIRect? ownLookContainer = null;
    [Authored] CampaignFeaturesInfoElement? campaignFeaturesInfo = null;
    [Authored] CanvasGroup? visuals = null;
    [Authored] float alphaClaimed = 0.5f;
    /// <summary>A picture that is darkened until the player reaches this place on the road.</summary>
    [Authored] Graphic? picture = null;
    [Authored] Color colourAhead = Color.White;
    [Authored] FlowMotion? reachedAnimation = null;
    [Authored] StarMilestonesScreenVenueSongPreviewElement? songPreviewElement = null;
    /// <summary>Elements that are moved to the other side where the road bends the other way.</summary>
    [Authored] UIRect[] flippableElements = [];
    /// <summary>Elements whose pictures are mirrored where the road bends the other way.</summary>
    [Authored] UIRect[] mirroredElements = [];
    /// <summary>
    /// This place's part of the road, if it is drawn as a straight line. Must be anchored to the top: at the first place, the line gets
    /// half its length, since no road leads there from below.
    /// </summary>
    [Authored] UIRect? straightRoad = null;
    /// <summary>
    /// Distances from the element's middle to the beginning of the road above it, and to the end of the road below it. When the player
    /// passes the place, the lit part of the road jumps from one to the other.
    /// </summary>
    [Authored] float topOffset = 0, bottomOffset = 0;

    bool isFlipped;
    float roadLength;
    VenueTemplate? ownLookOf;
    int ownLookRequests;

    public event Action<StarMilestonesScreenElement>? Selected, RewardSelected;

    /// <summary>The reward that the place shows. If there are several, a venue shows its box, and any other place its coins.</summary>
    public StarMilestoneTemplate? Milestone
    {
        get
        {
            if (Config is not { MilestoneGroup: var group } place) return null;
            var coins = place.Venue == null ? group.GetMilestoneWithRewardOfType<CurrencyRewardTemplate>() : null;
            return coins ?? group.GetMilestoneWithRewardOfType<GachaBoxRewardTemplate>()
                ?? group.Milestones.Find(static milestone => milestone.reward is not VenueRewardTemplate);
        }
    }
    public StarMilestonesScreenVenueSongPreviewElement? SongPreviewElement => songPreviewElement;
    public UIRect? RewardRect => rewardElement ? rewardElement.Rect : null;

    protected override void OnCreated()
    {
        if (straightRoad) roadLength = straightRoad.SizeDelta.Y;
        if (selectButton) selectButton.AddListener(() => Selected?.Invoke(this));
        if (infoButton) infoButton.AddListener(() => Selected?.Invoke(this));
        if (rewardButton) rewardButton.AddListener(() => RewardSelected?.Invoke(this));
        gachaBoxUnclaimableButton.TryAddListener(() =>
        {
            if (Milestone is { } box) controller.TryExplainDeluxeBox(box);
        });
    }

    public void ClearListeners()
    {
        Selected = null;
        RewardSelected = null;
    }

    public override void Refresh()
    {
        if (Config is not { } place) return;
        SetFlipped(place.Mirror);
        if (straightRoad) straightRoad.SizeDelta = straightRoad.SizeDelta with { Y = roadLength * (place.Index == 0 ? 0.5f : 1) };
        if (roadAhead) roadAhead.FillAmount = place.Index == model.EntryData.Count - 1 ? 0.5f : 1;
        if (place is { Venue: null, MilestoneGroup.StarsRequired: 0 }) UIUtils.TryClearLoc(starCostLabel);
        else UIUtils.TrySetLoc(starCostLabel, place.MilestoneGroup.StarsRequired);

        if (venueElement) venueElement.Setup(place.Venue);
        if (songPreviewElement) songPreviewElement.SetVenue(place.Venue);
        ShowNewSongs(place.Venue);
        if (campaignFeaturesInfo)
            campaignFeaturesInfo.Setup(place.MilestoneGroup.Milestones.Find(static milestone => milestone.reward is VenueRewardTemplate));

        if (Milestone is { reward: null })
            Logger.WarnWithCode("UI", ErrorCodes.StarMilestonesScreen_InvalidElementConfig,
                "Trying to create a milestone screen reward with an invalid config");
        if (rewardElement) rewardElement.Setup(model.GetShownReward(Milestone));
        if (rewardButton) rewardButton.Object.Active = Milestone?.reward is GachaBoxRewardTemplate;

        ShowOwnLook(place.Size == StarMilestonesElementSizeType.Initial ? null : place.Venue);
        ShowProgress();
    }

    public void SetFlipped(bool flipped)
    {
        if (isFlipped == flipped) return;
        isFlipped = flipped;

        foreach (var rect in flippableElements)
        {
            var min = rect.AnchorMin;
            var max = rect.AnchorMax;
            var pivot = rect.Pivot;
            var position = rect.AnchoredPosition;

            rect.AnchorMin = min with { X = 1 - max.X };
            rect.AnchorMax = max with { X = 1 - min.X };
            // A mirrored picture is turned about its pivot, so the pivot has to stay.
            if (!mirroredElements.Contains(rect)) rect.Pivot = pivot with { X = 1 - pivot.X };
            rect.AnchoredPosition = position with { X = -position.X };
        }
        foreach (var rect in mirroredElements) rect.Object.LocalScale = rect.Object.LocalScale with { X = -rect.Object.LocalScale.X };
    }

    /// <summary>Shows how many songs a venue unlocks. If there are none, the venue's page can't be opened.</summary>
    void ShowNewSongs(VenueTemplate? venue)
    {
        var songs = venue == null ? 0 : campaignSongs.GetNumberOfNewBeatmapsUnlockedInVenue(venue);
        if (selectButton) selectButton.Interactable = venue == null || songs > 0;
        if (infoButton) infoButton.Object.Active = songs > 0;
        var toWin = songs == 0 ? 0 : campaignSongs.CountSongsToWinInVenue(venue);
        foreach (var label in songsUnlockedLabels)
        {
            // The label is hidden if there are no songs, since an empty line would still take up space beside the venue's name.
            label.Object.Active = toWin > 0;
            if (toWin == 0) label.ClearLoc();
            else label.SetLoc(TamberLang.GetTranslator("milestone-screen-venue-new-songs-available").Bind("numSongs", toWin));
        }
    }

    void ShowOwnLook(VenueTemplate? venue)
    {
        if (!ownLookContainer || venue == ownLookOf) return;
        ownLookOf = venue;
        var request = ++ownLookRequests;
        foreach (var old in ownLookContainer.Object.Children.ToList()) old.Destroy();
        if (venue?.venueSubElementPrefab is not { } look) return;
        vantorFactory.LoadAsync<Template>(look, template =>
        {
            // The row may be used for another venue by now.
            if (!this || !template || request != ownLookRequests) return;
            var element = vantorFactory.InstantiateFromPrefab<VenueElement>(template.Original, ownLookContainer.Object);
            if (element) element.Setup(venue);
            else Logger.WarnWithCode("UI", ErrorCodes.StarMilestonesScreen_InvalidElementConfig,
                $"Trying to pull from prefab pool {nameof(VenueElement)} but it was null");
        });
    }

    /// <summary>Lights this part of the road as far as the player has come, and shows the state of its reward.</summary>
    public void ShowProgress()
    {
        if (Config is not { } place) return;
        if (road) ShowLight(road, GetLitPart(model.ShownProgress - place.Index, isLast: place.Index == model.EntryData.Count - 1));
        var isReached = place.Index <= model.ShownProgress;
        var status = !isReached || Milestone == null ? MilestoneState.Locked : userStarMilestones.GetMilestoneStatus(Milestone);
        GameObjectUtils.SetActiveIfExists(reached, isReached);
        var canBeClaimed = status == MilestoneState.Claimable && starMilestonesSystem.HasRewardToGive(Milestone!);
        GameObjectUtils.SetActiveIfExists(claimable, canBeClaimed);
        GameObjectUtils.SetActiveIfExists(invalidGachaBox, status == MilestoneState.Claimable && !canBeClaimed);
        GameObjectUtils.SetActiveIfExists(claimed, status == MilestoneState.Claimed);
        if (picture) picture.Color = isReached ? Color.White : colourAhead;
        if (visuals) visuals.Alpha = status == MilestoneState.Claimed ? alphaClaimed : 1;
        if (states) ShowStates(states, place, status, canBeClaimed);
    }

    void ShowLight(Image road, float lit)
    {
        road.FillAmount = lit;
        if (!lightHead) return;
        lightHead.Object.Active = lit is > 0 and < 1;
        var height = road.Rect.Height;
        var toMiddle = 1 - Math.Abs(lit * 2 - 1);
        var aside = toMiddle * toMiddle * toMiddle * (toMiddle * (toMiddle * 6 - 15) + 10);
        var slope = 30 * toMiddle * toMiddle * (1 - toMiddle) * (1 - toMiddle) * roadBend / (height / 2);
        lightHead.AnchoredPosition = new(roadBend * (aside - 0.5f), lit * height);
        // The more horizontal the road is here, the wider is the end of its lit part, which the head has to cover.
        lightHead.Object.LocalScale = Vector3.One * MathF.Sqrt(1 + slope * slope);
    }

    /// <param name="beyond">
    /// How far the player is past this place. Negative if they are before it. This place's part of the road reaches halfway to its
    /// neighbours.
    /// </param>
    float GetLitPart(float beyond, bool isLast)
    {
        var edge = beyond < 0 || isLast ? ElementYPositionType.Bottom : ElementYPositionType.Top;
        var atEdge = 0.5f + GetOffset(edge) / Math.Max(1, Rect.SizeDelta.Y);
        return float.Lerp(atEdge, beyond < 0 ? 0 : 1, Math.Min(1, Math.Abs(beyond) * 2));
    }

    /// <summary>Returns how far a point lies above the middle of this place.</summary>
    public float GetOffset(ElementYPositionType point) =>
        point switch { ElementYPositionType.Top => topOffset, ElementYPositionType.Bottom => -bottomOffset, _ => 0 };

    void ShowStates(StarMilestonesScreenElementState toggle, StarMilestonesListEntryData place, MilestoneState reward, bool canBeClaimed)
    {
        var venue = place.MilestoneGroup.GetMilestoneWithRewardOfType<VenueRewardTemplate>();
        var status = venue == null || place.Index > model.ShownProgress ? reward : userStarMilestones.GetMilestoneStatus(venue);
        var isBox = Milestone?.reward is GachaBoxRewardTemplate;
        var comesWithVenue = isBox && venue != null;
        toggle.ShowStatus(status, venue != null || canBeClaimed);
        toggle[Shown.InvalidGachaBox] = isBox && reward == MilestoneState.Claimable && !canBeClaimed;
        toggle[Shown.ShowCampaignFeatureUnlocks] = venue != null;
        toggle[Shown.HasBadge] = place.Venue?.badge != null;
        toggle[Shown.VenueRewardsReadyToClaim] = comesWithVenue && canBeClaimed;
        toggle[Shown.VenueRewardsClaimed] = comesWithVenue && reward == MilestoneState.Claimed;
        toggle[Shown.VenueGachaBoxCannotBeClaimedYet] = comesWithVenue && toggle[Shown.InvalidGachaBox];
        toggle[Shown.GivesGachaBox] = comesWithVenue;
    }

    public void PlayReached()
    {
        if (reachedAnimation) reachedAnimation.PlayFromStart();
    }
}
