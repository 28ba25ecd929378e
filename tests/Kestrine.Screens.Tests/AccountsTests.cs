/*
 * Sends the event that deletes an account to a server and checks two endings: the player takes the
 * deletion back, or the server is gone. Both tests go through a change of session, so they keep
 * the old container and let AwaitSessionAfter point Session to the new one.
 */
using Kestrine.Game.Social;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Shell;

namespace Kestrine.Screens.Tests;

/// <summary>Deleting the account on the server, and what may go wrong with it.</summary>
public sealed class AccountsTests : PeerTest
{
    static DiContainer App => Quillon.Hosting.Contexts.AppContext.Instance.Container;
    /// <summary>
    /// Looked up anew on each read, since popups come and go while a test waits. Null if no living
    /// popup can be closed.
    /// </summary>
    static PopupScreen? Popup =>
        App.Resolve<GameCanvas>()!.Screens.OfType<PopupScreen>().FirstOrDefault(static screen => screen && screen.CanClose());
    string Me => Session.Resolve<SocialPlayers>()!.User.Clide;

    void AwaitSessionAfter(DiContainer before)
    {
        Until(() => SessionContext.Current is { } current && current && current.Container != before);
        Session = SessionContext.Current!.Container;
    }

    [Fact]
    public void An_account_pending_deletion_can_be_kept()
    {
        // Me reads from Session, so it has to be stored before the session is replaced.
        var (before, me) = (Session, Me);
        Dispatch(new DeleteAccount_Event());
        Until(static () => Popup is { } popup && popup.GetInChildren<AccountPendingDeletionErrorComponent>());
        Press("Keep");
        Press("Yes");
        AwaitSessionAfter(before);
        Assert.Equal(me, Me);
        Assert.False(App.Resolve<LoginDeletionHandler>()!.revokeDeletion);
    }

    static void Press(string name)
    {
        // Set inside the condition, so the button that is tapped is the one that passed the
        // checks.
        UIButton? button = null;
        Until(() => Popup is { } popup && popup
            && (button = popup.GetAllInChildren<UIButton>()
                .FirstOrDefault(one => one.Object.Name == name && one is { IsActiveAndEnabled: true, FullyInteractable: true })) != null);
        button!.OnTapped();
    }

    [Fact]
    public void An_error_says_that_the_account_was_not_deleted_if_the_server_does_not_answer()
    {
        // The new time limits only apply from the next session on.
        Config.GameConfig.Config.RpcServicesConfig!.NetConfig = new() { responseTimeoutMsecs = 2000, retryTimeoutMsecs = 8000 };
        var before = Session;
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        AwaitSessionAfter(before);
        Peer.Kill();
        Dispatch(new DeleteAccount_Event());
        var errors = App.Resolve<ErrorHandling>()!;
        LumoraErrorIncident? told = null;
        // Keeps the first incident that was seen, even if the queue changes afterwards.
        Until(() => (told ??= errors.QueuedIncident) != null);
        Assert.Equal(Lang.Tran("delete-account-failed"), told!.LocalizedMessage);
    }
}
