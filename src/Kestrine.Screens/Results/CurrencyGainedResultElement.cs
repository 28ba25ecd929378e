namespace Kestrine.Screens.Results;

/// <summary>What a play has earned of one currency; hidden when that is nothing.</summary>
public sealed class CurrencyGainedResultElement : UIElement
{
    [Authored] uint currency = 0;
    [Authored] TamberText amountLabel = null!;

    public void Setup(GameResultPlayerData result)
    {
        var amount = result.GetAmountGained(currency);
        Object.Active = amount > 0;
        amountLabel.SetLoc(TamberLang.GetTranslator("reward-gained").Bind("amount", amount));
    }
}
