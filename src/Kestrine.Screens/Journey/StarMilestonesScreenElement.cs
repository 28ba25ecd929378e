using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Rewards;
using Quillon.UI.Lists;
using static Kestrine.Rules.Boxes.UserStarMilestones;

namespace Kestrine.Screens.Journey;

/// <summary>A place on the road, with what it gives and the number of stars that it takes.</summary>
public sealed class StarMilestonesScreenElement : BaseListItem<StarMilestonesListEntryData>
{
    [Inject] readonly StarMilestonesScreenModel model = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] Image road = null!;
    /// <summary>As long as there is somewhere to go.</summary>
    [Authored] Image roadAhead = null!;
    [Authored] TamberText? starCostLabel = null;
    [Authored] UIButton? selectButton = null;
    /// <summary>For a reward that comes with a venue, whose own button leads to its page.</summary>
    [Authored] UIButton? rewardButton = null;
    /// <summary>The player has all that its box could give.</summary>
    [Authored] SceneObject? invalidGachaBox = null;
    [Authored] SceneObject? reached = null, claimable = null, claimed = null;
    [Authored] RewardElement? rewardElement = null;
    [Authored] VenueElement? venueElement = null;
    /// <summary>Where a venue that has a template of its own shows it.</summary>
    [Authored] UIRect? ownLookContainer = null;
    [Authored] CampaignFeaturesInfoElement? campaignFeaturesInfo = null;
    [Authored] CanvasGroup? visuals = null;
    [Authored] float alphaClaimed = 0.5f;
    /// <summary>Lies in the dark until then.</summary>
    [Authored] Graphic? picture = null;
    [Authored] Color colourAhead = Color.White;
    [Authored] FlowMotion? reachedAnimation = null;
    [Authored] StarMilestonesScreenVenueSongPreviewElement? songPreviewElement = null;
    /// <summary>They change sides where the road bends the other way.</summary>
    [Authored] UIRect[] flippableElements = [];
    /// <summary>Its picture turns round too.</summary>
    [Authored] UIRect? mirroredElement = null;
    /// <summary>Hangs from the top: where the road begins, nothing leads up to it.</summary>
    [Authored] UIRect? straightRoad = null;

    float[] authoredPositions = [];
    float roadLength;
    VenueTemplate? ownLookOf;

    public event Action<StarMilestonesScreenElement>? Selected, RewardSelected;

    /// <summary>What it shows of several rewards. A venue's coins come with its opening, so there it is the box.</summary>
    public StarMilestoneTemplate? Milestone => Config is not { MilestoneGroup: var group } place ? null
        : (place.Venue == null ? group.GetMilestoneWithRewardOfType<CurrencyRewardTemplate>() : null)
            ?? group.GetMilestoneWithRewardOfType<GachaBoxRewardTemplate>()
            ?? group.Milestones.Find(static milestone => milestone.reward is not VenueRewardTemplate);
    public StarMilestonesScreenVenueSongPreviewElement? SongPreviewElement => songPreviewElement;
    public UIRect? RewardRect => rewardElement ? rewardElement.Rect : null;

    protected override void OnCreated()
    {
        authoredPositions = [.. flippableElements.Select(static element => element.AnchoredPosition.X)];
        if (straightRoad) roadLength = straightRoad.SizeDelta.Y;
        if (selectButton) selectButton.AddListener(() => Selected?.Invoke(this));
        if (rewardButton) rewardButton.AddListener(() => RewardSelected?.Invoke(this));
    }

    public void ClearListeners() => Selected = RewardSelected = null;

    public override void Refresh()
    {
        if (Config is not { } place) return;
        for (var i = 0; i < flippableElements.Length; i++)
            flippableElements[i].AnchoredPosition = flippableElements[
                i].AnchoredPosition with { X = place.Mirror ? -authoredPositions[i] : authoredPositions[i] };
        if (mirroredElement) mirroredElement.Object.LocalScale = new(place.Mirror ? -1 : 1, 1, 1);
        if (straightRoad) straightRoad.SizeDelta = straightRoad.SizeDelta with { Y = roadLength * (place.Index == 0 ? 0.5f : 1) };
        roadAhead.FillAmount = place.Index == model.EntryData.Count - 1 ? 0.5f : 1;
        if (place is { Venue: null, MilestoneGroup.StarsRequired: 0 }) UIUtils.TryClearLoc(starCostLabel);
        else UIUtils.TrySetLoc(starCostLabel, place.MilestoneGroup.StarsRequired);
        if (venueElement) venueElement.Setup(place.Venue);
        if (songPreviewElement) songPreviewElement.SetVenue(place.Venue);
        // There is nothing more to see of a venue without songs.
        if (selectButton)
            selectButton.Interactable = place.Venue == null || campaignSongs.GetNumberOfNewBeatmapsUnlockedInVenue(place.Venue) > 0;
        if (campaignFeaturesInfo)
            campaignFeaturesInfo.Setup(place.MilestoneGroup.Milestones.Find(static milestone => milestone.reward is VenueRewardTemplate));
        if (Milestone is { reward: null })
            Logger.WarnWithCode("UI", ErrorCodes.StarMilestonesScreen_InvalidElementConfig,
                "Trying to create a milestone screen reward with an invalid config");
        if (rewardElement) rewardElement.Setup(Milestone?.reward);
        if (rewardButton) rewardButton.Object.Active = Milestone?.reward is GachaBoxRewardTemplate;
        ShowOwnLook(place.Venue);
        ShowProgress();
    }

    void ShowOwnLook(VenueTemplate? venue)
    {
        if (!ownLookContainer || venue == ownLookOf) return;
        ownLookOf = venue;
        foreach (var old in ownLookContainer.Object.Children.ToList()) old.Destroy();
        if (venue?.venueSubElementPrefab is not { } look) return;
        vantorFactory.LoadAsync<Template>(look, template =>
        {
            // Rows are used again for other venues.
            if (!this || !template || ownLookOf != venue) return;
            var element = vantorFactory.InstantiateFromPrefab<VenueElement>(template.Original, ownLookContainer.Object);
            if (element) element.Setup(venue);
        });
    }

    /// <summary>The road lights up from below, and what lies at it with it.</summary>
    public void ShowProgress()
    {
        if (Config is not { } place) return;
        road.FillAmount = Math.Clamp(model.ShownProgress - place.Index + 0.5f, 0, 1);
        var isReached = place.Index <= model.ShownProgress;
        var status = !isReached || Milestone == null ? MilestoneState.Locked : userStarMilestones.GetMilestoneStatus(Milestone);
        GameObjectUtils.SetActiveIfExists(reached, isReached);
        var canBeClaimed = status == MilestoneState.Claimable && starMilestonesSystem.HasRewardToGive(Milestone!);
        GameObjectUtils.SetActiveIfExists(claimable, canBeClaimed);
        GameObjectUtils.SetActiveIfExists(invalidGachaBox, status == MilestoneState.Claimable && !canBeClaimed);
        GameObjectUtils.SetActiveIfExists(claimed, status == MilestoneState.Claimed);
        if (picture) picture.Color = isReached ? Color.White : colourAhead;
        if (visuals) visuals.Alpha = status == MilestoneState.Claimed ? alphaClaimed : 1;
    }

    public void PlayReached()
    {
        if (reachedAnimation) reachedAnimation.PlayFromStart();
    }
}
