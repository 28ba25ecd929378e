using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>
/// Shows stars as a number, as a row, or both. They are either all stars of the player, updated with the currency bar, or the stars of a
/// grade.
/// </summary>
public sealed class TotalStarsElement : UIElement
{
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] UIRect? medalFlyDestination = null;
    [Authored] CurrencyTotalizerElement? currencyTotalizer = null;
    [Authored] StarElements? filledStarsElement = null;
    /// <summary>Whether stars that the player gains fly to this element.</summary>
    [Authored] bool autoRegisterWithCurrencyHud = false;

    CurrencyHUD? currencyHud;

    public UIRect? GetMedalFlyDestinationRect() => medalFlyDestination;

    [Inject]
    void OnInject()
    {
        if (!currencyTotalizer || userCurrencies.StarCurrencyDefinition is not { } stars) return;
        if (autoRegisterWithCurrencyHud) currencyTotalizer.InitialiseCurrency(stars);
        else currencyTotalizer.Populate(stars, 0);
    }

    protected override void OnStarted()
    {
        if (autoRegisterWithCurrencyHud && currencyTotalizer) screenManager.UseScreen<CurrencyHUD>(this, hud =>
        {
            // The element may have been set to a fixed number by now.
            if (!autoRegisterWithCurrencyHud) return;
            currencyHud = hud;
            hud.RegisterTotalizer(currencyTotalizer.Currency, currencyTotalizer);
        });
    }

    protected override void OnDestroyed() => Unregister();

    void Unregister()
    {
        if (currencyHud) currencyHud.UnregisterTotalizer(currencyTotalizer);
    }

    /// <summary>Shows a fixed number from now on, whatever the player gains.</summary>
    public void Setup(int stars)
    {
        autoRegisterWithCurrencyHud = false;
        Unregister();
        Show(stars);
    }

    public void Setup(Grade? grade)
    {
        if (grade != null) Show(grade.starsForAchievingGrade);
    }

    /// <summary>Shows all stars of the player, except for new ones that the player hasn't seen yet.</summary>
    public void UpdateValue() => Show(userCurrencies.GetLastSeenValue(userCurrencies.StarCurrencyDefinition));

    void Show(int stars)
    {
        if (currencyTotalizer && userCurrencies.StarCurrencyDefinition is { } currency) currencyTotalizer.Populate(currency, stars);
        if (filledStarsElement) filledStarsElement.Setup(stars);
    }
}
