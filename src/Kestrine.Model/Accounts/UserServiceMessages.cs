/*
 * Defines the messages exchanged with the user service, which signs players in, attaches outside
 * accounts to a login, looks logins up, refreshes tickets and takes deletion requests. A caller
 * wraps one Req record in a BaseReq, sets type to match, and finds the result in the matching Resp
 * record inside a BaseResp. The ticket, app version and device travel in the envelope, so several
 * inner requests need no fields of their own. Field numbers and enum values identify data in the
 * messages, so both sides must agree on them.
 */
namespace Kestrine.Model.Accounts;

// This using is inside the namespace, so that names from Analytics take precedence over those from Commands.
using Kestrine.Model.Analytics;

/// <summary>The types of requests to the user service.</summary>
public enum ReqRepType
{
    /// <summary>
    /// The values follow no rule that leads to the field numbers in BaseReq: Login is 2 and its
    /// field 102, but AttachFacebook is 200 and its field 800, and GetIdentity is 210 and its field
    /// 804. A new request that carries data needs both a value here and a field there.
    /// </summary>
    UnknownReqRepType = 0,
    Login = 2,
    AllInOneLogin = 7,
    GetClidesByFacebook = 36,
    AttachFacebook = 200,
    AttachGameCenter = 201,
    AttachDeviceVeskorToken = 204,
    AttachGooglePlay = 205,
    AttachHarrowbyId = 206,
    AttachSignInWithApple = 207,
    GetIdentity = 210,
    AddTempLoginCode = 211,
    RecoverLogin = 212,
    ValidateAuthToken = 213,
    LoadHarrowbyId = 214,
    GetLoginsByLookups = 215,
    GetLoginsByClides = 216,
    RequestAccountDeletion = 217,
    RefreshTicket = 218,
    GetLoginOrAttach = 219,
}

/// <summary>How a call to the user service has ended. Only OK is success.</summary>
public enum ReqRepStatus
{
    /// <summary>
    /// Zero is not OK, so a response that arrives without a status doesn't pass for a success.
    /// </summary>
    UnknownReqRepStatus = 0,
    OK = 200,
    FORBIDDEN = 403,
    NOT_FOUND = 404,
    /// <summary>
    /// These numbers only resemble HTTP status codes. In HTTP 405 is Method Not Allowed and a
    /// request timeout is 408, so don't cast one kind to the other.
    /// </summary>
    TIMEOUT = 405,
    WRONG_LOGIN_VERSION = 406,
    RELOAD = 409,
    ERROR = 500,
    OUT_OF_SYNC = 501,
    LOOKUP_DETACHED = 502,
    ACCOUNT_SINGLE_RESTRICTED = 503,
    ACCOUNT_MIGRATION_COOLDOWN = 504,
    INVALID_TOKEN = 505,
    PENDING_ACCOUNT_DELETION = 506,
    LOOKUP_ALREADY_ATTACHED = 507,
}

/// <summary>A request to the user service. Exactly one of its fields with a call is set.</summary>
[Record]
public partial class BaseReq : ProtoItem
{
    [F(1, Always)] public int id;
    /// <summary>
    /// Must agree with the one inner request that is set, because nothing in the record links the
    /// two.
    /// </summary>
    [F(2)] public ReqRepType type;
    [F(3)] public string authenticationTicket;
    [F(6)] public bool simulateProductionMode;
    [F(7)] public string appVersion;
    [F(11)] public long timestamp;
    [F(12)] public string deviceUUID;
    [F(13)] public AnalyticsContextTO? analyticsContext;
    [F(102)] public ReqLogin? reqLogin;
    /// <summary>
    /// The reply to this has number 306 in BaseResp, not 109. The other inner requests share their
    /// number with their reply.
    /// </summary>
    [F(109)] public ReqGetClidesByFacebook? reqGetClidesByFacebook;
    [F(112)] public ReqAllInOneLogin? reqAllInOneLogin;
    [F(800)] public ReqAttachFacebook? reqAttachFacebook;
    [F(802)] public ReqAttachGameCenter? reqAttachGameCenter;
    [F(804)] public ReqGetIdentity? reqGetIdentity;
    [F(806)] public ReqAttachDeviceVeskorToken? reqAttachDeviceVeskorToken;
    [F(807)] public ReqAttachGooglePlay? reqAttachGooglePlay;
    [F(808)] public ReqRecoverLogin? reqRecoverLogin;
    [F(809)] public ReqValidateAuthToken? reqValidateAuthToken;
    [F(810)] public ReqAttachHarrowbyId? reqAttachHarrowbyId;
    [F(811)] public ReqLoadHarrowbyId? reqLoadHarrowbyId;
    [F(812)] public ReqGetLoginsByLookups? reqGetLoginsByLookups;
    [F(813)] public ReqGetLoginsByClides? reqGetLoginsByClides;
    [F(814)] public ReqAttachSignInWithApple? reqAttachSignInWithApple;
    [F(815)] public ReqAccountDeletion? reqAccountDeletion;
    [F(816)] public ReqRefreshTicket? reqRefreshTicket;
    [F(817)] public ReqGetLoginOrAttach? reqGetLoginOrAttach;
}

[Record]
public partial class BaseResp : ProtoItem
{
    [F(1, Always)] public int id;
    [F(2, Always)] public ReqRepType type;
    /// <summary>
    /// Check this before reading an inner response: those are all nullable, and errorCode and
    /// errorMessage can tell more about a failure.
    /// </summary>
    [F(3)] public ReqRepStatus status;
    [F(4)] public int errorCode;
    [F(5)] public string errorMessage;
    [F(8)] public int shard;
    /// <summary>The player's id.</summary>
    [F(10)] public string clide;
    [F(102)] public RespLogin? respLogin;
    [F(112)] public RespAllInOneLogin? respAllInOneLogin;
    [F(306)] public RespGetClidesByFacebook? respGetClidesByFacebook;
    [F(800)] public RespAttachFacebook? respAttachFacebook;
    [F(802)] public RespAttachGameCenter? respAttachGameCenter;
    [F(804)] public RespGetIdentity? respGetIdentity;
    [F(806)] public RespAttachDeviceVeskorToken? respAttachDeviceVeskorToken;
    [F(807)] public RespAttachGooglePlay? respAttachGooglePlay;
    [F(808)] public RespRecoverLogin? respRecoverLogin;
    [F(809)] public RespValidateAuthToken? respValidateAuthToken;
    [F(810)] public RespAttachHarrowbyId? respAttachHarrowbyId;
    [F(811)] public RespLoadHarrowbyId? respLoadHarrowbyId;
    [F(812)] public RespGetLoginsByLookups? respGetLoginsByLookups;
    [F(813)] public RespGetLoginsByClides? respGetLoginsByClides;
    [F(814)] public RespAttachSignInWithApple? respAttachSignInWithApple;
    [F(815)] public RespAccountDeletion? respAccountDeletion;
    [F(816)] public RespRefreshTicket? respRefreshTicket;
    [F(817)] public RespGetLoginOrAttach? respGetLoginOrAttach;
}

/// <summary>Signs in with all logins that the device knows.</summary>
[Record]
public partial class ReqAllInOneLogin : ProtoItem
{
    /// <summary>
    /// TowardsCloud comes first and so is zero: a request that leaves migrateLogins alone asks for
    /// TowardsCloud, not for None.
    /// </summary>
    public enum MigrationType { TowardsCloud, None, Permanent }

    [F(1)] public LoginBy loginBy = LoginBy.UNKNOWN;
    [F(2)] public string deviceId;
    /// <summary>The credential with which the device signs in.</summary>
    [F(3)] public string veskor;
    [F(4)] public string legacyGameCenterId;
    [F(5)] public string googlePlayId;
    [F(6)] public string username;
    [F(7)] public string accessCode;
    [F(8)] public string facebookId;
    [F(9)] public string gameCenterTPId;
    [F(10)] public string deviceModel;
    [F(11)] public string deviceName;
    [F(12)] public string os;
    [F(13)] public string name;
    [F(15)] public MigrationType migrateLogins;
    /// <summary>
    /// Goes with gameCenterTPId; googleVerification, fbVerification and signInWithAppleVerification
    /// pair in the same way with googlePlayId, facebookId and signInWithAppleId. hyidVerification
    /// has no id field beside it.
    /// </summary>
    [F(16)] public string gcVerification;
    [F(17)] public string googleVerification;
    [F(18)] public string fbVerification;
    [F(20)] public string hyidVerification;
    [F(21)] public string signInWithAppleId;
    [F(22)] public string signInWithAppleVerification;
    [F(23)] public bool fbLimitedLoginToken;
    [F(24)] public bool revokePendingDeletions;
    [F(25)] public string environmentAuthToken;
    [F(26)] public string signInWithGoogleId;
    [F(27)] public string signInWithGoogleToken;
}

[Record]
public partial class RespAllInOneLogin : ProtoItem
{
    [F(1, Always)] public string authenticationTicket;
    [F(2, Always)] public string clide;
    /// <summary>Milliseconds since 1970, UTC.</summary>
    [F(3, Always)] public long expiryTime;
    [F(4, Always)] public string veskor;
    [F(10, Repeated)] public List<LoginConflict> conflicts;
}

[Record]
public partial class ReqRefreshTicket : ProtoItem;

[Record]
public partial class RespRefreshTicket : ProtoItem
{
    [F(1, Always)] public string authenticationTicket;
    /// <summary>
    /// Has the name, type and number of expiryTime in RespAllInOneLogin. Number 2 is skipped, which
    /// there is the clide: a refresh returns neither the clide nor the veskor.
    /// </summary>
    [F(3, Always)] public long expiryTime;
}

[Record]
public partial class ReqGetLoginOrAttach : ProtoItem
{
    [F(1, Always)] public LoginBy loginBy = LoginBy.UNKNOWN;
    [F(2)] public string id;
    [F(3)] public string verification;
}

[Record]
public partial class RespGetLoginOrAttach : ProtoItem
{
    [F(1)] public string newClide;
    [F(2)] public string newVeskor;
}

[Record]
public partial class ReqRecoverLogin : ProtoItem
{
    [F(1, Always)] public string recoveryCode;
}

[Record]
public partial class RespRecoverLogin : ProtoItem
{
    /// <summary>
    /// Recovery returns only the credential, without a ticket, so the device still has to sign in
    /// with it, as through ReqAllInOneLogin.veskor.
    /// </summary>
    [F(1)] public string veskor;
}

[Record]
public partial class ReqGetLoginsByClides : ProtoItem
{
    [F(1, Repeated)] public string[] clides;
    [F(2, Always)] public LookupKeyType keyType;
}

[Record]
public partial class RespGetLoginsByClides : ProtoItem
{
    [F(1, Repeated)] public LoginLookupTO[] logins;
}

/// <summary>The response is a <see cref="RespGetLoginsByClides"/>.</summary>
[Record]
public partial class ReqGetLoginsByLookups : ProtoItem
{
    [F(1, Repeated)] public string[] keys;
    [F(2, Always)] public LookupKeyType keyType;
}

[Record]
public partial class RespGetLoginsByLookups : ProtoItem
{
    /// <summary>
    /// The logins come wrapped in a SignedMessage here, whereas RespGetLoginsByClides holds its
    /// LoginLookupTO entries directly, so the two can't be read in the same way.
    /// </summary>
    [F(1)] public SignedMessage? logins;
}

[Record]
public partial class ReqAccountDeletion : ProtoItem;

[Record]
public partial class RespAccountDeletion : ProtoItem;

[Record]
public partial class ReqAttachHarrowbyId : ProtoItem
{
    [F(20)] public string hyidVerification;
}

[Record]
public partial class RespAttachHarrowbyId : ProtoItem;

[Record]
public partial class ReqLoadHarrowbyId : ProtoItem;

[Record]
public partial class RespLoadHarrowbyId : ProtoItem
{
    /// <summary>
    /// ReqLoadHarrowbyId has no fields, so the account that these values belong to can only follow
    /// from the envelope, such as its authenticationTicket.
    /// </summary>
    [F(1, Always)] public string accountJWT;
    [F(2, Always)] public string hyid;
}
