using System.Collections;
using Kestrine.Online.Accounts;
using ErrorCodes = Kestrine.Rules.Execution.ErrorCodes;

namespace Kestrine.Screens.Accounts;

/// <summary>Tells the player that their account is about to be deleted, and lets the next login cancel the deletion.</summary>
public sealed class LoginDeletionHandler(IErrorHandling errors) : ILoginDeletionHandler
{
    public const string PENDING_DELETION_CLIDE_KEY = "AccountPendingDeletionClideKey";

    bool userChosenOption;

    public bool revokeDeletion { get; private set; }

    /// <summary>
    /// Shows the message about the pending deletion, and waits until the player chooses to keep the account. The next login cancels the
    /// deletion then.
    /// </summary>
    public IEnumerator HandlePendingDeletion(string clide, Action startNewAccount)
    {
        ClearRevokeDeletion();
        Prefs.SetString(PENDING_DELETION_CLIDE_KEY, clide);
        errors.Throw(new LumoraErrorIncident(ErrorCodes.AccountPendingDeletion));
        while (!userChosenOption) yield return null;
    }

    public void RevokeDeletion()
    {
        userChosenOption = true;
        revokeDeletion = true;
    }

    public void ClearRevokeDeletion()
    {
        userChosenOption = false;
        revokeDeletion = false;
    }

    /// <summary>
    /// Forgets that the player has chosen to keep the account. Otherwise a later login would also cancel a new deletion, which the player
    /// may have requested on another machine.
    /// </summary>
    public void OnLoggedIn() => ClearRevokeDeletion();
}
