using System.Collections;
using Kestrine.Online.Accounts;
using ErrorCodes = Kestrine.Rules.Execution.ErrorCodes;

namespace Kestrine.Screens.Accounts;

/// <summary>Tells the player that their account is about to be deleted, and has the next login bring it back if they want that.</summary>
public sealed class LoginDeletionHandler(IErrorHandling errors) : ILoginDeletionHandler
{
    public const string PENDING_DELETION_CLIDE_KEY = "AccountPendingDeletionClideKey";

    bool userChosenOption;

    public bool revokeDeletion { get; private set; }

    /// <summary>Waits for the player's choice. It ends this session's start, and determines how the next one logs in.</summary>
    public IEnumerator HandlePendingDeletion(string clide, Action startNewAccount)
    {
        ClearRevokeDeletion();
        Prefs.SetString(PENDING_DELETION_CLIDE_KEY, clide);
        errors.Throw(new LumoraErrorIncident(ErrorCodes.AccountPendingDeletion));
        while (!userChosenOption) yield return null;
    }

    public void RevokeDeletion() => userChosenOption = revokeDeletion = true;
    public void ClearRevokeDeletion() => userChosenOption = revokeDeletion = false;

    /// <summary>
    /// Forgets the player's choice to keep the account, which would also cancel a deletion that was asked for later, on another machine.
    /// </summary>
    public void OnLoggedIn() => ClearRevokeDeletion();
}
