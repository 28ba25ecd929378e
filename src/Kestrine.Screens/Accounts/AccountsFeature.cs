/*
 * Registers the account services, commands and dialogs by the scope in which they are needed: app,
 * session or frontend. The assembly attribute announces the feature.
 */
using Kestrine.Online.Accounts;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Elements;

[assembly: Feature<AccountsFeature>]

namespace Kestrine.Screens.Accounts;

/// <summary>Signing in to the player's account, deleting it, and restoring it.</summary>
public sealed class AccountsFeature : Feature
{
    public override void BindApp(DiVantorContainer container)
    {
        // Bound under the class too, because the deletion popup and DeleteAccount_Command inject
        // the class, not the interface.
        container.Bind<ILoginDeletionHandler>().And<LoginDeletionHandler>().From<LoginDeletionHandler>().Lazy();
        // Must outlive a session: AccountChange compares the account stored by an earlier session
        // with the current one.
        container.Bind<AppPreviousSessionData>();
        container.Bind<IPlayerLogin>().From<PlayerLogin>().Lazy();
        // Belongs to the app because its command also restarts the game when no session exists.
        container.BindCommand<Signal<RestartForHYIDChange_Event>, RestartForHYIDChange_Command, RestartForHYIDChange_Event>();
    }

    public override void BindSession(DiVantorContainer container)
    {
        container.BindCommand<Signal<DeleteAccount_Event>, DeleteAccount_Command, DeleteAccount_Event>();
        container.Bind<AccountChange>().Lazy();
    }

    public override void BindFrontend(DiVantorContainer container) => container.Bind<AccountServiceWindow>();

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<RequestAccountDeletionDialog>(templates.DeleteAccountDialog, ScreenPersistenceType.NeverPersist);
        screens.AddDialog<UseFacebookProfilePictureDialog>(
            templates.UseFacebookProfilePictureDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
    }
}
