using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>Asks the player for the decisions that a login needs.</summary>
public interface IPlayerLogin
{
    /// <summary>Lets the player choose how to log in, and passes the choice to the picker.</summary>
    void Show(LoginPicker loginPicker);
    /// <summary>Lets the player choose an account when their logins lead to different ones.</summary>
    /// <param name="picked">Called with the login whose account the player keeps.</param>
    void ShowConflicts(LoginConflict[] conflicts, Action<LoginBy> picked);
}
