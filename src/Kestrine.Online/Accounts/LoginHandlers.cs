using System.Collections;
using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>Decides what becomes of logins that lead to different accounts.</summary>
public interface ILoginMigrationHandler
{
    /// <summary>Decides between the conflicting logins. If onResolveConflict isn't called, the login fails.</summary>
    IEnumerator PromptLoginConflicts(LoginConflict[] loginConflicts, Action<ResolveConflict> onResolveConflict);
    /// <summary>
    /// Called when the player's login was moved to another account. The handler may call startNewAccount to go on with a new account.
    /// </summary>
    IEnumerator MigratedAwayShouldStartNewAccount(Action startNewAccount);
    void HandleMigrationComplete(PermanentMigration migration);
    /// <summary>Called when the server refuses to move logins to another account so soon after the last move.</summary>
    IEnumerator NotifyMigrationOnCooldown(PermanentMigration migration);
}

/// <summary>Decides what becomes of an account that is about to be deleted.</summary>
public interface ILoginDeletionHandler
{
    /// <summary>Either starts a new account, or makes the next login cancel the deletion.</summary>
    IEnumerator HandlePendingDeletion(string clide, Action startNewAccount);
    bool revokeDeletion { get; }
    /// <summary>Called after a successful login. Must reset <see cref="revokeDeletion"/>, which only applies to one login.</summary>
    void OnLoggedIn() { }
}

/// <summary>How to resolve a login conflict: move all logins to the account of one of them, or sign out of some.</summary>
public sealed record ResolveConflict
{
    public LoginBy LoginBy { get; private init; }
    public bool SignOutOfCloudLogins { get; private init; }
    public LoginBy[]? SignOutOf { get; private init; }

    public static ResolveConflict MigrateTo(LoginBy loginBy) => new() { LoginBy = loginBy };
    public static ResolveConflict SignOut(LoginBy[] logins) => new() { SignOutOf = logins };
    public static ResolveConflict SignOutOfCloud() => new() { SignOutOfCloudLogins = true };
}

/// <summary>A permanent move of all logins to the account of one of them. The next login attempt requests it from the server.</summary>
public sealed class PermanentMigration
{
    public LoginBy migrateTo;
    public string? loginId, loginClide, otherClide;

    public bool IsMigrationPending => migrateTo != LoginBy.UNKNOWN && !string.IsNullOrEmpty(loginId);

    public void Set(LoginBy loginBy, string id, string? clide, string? other)
    {
        migrateTo = loginBy;
        loginId = id;
        loginClide = clide;
        otherClide = other;
        Logger.InfoCh("comms", ToString());
    }

    public void Clear()
    {
        migrateTo = LoginBy.UNKNOWN;
        loginId = null;
        loginClide = null;
        otherClide = null;
        Logger.InfoCh("comms", ToString());
    }

    public override string ToString() => IsMigrationPending ? $"Migrating To {migrateTo} {otherClide} from {loginClide}" : "Not Migrating";
}
