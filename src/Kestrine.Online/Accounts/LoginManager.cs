using System.Collections;

namespace Kestrine.Online.Accounts;

/// <summary>Sets up the authenticator that logs the player in, and lets screens sign out, change the login or delete the account.</summary>
public sealed class LoginManager : ILoginManager
{
    readonly Action? restart;

    /// <param name="restart">Restarts the game, for example after the player has switched to another account.</param>
    public LoginManager(
        UserService userService, ILoginMigrationHandler? migrationHandler, ILoginDeletionHandler? deletionHandler, Action? restart,
        string environmentAuthToken)
    {
        UserService = userService;
        this.restart = restart;
        userService.Parent.Authenticator = new Authenticator(
            userService, migrationHandler, deletionHandler ?? new SimpleDeletionHandler(), environmentAuthToken);
    }

    public UserService UserService { get; }

    public void SignOut(Func<AuthProvider, bool> shouldSignOut)
    {
        if (UserService.Parent.Login?.AuthConfig is not AuthConfig config) return;
        foreach (var provider in config.Providers.Where(shouldSignOut)) provider.SignOut();
    }

    public void OnIdentityChanged() => restart?.Invoke();

    public void ShowPlayerLogin()
    {
        LoginPrefs.ShowPlayerLogin = true;
        restart?.Invoke();
    }

    public IEnumerator RequestDeletion(RequestAccountDeletionCommand command) => UserService.ExecuteTask(command);
}
