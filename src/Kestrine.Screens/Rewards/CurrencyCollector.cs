using System.Collections;

namespace Kestrine.Screens.Rewards;

/// <summary>Lets currencies fly between something on the screen and the bar that counts them.</summary>
public sealed class CurrencyCollector
{
    /// <summary>Ends as soon as they fly.</summary>
    /// <param name="onComplete">Called once for each step.</param>
    public IEnumerator CollectCurrencies(UIRect? currencySourceTransform, IReadOnlyList<CurrencyTransactionStep> currencyTransactionSteps, Action? onComplete = null)
    {
        // empty yet
        foreach (var _ in currencyTransactionSteps) onComplete?.Invoke();
        yield break;
    }

    public IEnumerator SpendCurrencies(UIRect? currencySourceTransform, IReadOnlyList<CurrencyTransactionStep> currencyTransactionSteps, bool waitUntilComplete)
    {
        // empty yet
        yield break;
    }
}
