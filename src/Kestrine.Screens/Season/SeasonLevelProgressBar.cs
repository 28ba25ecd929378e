using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Season;

/// <summary>A bar that shows the progress from one level of the season to the next. It fills when points fly to it.</summary>
public sealed class SeasonLevelProgressBar : CurrencyTotalizerElement
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Signal<Season_LeveledUpEvent> leveledUp = null!;

    [Authored] Image? barImg = null;
    [Authored] TamberText? currentSeasonLevelTxt = null, seasonLevelTxt = null, amountsTxt = null;
    /// <summary>The background of <see cref="amountsTxt"/>. Both are hidden if the bar has no amounts to show.</summary>
    [Authored] SceneObject? amountsSign = null;
    /// <summary>Whether season points always fly to this bar. If not, a screen updates the bar.</summary>
    [Authored] bool autoRegisterTotalizer = false;

    CurrencyHUD? currencyHud;

    public bool CountsByItself => autoRegisterTotalizer;
    public bool IsFillingUpBar { get; private set; }
    public float? FillPercent => barImg ? barImg.FillAmount : null;
    public float? DrawnPoints { get; private set; }

    /// <summary>Raised after the bar was updated.</summary>
    public event Action? Drawn;

    public override CurrencyDefinition? Currency => userSeasons?.SeasonPointsCurrency;

    protected override void OnStarted()
    {
        // A screen may already have set the bar to the progress that the player has seen, and be about to count up from there.
        if (DrawnPoints == null) base.OnStarted();
        if (!autoRegisterTotalizer) return;
        Register();
        // Bought points don't fly to the bar, so it is updated here.
        leveledUp.Add(change =>
        {
            if (change.UsedGems) SetNewValue(userSeasons.SeasonPoints, CurrencyTotaliserSource.FromCode);
        }, this);
    }

    protected override void OnDestroyed() => Unregister();

    /// <summary>Registers the bar as the place to which season points fly.</summary>
    public void Register() => screenManager.UseScreen<CurrencyHUD>(this, hud =>
    {
        currencyHud = hud;
        hud.RegisterTotalizer(Currency, this);
    });

    public void Unregister()
    {
        if (currencyHud) currencyHud.UnregisterTotalizer(this);
    }

    public override void SetNewValue(int value, CurrencyTotaliserSource source)
    {
        base.SetNewValue(value, source);
        // Points of the previous season may still arrive, and mustn't be counted.
        Draw(Math.Min(value, userSeasons.SeasonPoints));
    }

    public override void StartCurrencyChange() => SetFilling(true);
    public override void EndCurrencyChange() => SetFilling(false);

    public void SetFilling(bool filling)
    {
        if (IsFillingUpBar == filling) return;
        IsFillingUpBar = filling;
        eventBus.Fire(new PostAudioTrigger(filling ? gameConfig.Audio.SeasonBarFillStart : gameConfig.Audio.SeasonBarFillEnd));
    }

    /// <param name="levelIndexOverride">
    /// The level whose progress the bar shows. If the player has just reached this level, the bar is full.
    /// </param>
    public void Draw(float seasonPoints, int? levelIndexOverride = null)
    {
        DrawnPoints = seasonPoints;
        var level = levelIndexOverride - 1 ?? userSeasons.FindLevelIndexForPoints((int)seasonPoints);
        int from = userSeasons.GetPointsRequiredForIndex(level), length = userSeasons.GetPointsRequiredForIndex(level + 1) - from;
        if (barImg) barImg.FillAmount = length < 1 ? 1 : Math.Clamp((seasonPoints - from) / length, 0, 1);
        UIUtils.TrySetLoc(currentSeasonLevelTxt, level + 1);
        UIUtils.TrySetLoc(seasonLevelTxt, Math.Min(level + 2, userSeasons.MaxLevelIndex + 1));
        if (amountsSign) amountsSign.Active = length > 0;
        UIUtils.TrySetLoc(amountsTxt, length < 1 ? null
            : TamberLang.GetTranslator("case-element-counter-and-required")
                .Bind("counter", Math.Max(0, (int)MathF.Round(seasonPoints) - from)).Bind("required", length));
        Drawn?.Invoke();
    }
}
