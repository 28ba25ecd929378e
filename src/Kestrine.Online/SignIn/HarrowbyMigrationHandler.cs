using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Accounts;

namespace Kestrine.Online.SignIn;

/// <param name="picked">Called with the login that the player keeps.</param>
public delegate void PickLogin(LoginConflict[] conflicts, Action<LoginBy> picked);

/// <summary>
/// Resolves login conflicts in favour of the account service. If that isn't among the conflicting logins, the player chooses.
/// </summary>
public sealed class HarrowbyMigrationHandler(PickLogin pickLogin) : ILoginMigrationHandler
{
    public IEnumerator PromptLoginConflicts(LoginConflict[] loginConflicts, Action<ResolveConflict> onResolveConflict)
    {
        var picked = LoginBy.UNKNOWN;
        if (Array.Exists(loginConflicts, static conflict => conflict.type == LoginBy.HYID)) picked = LoginBy.HYID;
        else pickLogin(loginConflicts, choice => picked = choice);
        while (picked == LoginBy.UNKNOWN) yield return null;
        LoginBy[] others = [.. loginConflicts.Select(static conflict => conflict.type).Where(type => type != picked)];
        // If the server names only the login that is kept, any other login may conflict with it, so all others are signed out.
        if (others.Length == 0) others = [.. Enum.GetValues<LoginBy>().Where(type => type != picked)];
        onResolveConflict(ResolveConflict.SignOut(others));
    }

    public IEnumerator MigratedAwayShouldStartNewAccount(Action startNewAccount)
    {
        Logger.InfoCh(QuillSocial.LOGCH, "Unexpected to have had the social account migrated");
        startNewAccount();
        yield return null;
    }

    public void HandleMigrationComplete(PermanentMigration migration) { }

    public IEnumerator NotifyMigrationOnCooldown(PermanentMigration migration)
    {
        Logger.InfoCh(QuillSocial.LOGCH, "The migration is on cooldown");
        yield return null;
    }
}
