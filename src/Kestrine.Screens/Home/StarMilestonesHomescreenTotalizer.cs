using Kestrine.Game.Sound;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Screens.Journey;

namespace Kestrine.Screens.Home;

/// <summary>
/// The player's stars on the way from one venue to the next, with a mark for each reward between them.
/// The bar's light runs after what lands.
/// </summary>
public sealed class StarMilestonesHomescreenTotalizer : CurrencyTotalizerElement
{
    const int MostMarkers = 6;

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly StarMilestonesScreenController starMilestonesScreenController = null!;
    [Inject] readonly Signal<StarMilestoneTotalizerUpdated> updated = null!;

    [Authored] Image progressBarFillBehind = null!, progressBarFill = null!;
    [Authored] float barFillTimeUntilUpdateSecs = 0.75f;
    /// <summary>Bars a second.</summary>
    [Authored] float barFillSpeed = 2;
    [Authored] TamberText requiredValueLabel = null!;
    /// <summary>At the end of the road.</summary>
    [Authored] SceneObject allWon = null!;
    /// <summary>Shows what each reward on the way is.</summary>
    [Authored] DynamicContextImage rewardMarker = null!;
    [Authored] DynamicContextImage nextVenueImage = null!;
    /// <summary>Something on the road waits for the player.</summary>
    [Authored] SceneObject hasClaimableRewards = null!;
    /// <summary>Played whenever stars land or a reward was claimed, and once a reward begins to wait.</summary>
    [Authored] FlowMotion? animValueUpdated = null, animRewardReady = null;
    [Authored] Color reachedRewardColour = new(1, 1, 1, 0.3f);

    readonly List<(DynamicContextImage Marker, int Stars)> rewardMarkers = [];
    /// <summary>The stars of the last venue, of each reward after it, and of the next venue, if there is one.</summary>
    int[] stops = [];
    VenueTemplate? venue;
    double timeToUpdateFrontBar = double.MaxValue;
    bool isFillingUpBar, hasStarted, isRewardReady;

    public override CurrencyDefinition? Currency => userCurrencies?.StarCurrencyDefinition;

    [Inject]
    void Listen(Signal<StarMilestoneClaimedEvent> milestoneClaimed) => milestoneClaimed.Add(_ =>
    {
        RefreshState();
        if (hasStarted) TellUpdate(isNewVenue: false);
    }, this);

    protected override void OnStarted()
    {
        base.OnStarted();
        progressBarFill.FillAmount = progressBarFillBehind.FillAmount;
        (timeToUpdateFrontBar, hasStarted) = (double.MaxValue, true);
    }

    public override void SetNewValue(int value, CurrencyTotaliserSource source)
    {
        base.SetNewValue(value, source);
        var venueBefore = venue;
        if (stops.Length == 0 || value < stops[0] || value >= stops[^1]) ShowWay(value);
        var last = Math.Max(0, Array.FindLastIndex(stops, stars => stars <= value));
        // All are equally far apart, so that rewards have room.
        progressBarFillBehind.FillAmount = last == stops.Length - 1
            ? 1 : (last + (value - stops[last]) / (float)(stops[last + 1] - stops[last])) / (stops.Length - 1);
        foreach (var (marker, stars) in rewardMarkers) marker.SetColour(stars <= value ? reachedRewardColour : Color.White);
        RefreshState();
        if (!hasStarted) return;
        timeToUpdateFrontBar = Time.Now + barFillTimeUntilUpdateSecs;
        TellUpdate(isNewVenue: venue != venueBefore);
    }

    void TellUpdate(bool isNewVenue)
    {
        if (animValueUpdated) animValueUpdated.PlayFromStart();
        updated.Dispatch(new(Value, isNewVenue, venue));
    }

    /// <summary>Shows whether something waits on the road.</summary>
    public void RefreshState()
    {
        var wasReady = isRewardReady;
        hasClaimableRewards.Active = isRewardReady = starMilestonesSystem.HasAnyRewardToClaim(Value);
        if (isRewardReady && !wasReady && animRewardReady) animRewardReady.PlayFromStart();
    }

    void ShowWay(int value)
    {
        var group = starMilestonesSystem.GetVenueGroupForTotalStars(value);
        venue = group?.GetVenueReward()?.Venue;
        var way = starMilestonesSystem.CalcRewardListBetweenVenues(venue);
        var next = way.NextVenueGroup;
        stops = [group?.StarsRequired ?? 0, .. way.Groups.Select(static reward => reward.StarsRequired)];
        if (next != null) stops = [.. stops, next.StarsRequired];
        allWon.Active = value >= stops[^1];
        requiredValueLabel.Object.Active = !allWon.Active;
        requiredValueLabel.SetLoc(stops[^1]);
        nextVenueImage.SetImage(next?.GetVenueReward()?.Venue?.smallIconAsset);

        foreach (var (marker, _) in rewardMarkers) marker.Object.Destroy();
        rewardMarkers.Clear();
        rewardMarker.Object.Active = true;
        // On a long way not every reward has room for its picture.
        var every = 1 + (stops.Length - 3) / MostMarkers;
        for (var i = every; i < stops.Length - 1 && !allWon.Active; i += every)
        {
            var marker = vantorFactory.InstantiateFromPrefab(rewardMarker, rewardMarker.Object.Parent)!;
            marker.Object.Rect!.AnchorMin = marker.Object.Rect.AnchorMax = new(i / (stops.Length - 1f), 0.5f);
            marker.SetImage(GetPicture(way.Groups[i - 1]));
            rewardMarkers.Add((marker, stops[i]));
        }
        rewardMarker.Object.Active = false;
    }

    VantorAsset? GetPicture(StarMilestoneGroup group) =>
        group.GetRewardOfType<GachaBoxRewardTemplate>()?.GachaBox?.GetGachaBoxBakedImage(gameConfig)
            ?? group.GetRewardOfType<CurrencyRewardTemplate>()?.Currency?.IconAsset;

    public override void HandleSelected() => starMilestonesScreenController.Show();

    protected override void OnUpdate()
    {
        if (Time.Now < timeToUpdateFrontBar) return;
        SetFilling(true);
        var (shown, wanted, step) = (progressBarFill.FillAmount, progressBarFillBehind.FillAmount, barFillSpeed * Time.Delta);
        progressBarFill.FillAmount = Math.Abs(wanted - shown) > step ? shown + Math.Sign(wanted - shown) * step : wanted;
        if (progressBarFill.FillAmount != wanted) return;
        timeToUpdateFrontBar = double.MaxValue;
        SetFilling(false);
    }

    void SetFilling(bool filling)
    {
        if (isFillingUpBar == filling) return;
        isFillingUpBar = filling;
        eventBus.Fire(new PostAudioTrigger(filling ? gameConfig.Audio.JourneyFillStart : gameConfig.Audio.JourneyFillEnd));
    }
}
