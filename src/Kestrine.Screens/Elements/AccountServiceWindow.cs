using Kestrine.Online.SignIn;
using System.Collections;

namespace Kestrine.Screens.Elements;

/// <summary>Opens the account service's window, and tells the caller whether the player has signed in.</summary>
public sealed class AccountServiceWindow : IDiDestroyedHandler
{
    const string Channel = "HYID";

    [Inject(Optional = true)] readonly QuillSocialHYID? hyid = null;
    [Inject] readonly Signal<RestartForHYIDChange_Event> restarting = null!;

    bool isRestartingDueToHYIDLogin;

    [Inject]
    void Listen(IDiDestroyer destroyer)
    {
        destroyer.AddDestroyable(this);
        restarting.Add(OnRestarting);
    }

    public void OnDiDestroyed() => restarting.Remove(OnRestarting);

    void OnRestarting(RestartForHYIDChange_Event change)
    {
        Logger.LogCh(Channel, "Received the restart event due to HYID sign in.");
        isRestartingDueToHYIDLogin = true;
    }

    /// <param name="closed">
    /// Called when the window has closed, with whether the player is signed in. Not called if signing in restarts the game.
    /// </param>
    public IEnumerator Open(Action<bool>? closed)
    {
        isRestartingDueToHYIDLogin = false;
        if (hyid is null)
        {
            closed?.Invoke(false);
            yield break;
        }
        hyid.OpenWindow("");
        while (hyid.IsWindowOpen) yield return new WaitSeconds(HYIDButton.Interval);
        var isSignedIn = hyid.LocalUser is not null;
        Logger.LogCh(Channel, "HYID window now closed. now signed in: ", isSignedIn ? "SIGNED IN." : "not signed in.",
            ", isRestartingDueToHYIDLogin:", isRestartingDueToHYIDLogin);
        if (!isRestartingDueToHYIDLogin) closed?.Invoke(isSignedIn);
    }
}
