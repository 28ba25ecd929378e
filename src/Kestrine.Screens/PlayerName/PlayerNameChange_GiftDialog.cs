namespace Kestrine.Screens.PlayerName;

/// <summary>Tells the player that they got a free name change.</summary>
public sealed class PlayerNameChange_GiftDialog : UIDialog
{
    [Inject] readonly PlayerNameChangeScreenController playerNameChangeScreenController = null!;

    [Authored] UIButton claimButton = null!, closeButton = null!;

    Action? onClaim;

    /// <param name="onClaim">Called instead of opening the dialog for the new name.</param>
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
        // Not run by this dialog, since it continues after the dialog has closed.
        if (onClaim == null) coroutineRunner.StartCoroutine(playerNameChangeScreenController.ShowCoroutine());
        else onClaim();
        Close();
    }

    protected override void OnTransitionOutComplete()
    {
        // Reset however the dialog was left, since a promotion opens it without calling Setup.
        onClaim = null;
        base.OnTransitionOutComplete();
    }
}
