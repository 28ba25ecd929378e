using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Season;

/// <summary>The way from one level of the season to the next. Points that fly in fill it.</summary>
public sealed class SeasonLevelProgressBar : CurrencyTotalizerElement
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Signal<Season_LeveledUpEvent> leveledUp = null!;

    [Authored] Image? barImg = null;
    [Authored] TamberText? currentSeasonLevelTxt = null, seasonLevelTxt = null, amountsTxt = null;
    /// <summary>The background of the amounts, if it is hidden together with them.</summary>
    [Authored] SceneObject? amountsSign = null;
    /// <summary>Whether points fly to this bar by themselves. Otherwise a screen draws it.</summary>
    [Authored] bool autoRegisterTotalizer = false;

    CurrencyHUD? currencyHud;

    public bool CountsByItself => autoRegisterTotalizer;
    public bool IsFillingUpBar { get; private set; }
    public float? FillPercent => barImg ? barImg.FillAmount : null;
    public float? DrawnPoints { get; private set; }

    /// <summary>The bar has been drawn with other points.</summary>
    public event Action? Drawn;

    public override CurrencyDefinition? Currency => userSeasons?.SeasonPointsCurrency;

    protected override void OnStarted()
    {
        // A screen that counts up from the player's last progress has drawn the bar by now.
        if (DrawnPoints == null) base.OnStarted();
        if (!autoRegisterTotalizer) return;
        Register();
        // Points that were bought don't come flying.
        leveledUp.Add(change =>
        {
            if (change.UsedGems) SetNewValue(userSeasons.SeasonPoints, CurrencyTotaliserSource.FromCode);
        }, this);
    }

    protected override void OnDestroyed() => Unregister();

    /// <summary>From now on, points fly here.</summary>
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
        // Points of the last season may still come flying.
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

    /// <param name="levelIndexOverride">The level that the bar leads to, also when the points have reached it: then it is full.</param>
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
