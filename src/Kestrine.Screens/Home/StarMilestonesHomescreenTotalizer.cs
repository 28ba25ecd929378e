using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Home;

/// <summary>The player's stars, and how far they have come towards the next venue. The bar's light runs after what lands.</summary>
public sealed class StarMilestonesHomescreenTotalizer : CurrencyTotalizerElement
{
    [Inject] readonly StarMilestonesSystem starMilestonesSystem = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] Image progressBarFillBehind = null!, progressBarFill = null!;
    [Authored] float barFillTimeUntilUpdateSecs = 0.75f;
    /// <summary>Bars a second.</summary>
    [Authored] float barFillSpeed = 2;
    [Authored] TamberText requiredValueLabel = null!;

    double timeToUpdateFrontBar = double.MaxValue;
    bool isFillingUpBar, hasStarted;

    public override CurrencyDefinition? Currency => userCurrencies?.StarCurrencyDefinition;

    protected override void OnStarted()
    {
        base.OnStarted();
        progressBarFill.FillAmount = progressBarFillBehind.FillAmount;
        (timeToUpdateFrontBar, hasStarted) = (double.MaxValue, true);
    }

    public override void SetNewValue(int value, CurrencyTotaliserSource source)
    {
        base.SetNewValue(value, source);
        var venue = starMilestonesSystem.GetVenueGroupForTotalStars(value);
        var next = venue == null ? null : starMilestonesSystem.FindNextVenueMilestone(venue);
        progressBarFillBehind.FillAmount = next == null ? 1 : (value - venue!.StarsRequired) / (float)(next.StarsRequired - venue.StarsRequired);
        requiredValueLabel.Object.Active = next != null;
        if (next != null) requiredValueLabel.SetLoc(next.StarsRequired);
        if (hasStarted) timeToUpdateFrontBar = Time.Now + barFillTimeUntilUpdateSecs;
    }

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
