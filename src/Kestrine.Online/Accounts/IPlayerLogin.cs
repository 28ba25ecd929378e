using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>What the player decides before they are logged in.</summary>
public interface IPlayerLogin
{
    /// <summary>Lets them choose how to log in, and tells the picker.</summary>
    void Show(LoginPicker loginPicker);
    /// <summary>Their logins lead to different accounts.</summary>
    /// <param name="picked">Gets the one that they keep.</param>
    void ShowConflicts(LoginConflict[] conflicts, Action<LoginBy> picked);
}
