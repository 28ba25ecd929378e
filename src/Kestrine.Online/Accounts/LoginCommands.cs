using Kestrine.Model.Accounts;
using Kestrine.Online.Rpc;
using MigrationType = Kestrine.Model.Accounts.ReqAllInOneLogin.MigrationType;

namespace Kestrine.Online.Accounts;

/// <summary>
/// Logs in with the credentials of all providers, and gets a ticket. Each attempt needs a new command, since results stay in it.
/// </summary>
public sealed class AllInOneLoginCommand : AbstractUserServiceCommand
{
    const string MOCK_CLIDE_KEY = "MOCK_CLIDE";

    public string Username = "", Veskor = "";
    public string googlePlayId = "", googlePlayIdToken = "";
    public string legacyGameCenterId = "", gameCenterTPId = "", gameCenterVerification = "";
    public string signInWithAppleId = "", signInWithAppleVerification = "";
    public string? signInWithGoogleId, signInWithGoogleToken;
    public string facebookId = "", facebookVerification = "";
    public bool facebookLimitedLoginToken;
    /// <summary>The token of the account service.</summary>
    public string hyIdToken = "";
    public string environmentAuthToken = "";
    public bool RevokePendingDeletions;
    public LoginBy LoginBy = LoginBy.UNKNOWN;
    public MigrationType MigrationType = MigrationType.None;

    // Results

    public string? Clide { get; set; }
    public AuthTicket? AuthTicket { get; private set; }
    public AuthResult Result { get; private set; } = new(AuthResult.Code.NA);
    public bool socialMigratedAway { get; set; }
    public bool migrateAccountOnCooldown { get; set; }
    public bool isPendingDeletion { get; set; }
    public bool invalidToken { get; set; }
    public LoginConflict[] ResponseConflicts { get; private set; } = [];

    public bool HasEnvironmentAuthToken => environmentAuthToken.Length > 0;
    public bool HasGoogleId => googlePlayId.Length > 0;
    public bool HasGameCenter => gameCenterTPId.Length > 0;
    public bool HasSignInWithApple => signInWithAppleId.Length > 0;
    public bool HasFacebook => facebookId.Length > 0;
    public bool HasHYID => hyIdToken.Length > 0;

    /// <summary>The player's id when there is no server.</summary>
    public static string MockClide
    {
        get
        {
            var known = EnvironmentPrefs.GetString(MOCK_CLIDE_KEY, "");
            if (known.Length > 0) return known;
            return MockClide = "mock-clide-" + Guid.NewGuid();
        }
        set => EnvironmentPrefs.SetString(MOCK_CLIDE_KEY, value);
    }

    public override int RpcTypeCode => (int)ReqRepType.AllInOneLogin;

    public void SetEnvironmentAuthToken(string token) => environmentAuthToken = token;

    public void SetGooglePlayAuthentication(string googleId, string googleIdToken)
    {
        googlePlayId = googleId;
        googlePlayIdToken = googleIdToken;
    }

    public void SetGameCenterAuthentication(string tpId, string legacyId, string verification)
    {
        gameCenterTPId = tpId;
        legacyGameCenterId = legacyId;
        gameCenterVerification = verification;
    }

    public void SetSignInWithAppleAuthentication(string appleId, string verification)
    {
        signInWithAppleId = appleId;
        signInWithAppleVerification = verification;
    }

    public void SetSignInWithGoogleAuthentication(string googleId, string googleToken)
    {
        signInWithGoogleId = googleId;
        signInWithGoogleToken = googleToken;
    }

    public void SetFacebookAuthentication(string id, string verification, bool limitedLoginToken)
    {
        facebookId = id;
        facebookVerification = verification;
        facebookLimitedLoginToken = limitedLoginToken;
    }

    public void SetHYID(string token) => hyIdToken = token;

    public override void PopulateRequest(BaseReq baseRequest)
    {
        ReqAllInOneLogin request = new()
        {
            loginBy = LoginBy, username = Username, veskor = Veskor, googlePlayId = googlePlayId, googleVerification = googlePlayIdToken,
            legacyGameCenterId = legacyGameCenterId, gameCenterTPId = gameCenterTPId, gcVerification = gameCenterVerification,
            facebookId = facebookId, fbVerification = facebookVerification, fbLimitedLoginToken = facebookLimitedLoginToken,
            hyidVerification = hyIdToken, signInWithAppleId = signInWithAppleId, signInWithAppleVerification = signInWithAppleVerification,
            signInWithGoogleId = signInWithGoogleId ?? "", signInWithGoogleToken = signInWithGoogleToken ?? "",
            revokePendingDeletions = RevokePendingDeletions, environmentAuthToken = environmentAuthToken, migrateLogins = MigrationType,
        };
        baseRequest.reqAllInOneLogin = request;
        Logger.InfoCh(LOG_CH, $"Login with Veskor={UserServiceLog.Begin(request.veskor, 6)} username={request.username}"
            + $" googlePlay={request.googlePlayId}{Mark("TOKEN", request.googleVerification)}"
            + $" gameCenterTpId={request.gameCenterTPId}{Mark("VERIF", request.gcVerification)} gameCenter={request.legacyGameCenterId}"
            + $" facebook={request.facebookId}{Mark("VERIF", request.fbVerification)}{(request.fbLimitedLoginToken ? "+LIMITED" : "")}"
            + $" hyid={Mark("VERIF", request.hyidVerification)}"
            + $" appleid={request.signInWithAppleId}{Mark("VERIF", request.signInWithAppleVerification)}"
            + $" google={request.signInWithGoogleId}{Mark("VERIF", request.signInWithGoogleToken)}"
            + $" revokePendingDeletions={request.revokePendingDeletions}"
            + $" environmentAuthToken={Mark("TOKEN", request.environmentAuthToken)}");

        static string Mark(string mark, string secret) => secret.Length > 0 ? "+" + mark : "";
    }

    /// <summary>
    /// Returns true even for some refusals. They are stored in this command's properties, and the authenticator handles them.
    /// </summary>
    protected override bool IsStatusOk(BaseResp response)
    {
        var status = response.status;
        var told = status switch
        {
            ReqRepStatus.LOOKUP_DETACHED => ": notifying lookup detached",
            ReqRepStatus.ACCOUNT_MIGRATION_COOLDOWN => ": notifying account migration on cooldown",
            ReqRepStatus.INVALID_TOKEN => ": invalid token used during login",
            ReqRepStatus.PENDING_ACCOUNT_DELETION => ": account pending deletion",
            _ => null,
        };

        if (status == ReqRepStatus.ACCOUNT_SINGLE_RESTRICTED)
        {
            Logger.WarnCh(
                LOG_CH, "Unsupported response. UserService got response headerStatus=", status, ": notifying auto-migration prevented");
            return false;
        }
        if (told is null) return base.IsStatusOk(response);

        Logger.InfoCh(LOG_CH, "UserService got response headerStatus=", status, told);
        socialMigratedAway |= status == ReqRepStatus.LOOKUP_DETACHED;
        migrateAccountOnCooldown |= status == ReqRepStatus.ACCOUNT_MIGRATION_COOLDOWN;
        invalidToken |= status == ReqRepStatus.INVALID_TOKEN;
        isPendingDeletion |= status == ReqRepStatus.PENDING_ACCOUNT_DELETION;
        return true;
    }

    protected override void HandleResponse(BaseResp response)
    {
        var login = response.respAllInOneLogin;
        Clide = response.clide;
        Logger.InfoCh(LOG_CH, $"AllInOneLoginCommand.HandleResponse {response.status}" + (login is null ? " NO RESPONSE!"
            : $" gotAuthTicket={(login.authenticationTicket.Length > 0 ? "Yes" : "No")}"
            + $"{(login.conflicts.Count > 0 ? $" conflicts={login.conflicts.Count}" : "")}"
            + $"{(login.clide.Length > 0 ? " clide=" + login.clide : " NO CLIDE")}"));
        if (login is { authenticationTicket.Length: > 0 }) Authorise(login);
        else Result = AuthResult.FailedResult;
        if (login is not null) ResponseConflicts = [.. login.conflicts];
    }

    void Authorise(RespAllInOneLogin login)
    {
        AuthTicket = new()
        {
            Veskor = login.veskor, Clide = login.clide, Ticket = login.authenticationTicket, ExpiryTime = login.expiryTime,
        };
        Result = AuthResult.SuccessResult(AuthTicket);
    }

    public override void HandleCancelled() => Result = AuthResult.OfflineResult;

    /// <summary>Does nothing, since the login's result shows the failure.</summary>
    protected override void HandleError(RpcError error) { }

    public override void HandleMocked()
    {
        var clide = MockClide;
        Authorise(new()
        {
            veskor = Veskor, clide = clide, authenticationTicket = clide, expiryTime = DateTimeOffset.MaxValue.ToUnixTimeMilliseconds(),
        });
    }
}

/// <summary>Requests a new ticket in exchange for the one that the request is sent with.</summary>
public sealed class RefreshTicketCommand : AbstractUserServiceCommand
{
    /// <summary>Null if the server has sent no new ticket.</summary>
    public RespRefreshTicket? Resp { get; private set; }

    public override int RpcTypeCode => (int)ReqRepType.RefreshTicket;

    public override void PopulateRequest(BaseReq baseRequest)
    {
        baseRequest.reqRefreshTicket = new();
        Logger.InfoCh(LOG_CH, "Refresh Token");
    }

    protected override void HandleResponse(BaseResp response)
    {
        var renewed = response.respRefreshTicket;
        Logger.InfoCh(LOG_CH, $"RefreshToken.HandleResponse {response.status}"
            + (renewed is null ? " NO RESPONSE!" : $" gotAuthTicket={(renewed.authenticationTicket.Length > 0 ? "Yes" : "No")}"));
        if (renewed is { authenticationTicket.Length: > 0 }) Resp = renewed;
    }

    public override void HandleCancelled() { }
    protected override void HandleError(RpcError error) { }

    public override void HandleMocked() => Resp = new()
    {
        authenticationTicket = Service?.Parent.Authentication?.AuthTicket?.Ticket ?? "",
        expiryTime = DateTimeOffset.MaxValue.ToUnixTimeMilliseconds(),
    };
}
