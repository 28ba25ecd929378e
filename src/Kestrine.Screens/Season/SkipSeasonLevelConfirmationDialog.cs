namespace Kestrine.Screens.Season;

/// <summary>Asks before gems are spent on the next level.</summary>
public sealed class SkipSeasonLevelConfirmationDialog : UIDialog
{
    [Authored] UIButtonText confirmButton = null!;
    [Authored] UIButton[] closeButtons = [];

    Action? onConfirm;

    [Inject]
    void Listen()
    {
        confirmButton.AddListener(() => onConfirm?.Invoke());
        AddExits(closeButtons);
    }

    public void Setup(CurrencyAmountTO cost, Action onConfirm)
    {
        this.onConfirm = onConfirm;
        confirmButton.SetCurrency(cost.currency);
        confirmButton.SetLoc(cost.amount);
    }
}
