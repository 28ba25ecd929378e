using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Rewards;
using static Kestrine.Rules.Boxes.UserStarMilestones;

namespace Kestrine.Screens.Journey;

public sealed class StarMilestonesHomescreenTotalizerState : TypedFlowMultiToggle<StarMilestonesHomescreenTotalizerState.State>
{
    public enum State { HasClaimableRewards }
}

public sealed class StarMilestoneHomescreenState : TypedFlowMultiToggle<StarMilestoneHomescreenState.State>
{
    public enum State { Normal, RewardReadyToClaim }
}

/// <summary>
/// Shows the player's stars on the way from one venue to the next, with a marker for each reward between them. The bar is filled shortly
/// after the stars have landed.
/// </summary>
public sealed class StarMilestonesHomescreenTotalizer : CurrencyTotalizerElement
{
    const int MostMarkers = 6;

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly StarMilestonesScreenController starMilestonesScreenController = null!;
    [Inject] readonly StarMilestonesScreenModel road = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly Signal<StarMilestoneTotalizerUpdated> updated = null!;

    /// <summary>Whether the element registers itself as the target of flying stars. Otherwise its owner does.</summary>
    [Authored] bool autoRegisterTotalizer = true;
    [Authored] Image? progressBarFillBehind = null, progressBarFill = null;
    [Authored] float barFillTimeUntilUpdateSecs = 0.75f;
    /// <summary>How fast the bar is filled, in bar lengths per second.</summary>
    [Authored] float barFillSpeed = 2;
    /// <summary>The part of the bar that is filled beyond a reward that was just reached.</summary>
    [Authored] float barPercentFudgeAmount = 0.02f;
    /// <summary>The fraction of the bar's width that a reward covers. The filled part of the bar jumps over it.</summary>
    [Authored] float rewardWidth = 0;
    /// <summary>
    /// The lowest position of a reward's marker, as a fraction of the bar's width. Leaves space for another element at the bar's beginning.
    /// </summary>
    [Authored] float firstPlace = 0;
    [Authored] TamberText? dashLabel = null, requiredValueLabel = null;
    /// <summary>Visible if the player has reached the end of the road.</summary>
    [Authored] SceneObject? allWon = null;
    /// <summary>At the end of the road, names the season's level that comes next, or says that everything is won.</summary>
    [Authored] TamberText? allWonLabel = null;
    /// <summary>Opens the star road, like the counter's own button.</summary>
    [Authored] UIButton? claimButton = null;
    /// <summary>Where stars land, if not on the counter's icon.</summary>
    [Authored] UIRect? starAnimateToRect = null;
    /// <summary>
    /// The prefab of a reward's marker. If it has a <see cref="StarMilestonesScreenElementState"/>, it shows the reward's state. If it has
    /// a button, a tap claims the reward.
    /// </summary>
    [Authored] RewardElement? rewardMarker = null;
    /// <summary>Replaces <see cref="rewardMarker"/> for boxes. Null to use the same marker for boxes and coins.</summary>
    [Authored] RewardElement? gachaBoxMarker = null;
    /// <summary>Shows the next venue or, after the last venue, the last reward.</summary>
    [Authored] RewardElement? nextGoal = null;
    [Authored] VenueElement? currentVenueElement = null, nextVenueElement = null;
    /// <summary>Shown while a reward on the star road can be claimed.</summary>
    [Authored] SceneObject? hasClaimableRewards = null;
    [Authored] StarMilestonesHomescreenTotalizerState? states = null;
    [Authored] StarMilestoneHomescreenState? tileStates = null;
    /// <summary>The first is played when stars land or a reward was claimed, the second when a reward can be claimed.</summary>
    [Authored] FlowMotion? animValueUpdated = null, animRewardReady = null;
    [Authored] float reachedRewardAlpha = 0.3f;

    readonly List<(RewardElement Marker, StarMilestoneTemplate Milestone)> rewardMarkers = [];
    /// <summary>
    /// The number of stars at each stop of the bar: the last venue, the rewards after it, and the next venue, if there is one.
    /// </summary>
    int[] stops = [];
    /// <summary>The number of stars at the last of the <see cref="stops"/>.</summary>
    int goal;
    /// <summary>The index in <see cref="stops"/> of the first reward that has a marker.</summary>
    int firstMarked;
    List<StarMilestoneGroup> rewards = [];
    VenueTemplate? venue;
    CurrencyHUD? currencyHud;
    double timeToUpdateFrontBar = double.MaxValue;
    bool hasStarted, isRewardReady;

    public bool IsFillingUpBar { get; private set; }
    public override CurrencyDefinition? Currency => userCurrencies?.StarCurrencyDefinition;
    public override UIRect IconTransform => starAnimateToRect ? starAnimateToRect : base.IconTransform;

    [Inject]
    void Listen(
        Signal<StarMilestoneClaimedEvent> milestoneClaimed, Signal<TransactionStepSeenEvent<VenueUnlockedTransactionStep>> venueSeen,
        Signal<Season_SeasonChangedEvent> seasonChanged, Signal<TransactionStepSeenEvent<CurrencyTransactionStep>> currencySeen)
    {
        seasonChanged.Add(_ => ShowWhatIsNext(), this);
        currencySeen.Add(_ => ShowWhatIsNext(), this);
        claimButton.TryAddListener(HandleSelected);
        venueSeen.Add(_ => RefreshState(), this);
        milestoneClaimed.Add(_ =>
        {
            RefreshState();
            if (hasStarted) TellUpdate(isNewVenue: false);
        }, this);
    }

    /// <summary>Sets how much of the bar's width a reward covers.</summary>
    public void SetElementSizes(float rewardWidth, float containerWidth) =>
        this.rewardWidth = rewardWidth / (containerWidth > 0 ? containerWidth : 1);

    protected override void OnStarted()
    {
        base.OnStarted();
        if (progressBarFill && progressBarFillBehind) progressBarFill.FillAmount = progressBarFillBehind.FillAmount;
        timeToUpdateFrontBar = double.MaxValue;
        hasStarted = true;
        if (!autoRegisterTotalizer) return;
        screenManager.UseScreen<CurrencyHUD>(this, hud =>
        {
            currencyHud = hud;
            hud.RegisterTotalizer(Currency, this);
        });
    }

    protected override void OnDestroyed()
    {
        if (currencyHud) currencyHud.UnregisterTotalizer(this);
        base.OnDestroyed();
    }

    public override void SetNewValue(int value, CurrencyTotaliserSource source)
    {
        base.SetNewValue(value, source);
        var venueBefore = venue;
        if (stops.Length == 0 || value < stops[0] || value >= goal) ShowWay(value);
        if (venue != venueBefore && stops[^1] <= stops[0]) Logger.Warn("Stars range is 0. Probably a bad setup in CMS or a bug here.");
        if (progressBarFillBehind) progressBarFillBehind.FillAmount = GetFill(value);
        RefreshState();
        if (!hasStarted) return;
        timeToUpdateFrontBar = Time.Now + barFillTimeUntilUpdateSecs;
        TellUpdate(isNewVenue: venue != venueBefore);
    }

    /// <summary>
    /// Returns how far the bar is filled. All rewards are equally far apart on the bar, so that their markers don't overlap.
    /// </summary>
    float GetFill(int value)
    {
        if (value >= goal) return 1;
        var passed = Math.Max(0, Array.FindLastIndex(stops, stars => stars < value));
        var part = (value - stops[passed]) / (float)(stops[passed + 1] - stops[passed]);
        return passed * (rewardWidth + Gap) + part * Gap + (part >= 1 ? barPercentFudgeAmount : 0);
    }

    float Gap => (1 - (stops.Length - 2) * rewardWidth) / (stops.Length - 1);

    void TellUpdate(bool isNewVenue)
    {
        if (animValueUpdated) animValueUpdated.PlayFromStart();
        updated.Dispatch(new(Value, isNewVenue, venue));
    }

    /// <summary>Shows whether there are rewards to claim.</summary>
    public void RefreshState()
    {
        ShowWhatIsNext();

        var wasReady = isRewardReady;
        isRewardReady = starMilestonesSystem.HasAnyRewardToClaim(Value);
        GameObjectUtils.SetActiveIfExists(hasClaimableRewards, isRewardReady);
        if (states) states[StarMilestonesHomescreenTotalizerState.State.HasClaimableRewards] = isRewardReady;
        if (tileStates)
        {
            tileStates[StarMilestoneHomescreenState.State.Normal] = !isRewardReady;
            tileStates[StarMilestoneHomescreenState.State.RewardReadyToClaim] = isRewardReady;
        }
        if (isRewardReady && !wasReady && animRewardReady) animRewardReady.PlayFromStart();

        // While a reward can be claimed, the markers aren't replaced, so that this reward stays visible.
        if (!isRewardReady || rewardMarkers.Count == 0) ShowMarkers();
        foreach (var (marker, milestone) in rewardMarkers)
        {
            // If no songs are left for a reward, the marker shows the reward that replaces it.
            marker.Setup(road.GetShownReward(milestone));
            ShowMarkerState(marker, milestone);
        }
    }

    void ShowWhatIsNext()
    {
        if (allWonLabel && userSeasons is { HasActiveSeason: true } && !userSeasons.ReachedEndLevel())
            allWonLabel.SetLoc(TamberLang.GetTranslator("star-road-goes-on").Bind("level", userSeasons.LevelIndex + 2));
        else UIUtils.TrySetLoc(allWonLabel, "star-road-all-won");
    }

    void ShowMarkerState(RewardElement marker, StarMilestoneTemplate milestone)
    {
        if (marker.Get<CanvasGroup>() is { } look) look.Alpha = milestone.starsRequired <= Value ? reachedRewardAlpha : 1;
        if (marker.Get<StarMilestonesScreenElementState>() is not { } toggle) return;
        var status = userStarMilestones.GetMilestoneStatusForNumStars(milestone, Value);
        var isEmpty = status == MilestoneState.Claimable && !starMilestonesSystem.HasRewardToGive(milestone);
        toggle.ShowStatus(status, canBeClaimed: !isEmpty);
        toggle[StarMilestonesScreenElementState.State.InvalidGachaBox] = isEmpty;
    }

    void ShowWay(int value)
    {
        var group = starMilestonesSystem.GetVenueGroupForTotalStars(value);
        venue = group?.GetVenueReward()?.Venue;
        var way = starMilestonesSystem.CalcRewardListBetweenVenues(venue);
        var next = way.NextVenueGroup;
        // The group that marks the end of the road gives no reward.
        rewards = way.Groups.FindAll(static reward => !reward.IsLastMilestoneGroup);
        stops = [group?.StarsRequired ?? 0, .. rewards.Select(static reward => reward.StarsRequired)];
        if (next != null) stops = [.. stops, next.StarsRequired];
        goal = stops[^1];
        var isAllWon = value >= goal;
        GameObjectUtils.SetActiveIfExists(allWon, isAllWon);
        if (dashLabel) dashLabel.Object.Active = !isAllWon;
        if (requiredValueLabel) requiredValueLabel.Object.Active = !isAllWon;
        UIUtils.TrySetLoc(requiredValueLabel, goal);
        ShowVenues(next?.GetVenueReward()?.Venue);
        GameObjectUtils.SetActiveIfExists(nextGoal, !isAllWon);
        if (nextGoal && !isAllWon) nextGoal.Setup(next != null ? next.GetVenueReward() : road.GetShownReward(GetMarked(rewards[^1])));

        ClearMarkers();
        GameObjectUtils.SetActiveIfExists(rewardMarker, false);
        GameObjectUtils.SetActiveIfExists(gachaBoxMarker, false);
    }

    void ClearMarkers()
    {
        foreach (var (marker, _) in rewardMarkers) marker.Object.Destroy();
        rewardMarkers.Clear();
    }

    /// <summary>
    /// Shows the markers of the rewards. If the bar is too short for all of them, some are left out, but never the next one.
    /// </summary>
    void ShowMarkers()
    {
        if (Value >= goal) return;
        var every = 1 + (stops.Length - 3) / MostMarkers;
        var first = (Array.FindIndex(stops, stars => stars > Value) - 1) % every + 1;
        if (rewardMarkers.Count > 0 && first == firstMarked) return;
        firstMarked = first;
        ClearMarkers();
        for (var i = first; i < stops.Length - 1; i += every)
            AddMarker(rewards[i - 1], at: Math.Max(firstPlace, i * (rewardWidth + Gap)) - rewardWidth / 2);
    }

    /// <summary>
    /// Adds the marker of a reward. A place with neither a box nor coins has no marker, but still takes up space on the bar.
    /// </summary>
    void AddMarker(StarMilestoneGroup group, float at)
    {
        if (GetMarked(group) is not { } milestone) return;
        var template = milestone.reward is GachaBoxRewardTemplate && gachaBoxMarker ? gachaBoxMarker : rewardMarker;
        if (!template) return;
        var marker = vantorFactory.InstantiateFromPrefab(template, template.Object.Parent)!;
        marker.Object.Active = true;
        var rect = marker.Object.Rect!;
        rect.AnchorMin = rect.AnchorMax = new(at, 0.5f);
        marker.Setup(road.GetShownReward(milestone));
        marker.GetInChildren<UIButton>().TryAddListener(() => coroutineRunner.StartCoroutine(Claim(group, milestone, rect)));
        rewardMarkers.Add((marker, milestone));
    }

    /// <summary>
    /// Claims a reward, as on the road. If the wishlist has too few songs for a box, and the player doesn't add any, the box can be claimed
    /// later.
    /// </summary>
    IEnumerator Claim(StarMilestoneGroup group, StarMilestoneTemplate milestone, UIRect source)
    {
        if (starMilestonesScreenController.WaitsForWishes(milestone)) yield return starMilestonesScreenController.AskForWishes(milestone);
        starMilestonesScreenController.HandleMilestoneSelected(group, milestone, source, hideScreen: false);
    }

    void ShowVenues(VenueTemplate? next)
    {
        if (currentVenueElement) currentVenueElement.Setup(venue);
        if (!nextVenueElement) return;
        nextVenueElement.Object.Active = next != null;
        nextVenueElement.Setup(next);
    }

    static StarMilestoneTemplate? GetMarked(StarMilestoneGroup group) =>
        group.GetMilestoneWithRewardOfType<GachaBoxRewardTemplate>() ?? group.GetMilestoneWithRewardOfType<CurrencyRewardTemplate>();

    public override void HandleSelected() => starMilestonesScreenController.Show();

    protected override void OnUpdate()
    {
        if (Time.Now < timeToUpdateFrontBar || !progressBarFill || !progressBarFillBehind) return;
        SetFilling(true);
        var shown = progressBarFill.FillAmount;
        var wanted = progressBarFillBehind.FillAmount;
        var step = barFillSpeed * Time.Delta;
        progressBarFill.FillAmount = Math.Abs(wanted - shown) > step ? shown + Math.Sign(wanted - shown) * step : wanted;
        if (progressBarFill.FillAmount != wanted) return;
        timeToUpdateFrontBar = double.MaxValue;
        SetFilling(false);
    }

    public void SetFilling(bool filling)
    {
        if (IsFillingUpBar == filling) return;
        IsFillingUpBar = filling;
        eventBus.Fire(new PostAudioTrigger(filling ? gameConfig.Audio.JourneyFillStart : gameConfig.Audio.JourneyFillEnd));
    }
}
