namespace Kestrine.Screens.PlayerName;

/// <summary>Says that the player got a change of name for nothing. A promotion that gives one names this dialog.</summary>
public sealed class PlayerNameChange_GiftDialog : UIDialog
{
    [Inject] readonly PlayerNameChangeScreenController playerNameChangeScreenController = null!;

    [Authored] UIButton claimButton = null!, closeButton = null!;

    Action? onClaim;

    /// <param name="onClaim">Instead of opening the field.</param>
    public void Setup(Action onClaim) => this.onClaim = onClaim;

    [Inject]
    void Listen()
    {
        AddExits(Claim, claimButton);
        AddExits(closeButton);
    }

    void Claim()
    {
        if (!CanClose()) return;
        // It goes on after the dialog.
        if (onClaim == null) coroutineRunner.StartCoroutine(playerNameChangeScreenController.ShowCoroutine());
        else onClaim();
        Close();
    }

    protected override void OnTransitionOutComplete()
    {
        // However it was left: a promotion opens it without a setup.
        onClaim = null;
        base.OnTransitionOutComplete();
    }
}
