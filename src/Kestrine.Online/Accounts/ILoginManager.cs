using System.Collections;

namespace Kestrine.Online.Accounts;

/// <summary>What screens do with logins, once the game has started.</summary>
public interface ILoginManager
{
    UserService UserService { get; }
    void SignOut(Func<AuthProvider, bool> shouldSignOut);
    /// <summary>Another account: the game starts anew.</summary>
    void OnIdentityChanged();
    /// <summary>Starts anew, and lets the player choose how to log in.</summary>
    void ShowPlayerLogin();
    /// <summary>A routine that ends when the server has answered, or can't be reached.</summary>
    /// <param name="command">Says afterwards whether the account will be deleted.</param>
    IEnumerator RequestDeletion(RequestAccountDeletionCommand command);
}
