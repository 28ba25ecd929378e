using Kestrine.Game.Widgets;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Journey;

/// <summary>Shows a venue and the songs that it unlocks. The player can listen to them.</summary>
public sealed class StarMilestoneVenueInfoDialog : UIDialog
{
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly StarMilestonesScreenModel model = null!;
    [Inject] readonly Signal<StarMilestoneVenueInfoDialogEvent> dialogEvent = null!;
    [Inject] readonly Signal<VenueInfoDialogListChangedEvent> listChanged = null!;

    [Authored] VenueElement? venueElement = null;
    /// <summary>Says whether the player has reached the venue.</summary>
    [Authored] TamberText? status = null;
    /// <summary>"milestoneUnlocked" is on if the player has reached the venue.</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] SceneObject? newVenueVisuals = null;
    /// <summary>The badge that the player gets with a new venue.</summary>
    [Authored] BadgeElement? badge = null;
    /// <summary>The badge's background, for templates that hide it together with the badge.</summary>
    [Authored] SceneObject? badgeSign = null;
    /// <summary>The player's previous badge, which the new one replaces.</summary>
    [Authored] BadgeElement? previousBadgeElement = null;
    [Authored] CampaignFeatureListElement? features = null;
    [Authored] ShopSongListElement? songs = null;
    /// <summary>Shown for the new venue that unlocks deluxe songs.</summary>
    [Authored] SceneObject? deluxeUnlocked = null;
    /// <summary>The coins and the box that come with a new venue, if the template shows them before they are given.</summary>
    [Authored] RewardElement? currencyReward = null, gachaBoxReward = null;
    [Authored] TamberText? gachaBoxDescription = null;
    [Authored] FlowMotion? newVenueAnimation = null;
    [Authored] UIButton[] closeButtons = [];
    /// <summary>Whether the songs are listed after the transition, so that the transition stays smooth on a weak machine.</summary>
    [Authored] bool waitBeforePopulatingSongList = false;

    VenueTemplate? venue;

    public override string? AnalayticsTrackingName =>
        venue == null ? base.AnalayticsTrackingName : $"{base.AnalayticsTrackingName}_{venue.idLabel.Replace(' ', '_')}";

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        if (songs) songs.Previewed += beatmap => listChanged.Dispatch(new(beatmap));
    }

    public void Setup(VenueTemplate venue, bool isNew)
    {
        this.venue = venue;
        if (venueElement) venueElement.Setup(venue);
        GameObjectUtils.SetActiveIfExists(newVenueVisuals, isNew);
        ShowStatus(venue, isNew);
        if (features) features.Setup(venue, isNew);
        ShowRewards(isNew ? starMilestonesSystem.FindStarMilestoneGroupForVenue(venue)?.Milestones ?? [] : []);
        ShowBadges(venue, isNew);
        if (songs) songs.Object.Active = false;
        if (!waitBeforePopulatingSongList) PopulateSongList(venue);
        if (newVenueAnimation && isNew) newVenueAnimation.PlayFromStart();
        else if (newVenueAnimation) newVenueAnimation.Skip();
        dialogEvent.Dispatch(new(Opened: true));
    }

    void ShowBadges(VenueTemplate venue, bool isNew)
    {
        var isGiven = isNew && venue.badge != null;
        if (badge) (badgeSign ? badgeSign : badge.Object).Active = isGiven;
        if (badge && venue.badge != null) badge.Setup(venue.badge);
        if (!previousBadgeElement) return;
        var previous = isGiven ? starMilestonesSystem.FindPreviousBadge(venue) : null;
        previousBadgeElement.Object.Active = previous != null;
        if (previous != null) previousBadgeElement.Setup(previous);
    }

    void ShowRewards(List<StarMilestoneTemplate> milestones)
    {
        var deluxe = gameConfig!.DeluxeModeSettings.FeatureUnlocksAtStarMilestone;
        GameObjectUtils.SetActiveIfExists(deluxeUnlocked, deluxe != null && milestones.Contains(deluxe));
        var waiting = milestones.Where(milestone => starMilestonesSystem.HasRewardToGive(milestone)
            && userStarMilestones.GetMilestoneStatus(milestone) == UserStarMilestones.MilestoneState.Claimable)
            .Select(model.GetShownReward).ToList();
        var box = waiting.OfType<GachaBoxRewardTemplate>().FirstOrDefault();
        if (currencyReward) currencyReward.Setup(waiting.OfType<CurrencyRewardTemplate>().FirstOrDefault());
        if (gachaBoxReward) gachaBoxReward.Setup(box);
        UIUtils.TrySetLoc(gachaBoxDescription, box?.GachaBox is not { } given ? null
            : TamberLang.GetTranslator("starmilestone-rewardflow-gachabox-reward-desc").Bind("name", given.nameLoc));
    }

    void PopulateSongList(VenueTemplate venue)
    {
        List<BeatmapTemplate> brought = [.. campaignSongsSystem.GetNewBeatmapsUnlockedInVenueEnumerable(venue)];
        if (songs) songs.Setup(brought, previewSong: brought.FirstOrDefault());
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (waitBeforePopulatingSongList && venue != null) PopulateSongList(venue);
    }

    public override void Close(Action? onComplete = null)
    {
        dialogEvent.Dispatch(new(Opened: false));
        venue = null;
        base.Close(onComplete);
    }

    /// <summary>
    /// Says whether the player has reached the venue. Hidden for a new venue, for which the dialog says this in large letters.
    /// </summary>
    void ShowStatus(VenueTemplate venue, bool isNew)
    {
        var milestone = starMilestonesSystem.GetStarMilestoneTemplateForVenue(venue);
        var isReached = milestone != null && userStarMilestones.GetMilestoneStatus(milestone) != UserStarMilestones.MilestoneState.Locked;
        if (state) state["milestoneUnlocked"] = isReached;
        if (!status) return;
        status.Object.Active = milestone != null && !isNew;
        if (milestone == null) return;
        status.SetLoc(isReached
            ? TamberLang.GetTranslator("venue-reached") : TamberLang.GetTranslator("venue-ahead").Bind("num", milestone.starsRequired));
    }
}
