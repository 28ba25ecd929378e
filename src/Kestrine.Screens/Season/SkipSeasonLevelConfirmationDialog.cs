namespace Kestrine.Screens.Season;

/// <summary>Asks before gems are spent on the next level.</summary>
public sealed class SkipSeasonLevelConfirmationDialog : UIDialog
{
    [Authored] UIButtonText confirmButton = null!;
    [Authored] UIButton[] closeButtons = [];

    Action? onConfirm, onCloseStart;

    [Inject]
    void Listen()
    {
        confirmButton.AddListener(() => onConfirm?.Invoke());
        AddExits(closeButtons);
    }

    /// <param name="onCloseStart">However it goes.</param>
    public void Setup(CurrencyAmountTO cost, Action onConfirm, Action? onCloseStart = null)
    {
        (this.onConfirm, this.onCloseStart) = (onConfirm, onCloseStart);
        confirmButton.ShowPrice(cost.currency, cost.amount);
    }

    public override void Close(Action? onComplete = null)
    {
        onCloseStart?.Invoke();
        base.Close(onComplete);
    }
}
