using System.Collections;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Rewards;

/// <summary>Lets currencies fly between something on the screen and the bar that counts them.</summary>
public sealed class CurrencyCollector
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly FlyingCurrencies flyingCurrencies = null!;
    [Inject] readonly EventBus eventBus = null!;

    /// <summary>Lets currencies fly to the bar. Ends as soon as they are on their way.</summary>
    /// <param name="currencySourceTransform">
    /// Where the currencies fly from. If null, the open screen's own place for them, or the middle of the screen.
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
            // A gain is counted even where it has no place to fly from.
            else bar.UpdateCurrency(step, currencySourceTransform, to: null, onSingleElementComplete: null, onComplete);
    }

    /// <summary>
    /// Waits until all currencies have landed, before a dialog covers the bar. Input is locked meanwhile, otherwise the dialog could appear
    /// in a play.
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
