using System.Collections;
using Kestrine.Game.UI.Animation.Chains;

namespace Kestrine.Game.Widgets.Currencies;

public readonly record struct SetCurrencyHUDVisibility(bool Visible);

/// <summary>
/// The bar above the menus that shows the player's currencies, without gains that the player hasn't seen yet. Rewards fly into the bar,
/// which counts up when they arrive. Screens can register their own counters here, which then count up, too.
/// </summary>
public sealed class CurrencyHUD : UIScreen, IIgnoresBackButton
{
    /// <summary>The most stars that fly at the same time.</summary>
    const int MaxStarElements = 50;
    const float SecondsToAppear = 0.25f;

    [Inject] readonly Profile profile = null!;
    [Inject] readonly FlyingCurrencies flyingCurrencies = null!;

    [Authored] CurrencyTotalizerElement[] currencyTotalizerElements = [];
    [Authored] UIRect? fallbackCurrencyAnimateFromPoint = null;
    [Authored] FlowMotion? ShowAnimation = null;
    [Authored] FlowMotion? HideAnimation = null;
    /// <summary>The step with which other screens' sequences show the currency bar.</summary>
    [Authored] public CoroutineChainStep? ShowAnimationStep = null;

    readonly Dictionary<uint, CurrencyUpdater> currencyUpdatersByCurrencyId = [];
    int currencyAnimationCount;
    bool visible = true;

    public Dictionary<CurrencyDefinition, List<CurrencyTotalizerElement>> CurrencyTotalizerElements { get; } = [];
    public UserCurrencies Currencies => profile.Currencies;
    public bool IsVisible => visible;
    public bool AnimatingCurrency => currencyAnimationCount > 0;

    [Inject]
    void Listen()
    {
        eventBus.AddListener<SetCurrencyHUDVisibility>(request => SetVisible(request.Visible, false), Object);
        RegisterTotalizers(currencyTotalizerElements);
        MotionPair.Connect(ShowAnimationStep, ShowAnimation, HideAnimation);
    }

    protected override void OnDestroyed() => CurrencyTotalizerElements.Clear();

    protected override IEnumerator TransitionIn()
    {
        foreach (var counter in currencyTotalizerElements) UpdateCurrencyToLastSeenValue(counter.Currency);
        yield break;
    }

    /// <summary>Only triggers tutorials. Unlike the base class, this doesn't hide the bar: <see cref="SetVisible"/> hides it.</summary>
    protected override void OnTransitionOutComplete() => TryTriggerFtue(FtueTriggerEventType.OnTriggerableLeft);

    public void SetVisible(bool visible, bool instant)
    {
        if (this.visible == visible) return;
        this.visible = visible;
        if (visible) MotionPair.Play(ShowAnimation, HideAnimation, instant);
        else MotionPair.Play(HideAnimation, ShowAnimation, instant);
    }

    /// <summary>Shows the currency bar if it is hidden, and waits until it has appeared.</summary>
    public IEnumerator BringIn()
    {
        if (visible) yield break;
        SetVisible(true, instant: false);
        yield return new WaitSeconds(SecondsToAppear);
    }

    /// <summary>Marks the currency bar as visible. Called by screens that play <see cref="ShowAnimationStep"/>.</summary>
    public void MarkAsTransitionedIn() => visible = true;

    // Counters

    public void RegisterTotalizers(IEnumerable<CurrencyTotalizerElement>? counters)
    {
        foreach (var counter in counters ?? [])
            if (counter) RegisterTotalizer(counter.Currency, counter);
    }

    public void UnregisterTotalizers(IEnumerable<CurrencyTotalizerElement>? counters)
    {
        foreach (var counter in counters ?? []) UnregisterTotalizer(counter);
    }

    public void RegisterTotalizer(CurrencyDefinition? currency, CurrencyTotalizerElement? counter)
    {
        if (currency == null || !counter) return;
        if (!CurrencyTotalizerElements.TryGetValue(currency, out var counters)) CurrencyTotalizerElements[currency] = counters = [];
        if (!counters.Contains(counter)) counters.Add(counter);
        UpdateCurrencyToLastSeenValue(currency);
    }

    public void UnregisterTotalizer(CurrencyTotalizerElement? counter)
    {
        if (!counter || counter.Currency is not { } currency || !CurrencyTotalizerElements.TryGetValue(currency, out var counters)) return;
        counters.Remove(counter);
        if (counters.Count == 0) CurrencyTotalizerElements.Remove(currency);
    }

    public CurrencyTotalizerElement? GetFirstTotalizerElement(CurrencyDefinition? currency) => GetCounters(currency).FirstOrDefault();
    /// <summary>
    /// Returns the counter that rewards fly to: the one registered last, since it belongs to the topmost screen. Counters of closing
    /// screens are skipped, since they would be gone when the rewards arrive.
    /// </summary>
    public CurrencyTotalizerElement? GetAnimateToTotalizer(CurrencyDefinition? currency) => GetCounters(currency).LastOrDefault(
        static counter => counter && counter.GetInParents<UIScreen>() is not { State: ScreenState.TransitioningOut });
    public Image? GetTotalizerIcon(CurrencyDefinition? currency) =>
        GetAnimateToTotalizer(currency) is { } counter && counter ? counter.Icon : null;
    public UIRect? GetTotalizerIconTransform(CurrencyDefinition? currency) =>
        GetAnimateToTotalizer(currency) is { } counter && counter ? counter.IconTransform : null;

    IReadOnlyList<CurrencyTotalizerElement> GetCounters(CurrencyDefinition? currency) =>
        currency != null && CurrencyTotalizerElements.TryGetValue(currency, out var counters) ? counters : [];

    public void UpdateCurrenciesToLastSeenValue(IEnumerable<CurrencyDefinition> currencies)
    {
        foreach (var currency in currencies) UpdateCurrencyToLastSeenValue(currency);
    }

    public void UpdateCurrencyToLastSeenValue(CurrencyDefinition? currency) =>
        Show(currency, Currencies.GetLastSeenValue(currency), CurrencyTotaliserSource.FromCode);

    public void UpdateCurrencyToCurrent(CurrencyDefinition? currency) =>
        Show(currency, Currencies.GetActualValue(currency), CurrencyTotaliserSource.FromCode);

    void Show(CurrencyDefinition? currency, int value, CurrencyTotaliserSource source)
    {
        GetCounters(currency).Show(value, source);
        if (currency != null && currencyUpdatersByCurrencyId.TryGetValue(currency.id, out var updater)) updater.GoOnFrom(value);
    }

    // Counting up

    /// <param name="from">Where the reward was won. Null for the template's fallback position.</param>
    /// <param name="onSingleElementComplete">
    /// Called as each icon lands, with its number, from 1, and the share of all icons that have landed.
    /// </param>
    /// <param name="onComplete">Called in any case, even if there is nothing to fly.</param>
    /// <param name="fixedAmount">The gain counts as at least this much, so that something flies.</param>
    public void UpdateCurrency(
        CurrencyTransactionStep? step, UIRect? from = null, Action<int, float>? onSingleElementComplete = null, Action? onComplete = null,
        int fixedAmount = -1,
        bool lockInteractions = false)
    {
        if (!from) from = fallbackCurrencyAnimateFromPoint;
        if (!from && GetCounters(step?.Currency).Count > 0)
        {
            Logger.Warn(
                "Currency hud tried to update currency but there was no 'from' position - maybe a missing UI element. Skipping to end.");
            onComplete?.Invoke();
            return;
        }
        UpdateCurrency(step, from, null, onSingleElementComplete, onComplete, fixedAmount, lockInteractions);
    }

    /// <param name="to">Null for the currency's counter.</param>
    public void UpdateCurrency(
        CurrencyTransactionStep? step, UIRect? from, UIRect? to, Action<int, float>? onSingleElementComplete, Action? onComplete,
        int fixedAmount = -1,
        bool lockInteractions = false)
    {
        var counters = GetCounters(step?.Currency);
        if (counters.Count == 0 || step?.Currency is not { } currency)
        {
            onComplete?.Invoke();
            return;
        }

        var change = Math.Max(step.AmountAfter - step.AmountBefore, fixedAmount);
        if (!from) from = fallbackCurrencyAnimateFromPoint;
        if (!to) to = GetTotalizerIconTransform(currency);
        if (change <= 0 || !from || !to || ChoosePile(currency, step.AmountGained) is not { } pile)
        {
            if (change <= 0) Show(currency, Currencies.GetSeenValueAfter(step), CurrencyTotaliserSource.FromAnimation);
            else counters.Show(step.AmountAfter, CurrencyTotaliserSource.FromAnimation);
            onComplete?.Invoke();
            return;
        }

        if (!currencyUpdatersByCurrencyId.TryGetValue(currency.id, out var updater))
            currencyUpdatersByCurrencyId[currency.id] = updater = new([.. counters]);
        if (!updater.AddTransactionStep(step))
        {
            // The icons for this gain are flying already.
            onComplete?.Invoke();
            return;
        }

        currencyAnimationCount++;
        flyingCurrencies.AnimateCurrency(new()
        {
            FlyingCurrencyDefinition = pile, Source = from, Destination = to, LockInteractions = lockInteractions,
            ElementCountOverride = currency == gameConfig!.CommonCurrencies.StarsCurrency
                ? Math.Min(step.AmountGained, MaxStarElements) : 0,
            OnElementFlightEnded = (number, fraction) =>
            {
                updater.UpdateTransactionStep(step, fraction);
                onSingleElementComplete?.Invoke(number, fraction);
            },
            OnComplete = () =>
            {
                currencyAnimationCount--;
                updater.CompleteTransactionStep(step);
                if (updater.IsComplete && currencyUpdatersByCurrencyId.GetValueOrDefault(currency.id) == updater)
                    currencyUpdatersByCurrencyId.Remove(currency.id);
                onComplete?.Invoke();
            },
        });
    }

    /// <summary>
    /// Returns the small, medium or large group of flying icons, depending on the gain. If the currency lacks that group, another one is
    /// returned.
    /// </summary>
    public static FlyingCurrencyDefinition? ChoosePile(CurrencyDefinition currency, int gained)
    {
        var pile = currency.flyingCurrenciesSmallPile;
        if (pile == null || gained > currency.flyingCurrenciesSmallCount) pile = currency.flyingCurrenciesMediumPile ?? pile;
        if (pile == null || gained > currency.flyingCurrenciesMediumCount) pile = currency.flyingCurrenciesLargePile ?? pile;
        return pile;
    }
}

static class CounterExtensions
{
    public static void Show(this IReadOnlyList<CurrencyTotalizerElement> counters, int value, CurrencyTotaliserSource source)
    {
        foreach (var counter in counters)
            if (counter) counter.SetNewValue(value, source);
    }
}
