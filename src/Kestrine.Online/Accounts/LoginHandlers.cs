using System.Collections;
using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>Decides what becomes of logins that lead to different accounts.</summary>
public interface ILoginMigrationHandler
{
    /// <summary>Without a choice, the login fails.</summary>
    IEnumerator PromptLoginConflicts(LoginConflict[] loginConflicts, Action<ResolveConflict> onResolveConflict);
    /// <summary>A login was moved to another account: go on with a new one?</summary>
    IEnumerator MigratedAwayShouldStartNewAccount(Action startNewAccount);
    void HandleMigrationComplete(PermanentMigration migration);
    /// <summary>The account was moved lately, and can't be again so soon.</summary>
    IEnumerator NotifyMigrationOnCooldown(PermanentMigration migration);
}

/// <summary>Decides what becomes of an account that is about to be deleted.</summary>
public interface ILoginDeletionHandler
{
    /// <summary>Either starts a new account, or has the next login take the deletion back.</summary>
    IEnumerator HandlePendingDeletion(string clide, Action startNewAccount);
    bool revokeDeletion { get; }
    /// <summary>A login has succeeded: whatever was decided is done, and isn't to be done again.</summary>
    void OnLoggedIn() { }
}

/// <summary>What to do about a conflict: keep one login, or leave some.</summary>
public sealed record ResolveConflict
{
    public LoginBy LoginBy { get; private init; }
    public bool SignOutOfCloudLogins { get; private init; }
    public LoginBy[]? SignOutOf { get; private init; }

    public static ResolveConflict MigrateTo(LoginBy loginBy) => new() { LoginBy = loginBy };
    public static ResolveConflict SignOut(LoginBy[] logins) => new() { SignOutOf = logins };
    public static ResolveConflict SignOutOfCloud() => new() { SignOutOfCloudLogins = true };
}

/// <summary>The account moves to a login for good, once the next request is granted.</summary>
public sealed class PermanentMigration
{
    public LoginBy migrateTo;
    public string? loginId, loginClide, otherClide;

    public bool IsMigrationPending => migrateTo != LoginBy.UNKNOWN && !string.IsNullOrEmpty(loginId);

    public void Set(LoginBy loginBy, string id, string? clide, string? other)
    {
        (migrateTo, loginId, loginClide, otherClide) = (loginBy, id, clide, other);
        Logger.InfoCh("comms", ToString());
    }

    public void Clear()
    {
        (migrateTo, loginId, loginClide, otherClide) = (LoginBy.UNKNOWN, null, null, null);
        Logger.InfoCh("comms", ToString());
    }

    public override string ToString() => IsMigrationPending ? $"Migrating To {migrateTo} {otherClide} from {loginClide}" : "Not Migrating";
}
