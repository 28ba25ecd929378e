using System.Collections;
using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>Resolves conflicts without asking the player: it keeps the login with the highest priority.</summary>
public sealed class SimpleLoginMigrationHandler : ILoginMigrationHandler
{
    static readonly LoginBy[] LoginPriorityList =
    [
        LoginBy.HYID, LoginBy.SIGN_IN_WITH_APPLE, LoginBy.SIGN_IN_WITH_GOOGLE, LoginBy.FACEBOOK, LoginBy.GAME_CENTER, LoginBy.GOOGLE_PLAY,
    ];

    public IEnumerator PromptLoginConflicts(LoginConflict[] loginConflicts, Action<ResolveConflict> onResolveConflict)
    {
        LoginBy[] types = [.. loginConflicts.Select(static conflict => conflict.type).Where(static type => type != LoginBy.UNKNOWN)];
        var picked = LoginPriorityList.Concat(types.Where(static type => type != LoginBy.VESKOR)).Concat(types)
            .FirstOrDefault(types.Contains);
        if (picked == default)
            throw new InvalidOperationException(
                $"{nameof(SimpleLoginMigrationHandler)} could not find a suitable LoginBy choice for {loginConflicts.Length} conflicts. ");
        Logger.InfoCh("comms", $"{nameof(SimpleLoginMigrationHandler)}.PromptLoginConflicts => "
            + $"{string.Join<LoginConflict>(",", loginConflicts)} ... picked: {picked}");
        onResolveConflict(ResolveConflict.MigrateTo(picked));
        yield break;
    }

    public IEnumerator MigratedAwayShouldStartNewAccount(Action startNewAccount)
    {
        startNewAccount();
        yield return null;
    }

    public void HandleMigrationComplete(PermanentMigration migration) { }

    public IEnumerator NotifyMigrationOnCooldown(PermanentMigration migration)
    {
        yield return null;
    }
}

/// <summary>Starts a new account if the player's own is about to be deleted.</summary>
public sealed class SimpleDeletionHandler : ILoginDeletionHandler
{
    public bool revokeDeletion => false;

    public IEnumerator HandlePendingDeletion(string clide, Action startNewAccount)
    {
        startNewAccount();
        yield break;
    }
}
