/*
 * Answers account requests: logins, recovery codes, ticket refreshes, deletion, and finding or
 * attaching sign-ins. Answer decodes a request and chooses its path inside the callback of
 * Accounts.Do. Login and recovery work without a ticket, while Serve needs one whose player still
 * has an account. The methods return little and write into one shared BaseResp, whose status stays
 * OK unless a step changes it. A recovery code only yields a credential, with which the client
 * then logs in to get a ticket.
 */
using System.Buffers.Text;
using System.Text.Json;
using Kestrine.Model.Accounts;
using MigrationType = Kestrine.Model.Accounts.ReqAllInOneLogin.MigrationType;

namespace Kestrine.Peer;

/// <summary>
/// Keeps accounts and issues tickets for them. A client without a known login gets a new account, and a credential for the next time.
/// </summary>
public sealed class UserService : IPeerService
{
    const string LoginFault = "login";

    readonly PeerHost host;
    /// <summary>Account ids by recovery code. Such a code, which a player would get from support, opens the account once.</summary>
    readonly Dictionary<string, string> recoveryCodes = [];

    public UserService(PeerHost host)
    {
        this.host = host;
        // The command's second word is the code and its third the account id. A repeated code
        // replaces the earlier id. The code is stored in upper case, and Recover looks it up
        // exactly as the client sent it.
        host.FaultInjection.More["recovery-code"] = words =>
        {
            lock (recoveryCodes) recoveryCodes[words[1].ToUpperInvariant()] = words[2];
        };
    }

    public string Name => "userservice";

    public byte[] Answer(Call call)
    {
        var request = ProtoItem.FromBytes<BaseReq>(call.Payload);
        BaseResp answer = new() { id = request.id, type = request.type, status = ReqRepStatus.OK };
        // Null for an expired or forged ticket, and also for an empty one, which doesn't have
        // three parts. Only the path to Serve depends on it.
        var player = host.Tickets.FindPlayer(request.authenticationTicket);
        // While this fault stands, its number becomes the status of each login answer, and the
        // accounts aren't touched.
        if (request.type == ReqRepType.AllInOneLogin && host.FaultInjection.Standing(LoginFault) is not 0 and var status)
            answer.status = (ReqRepStatus)status;
        else host.Accounts.Do(accounts =>
        {
            // Purging comes before the lookups, so a ticket can be valid although its account is
            // gone. Serve isn't reached then.
            accounts.Purge(DateTimeOffset.UtcNow);
            if (request.type == ReqRepType.AllInOneLogin) LogIn(accounts, request.reqAllInOneLogin ?? new(), answer);
            else if (request.type == ReqRepType.RecoverLogin) Recover(accounts, request.reqRecoverLogin?.recoveryCode ?? "", answer);
            else if (player is null || accounts.Find(player) is not { } account) answer.status = ReqRepStatus.INVALID_TOKEN;
            else Serve(accounts, account, request, answer);
            return 0;
        });
        return answer.ToBytes();
    }

    /// <summary>
    /// Looks for the account by the device's credential, then the name, then the sign-ins, and
    /// creates one if none leads anywhere. Throughout, an empty credential means that a new one
    /// must be issued at the end.
    /// </summary>
    void LogIn(Accounts accounts, ReqAllInOneLogin request, BaseResp answer)
    {
        var account = accounts.FindByCredential(request.veskor);
        // A credential that leads to no account is dropped here, so the client gets another one
        // instead of keeping a useless one.
        var credential = account is null ? "" : request.veskor;
        if (request.username.Length > 0)
        {
            // Developers can log in with a name, which has an account of its own.
            var named = accounts.FindByKey(LoginBy.USERNAME, request.username);
            // A name that is taken opens only together with a credential of its own account.
            // Without a known credential, account is null here, which counts as different too.
            if (named is { } known && known.Account != account)
            {
                answer.status = ReqRepStatus.INVALID_TOKEN;
                return;
            }
            // A new name gets a new account even if the credential led to another. The credential
            // is cleared because it belongs to that other account.
            if (named is null)
            {
                account = accounts.Create();
                Accounts.Bind(account, LoginBy.USERNAME, request.username, "");
                credential = "";
            }
        }
        // When TrySignIn returns false, it has already written the refusal or the conflicts into
        // the answer.
        if ((request.hyidVerification.Length > 0 || request.facebookId.Length > 0)
            && !TrySignIn(accounts, request, ref account, ref credential, answer)) return;
        account ??= accounts.Create();
        answer.clide = account.clide;
        // Revoking must come before the check below. An account still awaiting deletion gets its
        // clide in the answer, but neither a ticket nor a credential.
        if (account.deletionAskedFor > 0 && request.revokePendingDeletions) account.deletionAskedFor = 0;
        if (account.deletionAskedFor > 0)
        {
            answer.status = ReqRepStatus.PENDING_ACCOUNT_DELETION;
            return;
        }
        if (credential.Length == 0) credential = Accounts.IssueCredential(account);
        var (ticket, expiry) = host.Tickets.Issue(account.clide);
        answer.respAllInOneLogin = new()
        {
            authenticationTicket = ticket, clide = account.clide, expiryTime = expiry, veskor = credential,
        };
    }

    /// <summary>
    /// Logs in with the sign-ins that the request brings. If these and the device's credential lead to different accounts, that is a
    /// conflict until the player has chosen one of them for good.
    /// </summary>
    static bool TrySignIn(Accounts accounts, ReqAllInOneLogin request, ref Account? account, ref string credential, BaseResp answer)
    {
        List<(LoginBy Kind, string Id, string Secret)> brought = [];
        if (request.hyidVerification.Length > 0)
        {
            // An unreadable token becomes an empty id and secret, which the loop below refuses as
            // INVALID_TOKEN.
            var token = SignInToken.Read(request.hyidVerification);
            brought.Add((LoginBy.HYID, token?.Id ?? "", token?.Signature ?? ""));
        }
        if (request.facebookId.Length > 0) brought.Add((LoginBy.FACEBOOK, request.facebookId, request.fbVerification));
        // The device's account comes first, which makes it the default choice in a conflict.
        List<(LoginBy Kind, Account Account)> ways = account is null ? [] : [(LoginBy.VESKOR, account)];
        foreach (var (kind, id, secret) in brought)
        {
            var bound = accounts.FindByKey(kind, id);
            // An empty secret is refused even for an id that nobody has bound. A bound id must be
            // proved by its secret, while an unbound one passes but adds no way.
            if (secret.Length == 0 || bound is { } known && !Accounts.Proves(known.Login, secret))
            {
                answer.status = ReqRepStatus.INVALID_TOKEN;
                return false;
            }
            if (bound is { Account: var other }) ways.Add((kind, other));
        }
        if (ways.Count == 0)
        {
            // Neither the device nor the sign-ins lead to an account, so a new one is created for them.
            account = accounts.Create();
            foreach (var (kind, id, secret) in brought) Accounts.Bind(account, kind, id, secret);
            return true;
        }
        var kept = ways[0].Account;
        // This also holds for a single way. Sign-ins that aren't bound yet stay unbound here.
        if (ways.TrueForAll(way => way.Account == kept))
        {
            account = kept;
            return true;
        }
        // The status stays OK, and the client sees the conflict from the list. If the device leads
        // to A and the HYID to B, the list has VESKOR with A and HYID with B, and clide is A.
        if (request.migrateLogins != MigrationType.Permanent)
        {
            answer.clide = kept.clide;
            answer.respAllInOneLogin = new()
            {
                conflicts = [.. ways.Select(static way => new LoginConflict { type = way.Kind, clide = way.Account.clide })],
            };
            return false;
        }
        // If no way has the chosen kind, Find returns a default tuple with a null account, and the
        // first way is kept.
        if (ways.Find(way => way.Kind == request.loginBy).Account is { } chosen) kept = chosen;
        // Moves the device's credential to the kept account, so that the next login with it leads
        // there without a conflict.
        if (credential.Length > 0 && account != kept)
        {
            accounts.Forget(credential);
            Accounts.Trust(kept, credential);
        }
        // Moves each sign-in to the kept account, including those not bound before. With A kept in
        // the example above, the HYID leaves B and leads to A from now on.
        foreach (var (kind, id, secret) in brought)
        {
            accounts.Unbind(kind, id);
            Accounts.Bind(kept, kind, id, secret);
        }
        account = kept;
        return true;
    }

    /// <summary>
    /// Handles requests of a known account. A lookup or GetLoginOrAttach without its body fails its
    /// "when" and ends as NOT_FOUND.
    /// </summary>
    void Serve(Accounts accounts, Account account, BaseReq request, BaseResp answer)
    {
        answer.clide = account.clide;
        switch (request.type)
        {
            case ReqRepType.RefreshTicket:
                var (ticket, expiry) = host.Tickets.Issue(account.clide);
                answer.respRefreshTicket = new() { authenticationTicket = ticket, expiryTime = expiry };
                break;
            case ReqRepType.RequestAccountDeletion:
                // Only the time is noted here. From then on LogIn answers
                // PENDING_ACCOUNT_DELETION, unless the login revokes the deletion.
                account.deletionAskedFor = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
                answer.respAccountDeletion = new();
                break;
            case ReqRepType.AttachHarrowbyId:
                answer.status = Attach(accounts, account, SignInToken.Read(request.reqAttachHarrowbyId?.hyidVerification ?? ""));
                answer.respAttachHarrowbyId = new();
                break;
            case ReqRepType.LoadHarrowbyId:
                answer.respLoadHarrowbyId = new()
                {
                    accountJWT = CreateToken(account.clide), hyid = Accounts.GetKey(account, LoginBy.HYID) ?? "",
                };
                break;
            case ReqRepType.GetLoginsByClides when request.reqGetLoginsByClides is { } wanted:
                // Ids without an account or without a login of this kind are left out, so the
                // answer can be shorter than the request.
                answer.respGetLoginsByClides = new()
                {
                    logins = [.. wanted.clides.Select(clide => (clide, Key: Find(accounts, clide, wanted.keyType)))
                        .Where(static login => login.Key is not null)
                        .Select(static login => new LoginLookupTO { clide = login.clide, lookupKey = login.Key! })],
                };
                break;
            // Clients expect this answer in the field of GetLoginsByClides.
            case ReqRepType.GetLoginsByLookups when request.reqGetLoginsByLookups is { } wanted:
                answer.respGetLoginsByClides = new()
                {
                    logins = [.. wanted.keys.Select(key => (key, Found: accounts.FindByKey(KindOf(wanted.keyType), key)))
                        .Where(static login => login.Found is not null)
                        .Select(static login => new LoginLookupTO { clide = login.Found!.Value.Account.clide, lookupKey = login.key })],
                };
                break;
            case ReqRepType.GetLoginOrAttach when request.reqGetLoginOrAttach is { } wanted:
                GetOrAttach(accounts, account, wanted, answer);
                break;
            default:
                answer.status = ReqRepStatus.NOT_FOUND;
                break;
        }
    }

    static string? Find(Accounts accounts, string clide, LookupKeyType type) =>
        accounts.Find(clide) is { } account ? Accounts.GetKey(account, KindOf(type)) : null;

    static LoginBy KindOf(LookupKeyType type) => type switch
    {
        LookupKeyType.HYID => LoginBy.HYID,
        LookupKeyType.Facebook => LoginBy.FACEBOOK,
        LookupKeyType.GooglePlay => LoginBy.GOOGLE_PLAY,
        LookupKeyType.SignInWithApple => LoginBy.SIGN_IN_WITH_APPLE,
        LookupKeyType.SignInWithGoogle => LoginBy.SIGN_IN_WITH_GOOGLE,
        LookupKeyType.GameCenterTP or LookupKeyType.LegacyGameCenter => LoginBy.GAME_CENTER,
        // Developers' names and devices' credentials can't be looked up.
        _ => LoginBy.UNKNOWN,
    };

    /// <summary>
    /// An id that is already bound to this same account passes and is bound again with the new
    /// signature. Only another account's id is refused.
    /// </summary>
    static ReqRepStatus Attach(Accounts accounts, Account account, SignInToken? token)
    {
        if (token is null) return ReqRepStatus.INVALID_TOKEN;
        if (accounts.FindByKey(LoginBy.HYID, token.Id) is { } bound && bound.Account != account)
            return ReqRepStatus.LOOKUP_ALREADY_ATTACHED;
        Accounts.Bind(account, LoginBy.HYID, token.Id, token.Signature);
        return ReqRepStatus.OK;
    }

    /// <summary>
    /// Switches to the account that has the login, or binds the login to the current account if
    /// nobody has it.
    /// </summary>
    static void GetOrAttach(Accounts accounts, Account account, ReqGetLoginOrAttach wanted, BaseResp answer)
    {
        if (accounts.FindByKey(wanted.loginBy, wanted.id) is { } bound)
        {
            // A new credential is issued only if the login leads to another account. An empty one
            // tells the client that it already has the right account.
            if (!Accounts.Proves(bound.Login, wanted.verification)) answer.status = ReqRepStatus.INVALID_TOKEN;
            else answer.respGetLoginOrAttach = new()
            {
                newClide = bound.Account.clide, newVeskor = bound.Account == account ? "" : Accounts.IssueCredential(bound.Account),
            };
            return;
        }
        // The account has a login of this kind with a different id, which is not replaced.
        if (Accounts.GetKey(account, wanted.loginBy) is not null)
        {
            answer.status = ReqRepStatus.LOOKUP_ALREADY_ATTACHED;
            return;
        }
        Accounts.Bind(account, wanted.loginBy, wanted.id, wanted.verification);
        answer.respGetLoginOrAttach = new() { newClide = account.clide };
    }

    void Recover(Accounts accounts, string code, BaseResp answer)
    {
        // Remove uses up the code even if its account no longer exists. The lock is the one under
        // which the constructor's command adds codes.
        lock (recoveryCodes)
            if (recoveryCodes.Remove(code, out var clide) && accounts.Find(clide) is { } account)
                answer.respRecoverLogin = new() { veskor = Accounts.IssueCredential(account) };
            else answer.status = ReqRepStatus.NOT_FOUND;
    }

    /// <summary>Creates a token that names the game account, in the account service's format.</summary>
    static string CreateToken(string clide) => string.Join('.', new[]
    {
        JsonSerializer.SerializeToUtf8Bytes(new { alg = "none" }),
        JsonSerializer.SerializeToUtf8Bytes(new { pid = clide, game = "kestrine", env = "peer" }), "peer"u8.ToArray(),
    }.Select(static part => Base64Url.EncodeToString(part)));
}
