/*
 * Works on one active currency, which the drop-down changes. The buttons send the same cheat with
 * a positive amount to give or a negative one to take, and Refresh then draws the balance again.
 * OnUpdate catches changes from elsewhere by comparing the balance with the number last drawn.
 */
namespace Kestrine.Workshop.Overlay;

/// <summary>Shows the player's balance of a currency, and gives more of it.</summary>
public sealed class QAOverlayCurrencyElement : QAOverlayElement
{
    static readonly int[] amounts = [1, 10, 100, 1000, 10_000, 100_000];

    [Inject] readonly UserCurrencies userCurrencies = null!;

    CurrencyDefinition[] currencies = [];
    CurrencyDefinition activeCurrency = null!;
    TamberText balance = null!;
    UIButton resetButton = null!;
    /// <summary>
    /// The balance last drawn. Only Refresh sets it, so the text is rebuilt only when the number
    /// differs.
    /// </summary>
    int shown;

    protected override void Setup(ToolList controls)
    {
        currencies = [.. gameConfig.Currencies.Where(static currency => !currency.deprecated)];
        // Needs at least one currency that isn't deprecated; an empty array would throw here.
        activeCurrency = currencies[0];

        controls.DropDown([.. currencies.Select(static currency => currency.idLabel)], index =>
        {
            activeCurrency = currencies[index];
            Refresh();
        });

        balance = controls.Status();
        // Makes two rows: 1, 10, 100 and 1000, 10,000, 100,000.
        foreach (var three in amounts.Chunk(3))
        {
            var row = controls.Row();
            foreach (var amount in three) row.Button($"+{amount}", () => Give(amount));
        }

        resetButton = controls.Button("Take all of it", TakeAll);
        controls.Button("All currencies", () => screenManager.RequestDialog<CheatCurrenciesScreen>(static screen => screen.Setup()));
    }

    /// <summary>Polls the balance, since other panels and the game itself change it, too.</summary>
    protected override void OnUpdate()
    {
        if (userCurrencies.GetActualValue(activeCurrency) != shown) Refresh();
    }

    protected override void Refresh()
    {
        shown = userCurrencies.GetActualValue(activeCurrency);
        balance.SetLocalisedText($"{activeCurrency.idLabel}: {shown}");
        var common = gameConfig.CommonCurrencies;
        // Only these currencies can be taken away. Without event settings, the last comparison is
        // with null and fails.
        resetButton.Interactable = activeCurrency == common.HardCurrency || activeCurrency == common.LeaderboardEventTokenCurrency
            || activeCurrency == gameConfig.LiveOpsTotaliserEventSettings?.boostersCurrency;
    }

    void Give(int amount)
    {
        Cheat(CheatType.Currency, amount, longValue1: activeCurrency.id);
        Refresh();
    }

    void TakeAll()
    {
        // Sends the negated balance: 250 owned becomes -250, which leaves 0.
        if (userCurrencies.GetActualValue(activeCurrency) is > 0 and var owned)
            Cheat(CheatType.Currency, -owned, longValue1: activeCurrency.id);
        else cheats.Say("There is nothing to take.");
        Refresh();
    }
}
