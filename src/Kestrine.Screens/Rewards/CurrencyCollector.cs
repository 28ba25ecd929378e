using System.Collections;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Rewards;

/// <summary>Shows currencies flying to the currency bar when they are earned, and away from it when they are spent.</summary>
public sealed class CurrencyCollector
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly FlyingCurrencies flyingCurrencies = null!;
    [Inject] readonly EventBus eventBus = null!;

    /// <summary>Shows new currencies flying to the currency bar. The routine ends as soon as they have started.</summary>
    /// <param name="currencySourceTransform">
    /// The place from which the currencies fly. If null, the open screen's place for this is used, or the middle of the screen.
    /// </param>
    /// <param name="onComplete">Called once for each step.</param>
    public IEnumerator CollectCurrencies(
        UIRect? currencySourceTransform, IReadOnlyList<CurrencyTransactionStep> currencyTransactionSteps, Action? onComplete = null) =>
        Fly(currencySourceTransform, currencyTransactionSteps, onComplete, isSpent: false);

    IEnumerator Fly(
        UIRect? currencySourceTransform, IReadOnlyList<CurrencyTransactionStep> currencyTransactionSteps, Action? onComplete, bool isSpent)
    {
        if (currencyTransactionSteps.Count == 0) yield break;
        if (!currencySourceTransform)
            currencySourceTransform = gameCanvas.Screens.Where(static screen => screen && screen.State == ScreenState.Active)
                .OfType<ICurrencySource>().FirstOrDefault()?.CurrencyCollectTransform;
        CurrencyHUD? bar = null;
        yield return screenManager.GetScreen<CurrencyHUD>(screen => bar = screen);
        foreach (var step in currencyTransactionSteps)
            if (!bar) onComplete?.Invoke();
            else if (isSpent) bar.UpdateCurrency(step, currencySourceTransform, onComplete: onComplete, lockInteractions: true);
            // The bar shows the new amount even if there is no place from which the currency can fly.
            else bar.UpdateCurrency(step, currencySourceTransform, to: null, onSingleElementComplete: null, onComplete);
    }

    /// <summary>
    /// Waits until all currencies have reached the bar, before a dialog covers it. The input is locked meanwhile. Otherwise the player
    /// could start a song, and the dialog would open during the play.
    /// </summary>
    public IEnumerator WaitUntilLanded()
    {
        if (!flyingCurrencies.AnimatingCurrencies) yield break;
        using var inputLock = eventBus.LockInteraction("WaitUntilLanded");
        while (flyingCurrencies.AnimatingCurrencies) yield return null;
    }

    public IEnumerator SpendCurrencies(
        UIRect? currencySourceTransform, IReadOnlyList<CurrencyTransactionStep> currencyTransactionSteps, bool waitUntilComplete)
    {
        var ended = 0;
        yield return Fly(currencySourceTransform, currencyTransactionSteps, () => ended++, isSpent: true);
        while (waitUntilComplete && ended < currencyTransactionSteps.Count) yield return null;
    }
}
