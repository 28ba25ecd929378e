/*
 * Runs the login as a coroutine behind a task-based interface. The full authenticator loops: it
 * loads all providers' credentials, builds and sends one login command, lets the providers read
 * the answer, and passes the ticket on. If the answer reports a problem, one matching handler is
 * asked, and its decision either starts another attempt or lets the login end. The pending
 * migration is the only state that the attempts share directly; other changes reach the next
 * attempt through the providers and handlers. The simple authenticator makes a single pass with
 * one provider, and both renew tickets through the same helper.
 */
using System.Collections;
using Kestrine.Model.Accounts;
using Kestrine.Online.Rpc;
using MigrationType = Kestrine.Model.Accounts.ReqAllInOneLogin.MigrationType;
using RefreshTicketResult = Kestrine.Online.Rpc.IAuthenticator.RefreshTicketResult;

namespace Kestrine.Online.Accounts;

/// <summary>
/// Logs the player in with the credentials of all providers, and tries again whenever a handler has resolved a problem. Each login starts
/// afresh: no state is kept from one to the next.
/// </summary>
public sealed class Authenticator(
    UserService userService, ILoginMigrationHandler? migrationHandler, ILoginDeletionHandler? deletionHandler, string environmentAuthToken)
    : IAuthenticator
{
    const string LOG_CH = "login";
    /// <summary>
    /// Counts every pass, whether it was repeated for an invalid token or at a handler's request.
    /// If the eleventh also asks for a retry, the loop ends and the login fails.
    /// </summary>
    const int MaxAuthenticationAttempts = 11;

    readonly ICoroutineRunner coroutineRunner = userService.Parent;

    /// <summary>A handler's decision whether to try the login again.</summary>
    sealed class RetryResult
    {
        /// <summary>
        /// An iterator can't return a value or take ref parameters, so the handler routines report
        /// through this object. It stays false unless one of them asks for another attempt.
        /// </summary>
        public bool retry;
    }

    public async Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, Action<AuthTicket?> applyAuth, CancellationToken token)
    {
        // Starts as a failure, so the caller gets a valid result even if the coroutine finishes
        // without reporting one.
        var result = AuthResult.FailedResult;
        await Authenticate(authConfig, outcome => result = outcome, applyAuth).ToTask(coroutineRunner);
        return result;
    }

    public Task<RefreshTicketResult> RefreshTicketAsync(string authTicket, CancellationToken token) =>
        TicketRefresh.Run(userService, coroutineRunner);

    IEnumerator Authenticate(IAuthConfig? ac, Action<AuthResult> end, Action<AuthTicket?> applyAuth)
    {
        // This is an iterator, so a null or foreign config throws when the coroutine is first
        // advanced, not when the method is called.
        var authConfig = ac as AuthConfig
            ?? throw new InvalidOperationException("login manager should have setup the auth config during pick logins process");
        // Lives outside the loop because a choice made while handling one answer is only sent with
        // the next attempt's command.
        PermanentMigration migration = new();

        for (var attempt = 1; attempt <= MaxAuthenticationAttempts; attempt++)
        {
            // Loaded anew for each attempt, since a sign-out or the last answer may have changed
            // what the providers hold.
            yield return LoadProviderTokens(authConfig);
            var command = CreateCommand(authConfig, migration);
            Logger.InfoCh(LOG_CH, "Authenticator.Login LoginBy=", command.LoginBy,
                command.MigrationType == MigrationType.None ? "no migration" : "migration=" + command.MigrationType, "attempt=", attempt);
            yield return userService.ExecuteTask(command);
            // A gateway refusal for maintenance or a required upgrade also sets WasCancelled. The
            // login then counts as offline, and this attempt's answer reaches neither the
            // providers nor applyAuth.
            if (command.WasCancelled)
            {
                end(AuthResult.OfflineResult);
                yield break;
            }

            // Comes before any retry, so that the next attempt starts from what the providers took
            // from this answer.
            foreach (var provider in authConfig.Providers) provider.HandleResult(command);
            applyAuth(command.AuthTicket);
            if (command.invalidToken) continue;

            RetryResult next = new();
            // Only the first matching problem is handled per attempt. If several are reported, the
            // others have to turn up again in a later answer.
            if (command.isPendingDeletion) yield return HandleAccountPendingDeletion(authConfig, command.Clide ?? "", next);
            else if (command.socialMigratedAway) yield return HandleSocialMigratedAway(authConfig, next);
            else if (command.migrateAccountOnCooldown) yield return HandleMigrationCooldown(authConfig, migration, next);
            else if (command.ResponseConflicts.Length > 0)
            {
                yield return HandleConflicts(authConfig, command.ResponseConflicts, migration, next);
                // Unlike the other problems, an unresolved conflict overrides the command's own
                // result: the ticket applied above is withdrawn with null, and the login fails.
                if (!next.retry)
                {
                    Logger.WarnCh(LOG_CH, "Login conflicts where not resolved");
                    applyAuth(null);
                    end(AuthResult.FailedResult);
                    yield break;
                }
            }
            if (next.retry) continue;

            if (command.Result.IsSuccess)
            {
                deletionHandler?.OnLoggedIn();
                // The server has refused the migration if it answers that the login belongs to another account.
                if (migration.IsMigrationPending && !command.socialMigratedAway) migrationHandler?.HandleMigrationComplete(migration);
            }
            end(command.Result);
            yield break;
        }
        end(AuthResult.FailedResult);
    }

    AllInOneLoginCommand CreateCommand(AuthConfig authConfig, PermanentMigration migration)
    {
        // The deletion handler's flag is read for every attempt, so a change made while it handled
        // a pending deletion reaches the next login. Without a handler, the comparison with true
        // gives false.
        AllInOneLoginCommand command = new()
        {
            LoginBy = authConfig.LoginBy, environmentAuthToken = environmentAuthToken,
            RevokePendingDeletions = deletionHandler?.revokeDeletion == true,
        };
        foreach (var provider in authConfig.Providers) provider.Populate(command);
        // Must follow Populate, so that the migration's target has the last word on LoginBy. The
        // credentials of all providers are still sent along.
        if (migration.IsMigrationPending)
        {
            command.LoginBy = migration.migrateTo;
            command.MigrationType = MigrationType.Permanent;
        }
        return command;
    }

    /// <summary>Loads the credentials of all providers in parallel.</summary>
    IEnumerator LoadProviderTokens(AuthConfig authConfig)
    {
        if (authConfig.Providers.Length == 0) throw new InvalidOperationException("login manager should have configured provider tokens");
        // The wait below only notices providers whose LoadingCredentials is already true, so
        // StartCoroutine must run each routine up to its first yield before it returns.
        foreach (var provider in authConfig.Providers) coroutineRunner.StartCoroutine(provider.LoadCredentials());
        while (Array.Exists(authConfig.Providers, static provider => provider.LoadingCredentials)) yield return null;
    }

    /// <summary>
    /// Hands the handler a callback that signs out of every provider, and asks for a retry whether
    /// or not it was used. Only the attempt limit stops this if the account stays pending.
    /// </summary>
    IEnumerator HandleAccountPendingDeletion(AuthConfig authConfig, string clide, RetryResult result)
    {
        if (deletionHandler is not null)
            yield return deletionHandler.HandlePendingDeletion(clide, () => SignOut(authConfig, static _ => true));
        result.retry = true;
        yield return null;
    }

    /// <summary>
    /// Retries only if the handler calls back to start a new account. Otherwise the login ends with
    /// the command's result.
    /// </summary>
    IEnumerator HandleSocialMigratedAway(AuthConfig authConfig, RetryResult result)
    {
        if (migrationHandler is null) yield break;
        var startsNew = false;
        yield return migrationHandler.MigratedAwayShouldStartNewAccount(() => startsNew = true);
        if (!startsNew) yield break;
        // Device-bound providers keep their credentials; only the logins that could lead back from
        // other devices are dropped.
        SignOut(authConfig, static provider => provider.IsCrossDevice);
        result.retry = true;
    }

    IEnumerator HandleMigrationCooldown(AuthConfig authConfig, PermanentMigration migration, RetryResult result)
    {
        if (migrationHandler is null) yield break;
        // The handler is called before Clear empties the migration. The routine that it returns runs only after the sign-out.
        var notice = migrationHandler.NotifyMigrationOnCooldown(migration);
        migration.Clear();
        // Signs out only of cross-device logins that took part in the refused attempt, so the next
        // one doesn't present them again.
        SignOut(authConfig, static provider => provider is { IsCrossDevice: true, UsedLastLogin: true });
        yield return notice;
        result.retry = true;
    }

    IEnumerator HandleConflicts(AuthConfig authConfig, LoginConflict[] conflicts, PermanentMigration migration, RetryResult result)
    {
        if (migrationHandler is null) yield break;

        // Collected before the prompt, because the callback can only start a migration to a login
        // whose id is known.
        var idsByLogin = GetAuthIdsForLoginConflicts(authConfig, conflicts);
        // The answer is read in order: named logins to leave, then all cross-device logins, then a
        // login to migrate to. For conflicts of types A and B with A chosen, the migration gets A,
        // A's id, the clide of A's conflict and then that of B's.
        yield return migrationHandler.PromptLoginConflicts(conflicts, resolved =>
        {
            if (resolved.SignOutOf is { Length: > 0 } left) SignOut(authConfig, provider => left.Contains(provider.LoginBy));
            else if (resolved.SignOutOfCloudLogins) SignOut(authConfig, static provider => provider.IsCrossDevice);
            else if (idsByLogin.TryGetValue(resolved.LoginBy, out var id))
                migration.Set(resolved.LoginBy, id, Array.Find(conflicts, conflict => conflict.type == resolved.LoginBy)?.clide,
                    Array.Find(conflicts, conflict => conflict.type != resolved.LoginBy)?.clide);
            else
            {
                Logger.ErrorCh(LOG_CH, ErrorCodes.AuthProviderNotPresentForConflict, "Failed to find login for conflict", resolved.LoginBy);
                // Leaves retry false, which makes Authenticate withdraw the ticket and fail.
                return;
            }

            result.retry = true;
        });
    }

    /// <summary>
    /// Maps each conflicting login to its provider's current id. A type without a provider or with
    /// an empty id is logged and left out, so it can't be chosen as a migration target; a repeated
    /// type just overwrites its entry.
    /// </summary>
    static Dictionary<LoginBy, string> GetAuthIdsForLoginConflicts(AuthConfig authConfig, LoginConflict[] conflicts)
    {
        Dictionary<LoginBy, string> ids = [];
        foreach (var type in conflicts.Select(static conflict => conflict.type))
        {
            if (authConfig.GetProvider(type) is not { } provider)
                Logger.ErrorCh(LOG_CH, ErrorCodes.AuthProviderNotPresentForConflict,
                    "Couldn't find auth provider for", type, "when server sent us conflict");
            else if (provider.GetCurrentLoginId() is { Length: > 0 } id) ids[type] = id;
            else Logger.ErrorCh(LOG_CH, ErrorCodes.AuthNotLoggedInForConflict, "Auth provider for", type, "not logged in for conflict");
        }
        return ids;
    }

    static void SignOut(AuthConfig authConfig, Func<AuthProvider, bool> shouldSignOut)
    {
        foreach (var provider in authConfig.Providers.Where(shouldSignOut)) provider.SignOut();
    }
}

/// <summary>Logs in with the credential of a single provider. Tries only once, and doesn't resolve any problems.</summary>
public sealed class SimpleAuthenticator(
    UserService userService, AuthProvider provider, ICoroutineRunner coroutineRunner, string environmentAuthToken) : IAuthenticator
{
    readonly UserService userService = userService ?? throw new ArgumentException("Need user service to authenticate with");
    readonly AuthProvider provider = provider
        ?? throw new ArgumentException("Need at least one provider to authenticate with. probably VeskorProvider");

    public async Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, Action<AuthTicket?> applyAuth, CancellationToken token)
    {
        // Created here rather than in the coroutine, so that its result can be read once the
        // coroutine has ended.
        AllInOneLoginCommand command = new() { environmentAuthToken = environmentAuthToken };
        await Authenticate(command, applyAuth).ToTask(coroutineRunner);
        return command.Result;
    }

    public Task<RefreshTicketResult> RefreshTicketAsync(string authTicket, CancellationToken token) =>
        TicketRefresh.Run(userService, coroutineRunner);

    IEnumerator Authenticate(AllInOneLoginCommand command, Action<AuthTicket?> applyAuth)
    {
        // Loading has to finish before Populate, which adds the loaded credential to the command.
        yield return provider.LoadCredentials();
        provider.Populate(command);
        yield return userService.ExecuteTask(command);
        provider.HandleResult(command);
        applyAuth(command.AuthTicket);
    }
}

static class TicketRefresh
{
    /// <summary>Requests a new ticket in exchange for the current one. Returns default if the server sends none.</summary>
    public static async Task<RefreshTicketResult> Run(UserService userService, ICoroutineRunner runner)
    {
        RefreshTicketCommand command = new();
        await userService.ExecuteTask(command).ToTask(runner);
        // The server gives the expiry in milliseconds since the Unix epoch, so 60000 means one
        // minute after it.
        return command.Resp is { } renewed
            ? new(renewed.authenticationTicket, DateTimeOffset.UnixEpoch.AddMilliseconds(renewed.expiryTime)) : default;
    }
}
