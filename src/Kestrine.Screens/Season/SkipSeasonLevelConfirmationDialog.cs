namespace Kestrine.Screens.Season;

/// <summary>Asks for a confirmation before the player buys the next level with gems.</summary>
public sealed class SkipSeasonLevelConfirmationDialog : UIDialog
{
    [Inject] readonly UserSeasons userSeasons = null!;

    [Authored] UIButtonText confirmButton = null!;
    [Authored] UIButton[] closeButtons = [];

    Action? onConfirm, onCloseStart;

    [Inject]
    void Listen()
    {
        confirmButton.AddListener(() => onConfirm?.Invoke());
        AddExits(closeButtons);
    }

    /// <param name="onCloseStart">Called when the dialog begins to close, no matter what the player chose.</param>
    public void Setup(CurrencyAmountTO cost, Action onConfirm, Action? onCloseStart = null)
    {
        this.onConfirm = onConfirm;
        this.onCloseStart = onCloseStart;
        confirmButton.ShowPrice(cost.currency, cost.amount);
    }

    public override void Close(Action? onComplete = null)
    {
        onCloseStart?.Invoke();
        base.Close(onComplete);
    }

    /// <summary>Closes the dialog if the season ends while it is open.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && userSeasons.ShouldChangeSeasonNow()) Close();
    }
}
