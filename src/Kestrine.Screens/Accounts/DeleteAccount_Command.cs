using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Accounts;
using ErrorCodes = Kestrine.Rules.Execution.ErrorCodes;

namespace Kestrine.Screens.Accounts;

/// <summary>Asks the server to delete the player's account. The game restarts only if the server agrees.</summary>
public sealed class DeleteAccount_Command : SignalCommand<DeleteAccount_Event>
{
    const string Lock = "ShowVideoAdCoroutine", Failed = "delete-account-failed";

    [Inject(Optional = true)] readonly ILoginManager? loginManager = null;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly LoginDeletionHandler loginDeletionHandler = null!;
    [Inject] readonly IErrorHandling errors = null!;
    [Inject] readonly Signal<RestartEvent> restart = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popup = null!;

    public override void Execute(DeleteAccount_Event request)
    {
        if (loginManager is not null) coroutineRunner.StartCoroutine(RequestDeletion(loginManager));
    }

    IEnumerator RequestDeletion(ILoginManager logins)
    {
        using var touches = eventBus.LockInteraction(Lock);
        yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
        loginDeletionHandler.ClearRevokeDeletion();

        RequestAccountDeletionCommand command = new()
        {
            // A lost connection ends the session. This error tells the player that the account wasn't deleted.
            OnCancelled = () => errors.Throw(new LumoraErrorIncident(ErrorCodes.CommsDisconnected, Lang.Tran(Failed))),
        };
        yield return logins.RequestDeletion(command);

        if (command.WasSuccess)
        {
            restart.Dispatch(default);
            yield break;
        }
        if (command.WasCancelled) yield break;

        yield return loadingScreenController.HideCoroutine();
        popup.Dispatch(ShowPopupWithButtonsEvent.Apology(Failed));
    }
}

/// <summary>Restarts the game after the player has chosen another way to log in.</summary>
public sealed class RestartForHYIDChange_Command : SignalCommand<RestartForHYIDChange_Event>
{
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly AppContextFeatureFlags featureFlags = null!;
    [Inject] readonly Signal<RestartEvent> restart = null!;

    public override void Execute(RestartForHYIDChange_Event change) => coroutineRunner.StartCoroutine(Restart());

    /// <summary>
    /// Disconnects Facebook, since its friends belong to the previous account, and restarts the game. If CheckFacebookLogoutOnSessionStart
    /// is on, the next session disconnects Facebook instead.
    /// </summary>
    IEnumerator Restart()
    {
        yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
        if (SessionContext.Current is { } session && session && !featureFlags.FeatureFlags.CheckFacebookLogoutOnSessionStart)
        {
            Logger.LogCh("HYID", "Flag CheckFacebookLogoutOnSessionStart is not enabled so disconnect facebook");
            if (session.Container.Resolve<FacebookHandler>() is { IsLoggedIn: true })
            {
                var isDone = false;
                session.Container.Resolve<Signal<DisconnectFacebookEvent>>()!.Dispatch(new(() => isDone = true, SilentMode: true));
                while (!isDone && session) yield return null;
            }
        }
        restart.Dispatch(default);
    }
}
