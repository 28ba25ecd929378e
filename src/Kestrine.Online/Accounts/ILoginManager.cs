using System.Collections;

namespace Kestrine.Online.Accounts;

/// <summary>Gives screens access to the player's logins while the game runs.</summary>
public interface ILoginManager
{
    UserService UserService { get; }
    void SignOut(Func<AuthProvider, bool> shouldSignOut);
    /// <summary>Restarts the game after the player has switched to another account.</summary>
    void OnIdentityChanged();
    /// <summary>Restarts the game, and lets the player choose how to log in.</summary>
    void ShowPlayerLogin();
    /// <summary>Requests the deletion of the account. Ends when the server has answered, or can't be reached.</summary>
    /// <param name="command">Says afterwards whether the account will be deleted.</param>
    IEnumerator RequestDeletion(RequestAccountDeletionCommand command);
}
