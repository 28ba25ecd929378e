namespace Kestrine.Screens.PlayerName;

/// <summary>Tells the player that they got a free name change.</summary>
public sealed class PlayerNameChange_GiftDialog : UIDialog
{
    [Inject] readonly PlayerNameChangeScreenController playerNameChangeScreenController = null!;

    [Authored] UIButton claimButton = null!, closeButton = null!;

    Action? onClaim;

    /// <param name="onClaim">Called when the player presses the button, instead of opening the dialog for the new name.</param>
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
        // This dialog can't run the routine itself, since the routine continues after the dialog has closed.
        if (onClaim == null) coroutineRunner.StartCoroutine(playerNameChangeScreenController.ShowCoroutine());
        else onClaim();
        Close();
    }

    protected override void OnTransitionOutComplete()
    {
        // The callback applies only once. Promotions open this dialog without calling Setup, and would otherwise use the old callback.
        onClaim = null;
        base.OnTransitionOutComplete();
    }
}
