using Kestrine.Model.Accounts;

namespace Kestrine.Online.Accounts;

/// <summary>Finds the account that a sign-in leads to. If there is none, the server binds the sign-in to the current account.</summary>
public sealed class GetLoginOrAttachCommand : AbstractUserServiceCommand
{
    public sealed record CmdResult
    {
        public bool Success { get; init; }
        public bool AccountChanged { get; init; }
        public string? NewClide { get; init; }
        public bool WillCreateNewAccount { get; init; }
    }

    readonly ReqGetLoginOrAttach req;

    public GetLoginOrAttachCommand(LoginBy loginBy, string userId, string verification)
    {
        if (loginBy == LoginBy.UNKNOWN) throw new ArgumentException($"Invalid param `{nameof(loginBy)}` value {loginBy}");
        if (string.IsNullOrEmpty(userId)) throw new ArgumentException("`userId` must not be empty");
        if (string.IsNullOrEmpty(verification)) throw new ArgumentException("`verification` must not be empty");
        req = new() { loginBy = loginBy, id = userId, verification = verification };
    }

    public CmdResult Result { get; private set; } = new();
    public override int RpcTypeCode => (int)ReqRepType.GetLoginOrAttach;
    public override void PopulateRequest(BaseReq baseRequest) => baseRequest.reqGetLoginOrAttach = req;

    protected override bool IsStatusOk(BaseResp response)
    {
        switch (response.status)
        {
            case ReqRepStatus.LOOKUP_ALREADY_ATTACHED:
                Logger.InfoCh(LOG_CH, "UserService got response headerStatus=", response.status,
                    ". Need to start new account to bind to this sign-in.");
                return true;
            case ReqRepStatus.INVALID_TOKEN:
                Logger.WarnCh(LOG_CH, "UserService got response headerStatus=", response.status, ": invalid token used during login");
                return true;
            default:
                return base.IsStatusOk(response);
        }
    }

    protected override void HandleResponse(BaseResp response)
    {
        Result = new();
        if (response.status == ReqRepStatus.LOOKUP_ALREADY_ATTACHED)
            Result = new() { Success = true, AccountChanged = true, WillCreateNewAccount = true };
        if (response.status != ReqRepStatus.OK) return;
        if (response.respGetLoginOrAttach is not { } found)
        {
            Logger.ErrorCh(LOG_CH, ErrorCodes.AuthProviderNotPresentForConflict,
                "GetLoginOrAttachCommand received null respGetLoginOrAttach response");
            return;
        }
        if (found.newVeskor.Length > 0) VeskorProvider.Veskor = found.newVeskor;
        Result = new() { Success = true, NewClide = found.newClide, AccountChanged = found.newVeskor.Length > 0 };
    }
}

/// <summary>Exchanges a player's recovery code for the credential of their account.</summary>
public sealed class RecoverLoginCommand(string code) : AbstractUserServiceCommand
{
    readonly string recoveryCode = code.ToUpperInvariant();

    public string? RecoveredVeskor { get; private set; }
    public override int RpcTypeCode => (int)ReqRepType.RecoverLogin;
    public override void PopulateRequest(BaseReq baseRequest) => baseRequest.reqRecoverLogin = new() { recoveryCode = recoveryCode };
    protected override void HandleResponse(BaseResp response) => RecoveredVeskor = response.respRecoverLogin?.veskor;
}

/// <summary>
/// A request whose failure doesn't affect the session. Callers check <see cref="AbstractUserServiceCommand.WasSuccess"/>.
/// </summary>
public abstract class UserServiceQuestion : AbstractUserServiceCommand
{
    protected override bool IsStatusOk(BaseResp response)
    {
        if (response.status == ReqRepStatus.OK) return true;
        Logger.WarnCh(LOG_CH, GetType().Name, "was refused: status=", response.status, "errorCode=", response.errorCode);
        return false;
    }

    protected override void HandleError(RpcError error) { }
    /// <summary>Answers with an empty response, and no error.</summary>
    public override void HandleMocked() => ReceivedResponse(new() { status = ReqRepStatus.OK });
}

/// <summary>Binds the player's account at the account service to the game's account that is logged in.</summary>
public sealed class AttachHarrowbyId(string hyidVerification, Action? onSuccess = null) : UserServiceQuestion
{
    public override int RpcTypeCode => (int)ReqRepType.AttachHarrowbyId;
    public override void PopulateRequest(BaseReq baseRequest) =>
        baseRequest.reqAttachHarrowbyId = new() { hyidVerification = hyidVerification };
    protected override void HandleResponse(BaseResp response) => onSuccess?.Invoke();
}

/// <summary>Asks which account of the account service the game's account is bound to.</summary>
public sealed class LoadHarrowbyId : UserServiceQuestion
{
    /// <summary>The id of the account at the account service. Empty if none is bound.</summary>
    public string hyid { get; private set; } = "";
    /// <summary>Identifies the player to the account service.</summary>
    public string gameToken { get; private set; } = "";

    public override int RpcTypeCode => (int)ReqRepType.LoadHarrowbyId;
    public override void PopulateRequest(BaseReq baseRequest) => baseRequest.reqLoadHarrowbyId = new();

    protected override void HandleResponse(BaseResp response)
    {
        hyid = response.respLoadHarrowbyId?.hyid ?? "";
        gameToken = response.respLoadHarrowbyId?.accountJWT ?? "";
    }
}

/// <summary>Requests these accounts' login keys of the given type.</summary>
public sealed class GetLoginsByClideCommand(string[] clides, LookupKeyType keyType) : UserServiceQuestion
{
    public LoginLookupTO[] logins { get; private set; } = [];
    public override int RpcTypeCode => (int)ReqRepType.GetLoginsByClides;
    public override void PopulateRequest(BaseReq baseRequest) =>
        baseRequest.reqGetLoginsByClides = new() { clides = clides, keyType = keyType };
    protected override void HandleResponse(BaseResp response) => logins = response.respGetLoginsByClides?.logins ?? [];
}

/// <summary>
/// Asks which accounts these login keys lead to. The answer has the same type as that of <see cref="GetLoginsByClideCommand"/>.
/// </summary>
public sealed class GetLoginsByLookupsCommand(string[] lookupKeys, LookupKeyType keyType) : UserServiceQuestion
{
    public LoginLookupTO[] logins { get; private set; } = [];
    public override int RpcTypeCode => (int)ReqRepType.GetLoginsByLookups;
    public override void PopulateRequest(BaseReq baseRequest) =>
        baseRequest.reqGetLoginsByLookups = new() { keys = lookupKeys, keyType = keyType };
    protected override void HandleResponse(BaseResp response) => logins = response.respGetLoginsByClides?.logins ?? [];
}

/// <summary>
/// Requests the deletion of the account that is logged in. <see cref="AbstractUserServiceCommand.WasSuccess"/> says whether the server
/// accepted it.
/// </summary>
public sealed class RequestAccountDeletionCommand : AbstractUserServiceCommand
{
    public override int RpcTypeCode => (int)ReqRepType.RequestAccountDeletion;
    public override void PopulateRequest(BaseReq baseRequest) => baseRequest.reqAccountDeletion = new();
    protected override void HandleResponse(BaseResp response) { }
    /// <summary>Does nothing, since the caller tells the player that the request has failed.</summary>
    protected override void HandleError(RpcError error) { }
}
