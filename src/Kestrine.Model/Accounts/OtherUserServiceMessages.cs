/*
 * Holds requests and replies for logging in, attaching further logins to an account, looking up
 * identities and validating login proofs. Each Req type has a Resp type with the same ending, even
 * where the reply has no fields. Login and identity requests name any kind of login by a
 * LookupKeyType and a key, while each attach request is specific to one kind and has its own id
 * field. The records shared by these messages, such as IdentityTO, are declared with the other
 * login types.
 */
namespace Kestrine.Model.Accounts;

// Calls to the user service that the game never makes.

[Record]
public partial class ReqLogin : ProtoItem
{
    /// <summary>
    /// Not marked Always, unlike the same field in ReqGetIdentity. If it is left unset, it is
    /// UnknownLookupKey, which is 0.
    /// </summary>
    [F(1)] public LookupKeyType type;
    [F(2, Always)] public string key;
    /// <summary>
    /// The numbers go from 2 to 4. They are set by hand and don't follow the position, so keep them
    /// when fields are moved or added.
    /// </summary>
    [F(4)] public string code;
    [F(5)] public string veskor;
    [F(6)] public string deviceModel;
    [F(7)] public string deviceName;
    [F(8)] public string os;
    [F(9)] public string name;
    /// <summary>
    /// A plain bool, so a request that leaves it unset reads the same as one that says false.
    /// </summary>
    [F(10)] public bool createIfNotExist;
}

[Record]
public partial class RespLogin : ProtoItem
{
    [F(1, Always)] public string authenticationTicket;
    [F(2, Always)] public string clide;
    [F(3, Always)] public long expiryTime;
    [F(4, Always)] public string veskor;
}

[Record]
public partial class ReqGetClidesByFacebook : ProtoItem
{
    [F(1, Repeated)] public string[] facebookIds;
}

[Record]
public partial class RespGetClidesByFacebook : ProtoItem
{
    /// <summary>
    /// Each entry repeats the Facebook id beside its clide, so a reader can match entries to the
    /// request by id instead of by position.
    /// </summary>
    [F(1, Repeated)] public FacebookClideTO[] clides;
}

[Record]
public partial class ReqAttachFacebook : ProtoItem
{
    [F(1, Always)] public string facebookId;
    [F(2)] public string accessToken;
    [F(3)] public string email;
    [F(4)] public string fullname;
}

[Record]
public partial class RespAttachFacebook : ProtoItem;

[Record]
public partial class ReqAttachGameCenter : ProtoItem
{
    [F(1)] public string legacyGcid;
    [F(4)] public string fullname;
    [F(5)] public string deviceToken;
    [F(6)] public string deviceVeskor;
}

[Record]
public partial class RespAttachGameCenter : ProtoItem
{
    [F(1)] public string attachedName;
}

[Record]
public partial class ReqAttachDeviceVeskorToken : ProtoItem
{
    [F(1, Always)] public string deviceVeskorToken;
    [F(2)] public string deviceModel;
    [F(3)] public string deviceName;
    [F(4)] public string os;
    [F(5)] public string gcid;
    [F(6)] public string deviceToken;
    [F(7)] public string googlePlayId;
}

[Record]
public partial class RespAttachDeviceVeskorToken : ProtoItem;

[Record]
public partial class ReqAttachGooglePlay : ProtoItem
{
    [F(1, Always)] public string googlePlayUserId;
    [F(2)] public string fullname;
    [F(3)] public string deviceToken;
    [F(4)] public string deviceVeskor;
}

[Record]
public partial class RespAttachGooglePlay : ProtoItem
{
    [F(1)] public string attachedName;
}

[Record]
public partial class ReqAttachSignInWithApple : ProtoItem
{
    [F(1, Always)] public string signInWithAppleId;
    [F(2)] public string fullname;
    [F(3)] public string deviceToken;
    [F(4)] public string deviceVeskor;
}

[Record]
public partial class RespAttachSignInWithApple : ProtoItem;

[Record]
public partial class ReqGetIdentity : ProtoItem
{
    [F(1, Always)] public LookupKeyType type;
    [F(2, Always)] public string key;
    [F(3)] public string veskor;
}

[Record]
public partial class RespGetIdentity : ProtoItem
{
    /// <summary>
    /// Can be null, so check it before reading the clide.
    /// </summary>
    [F(1)] public IdentityTO? uid;
}

[Record]
public partial class ReqValidateAuthToken : ProtoItem
{
    /// <summary>
    /// One slot for each provider, and the type itself doesn't enforce that exactly one is filled.
    /// The reply has a single result, which doesn't say which proof it is about.
    /// </summary>
    [F(1)] public GameCenterVerification? gcVerification;
    [F(2)] public GooglePlayVerification? googleVerification;
    [F(3)] public FacebookVerification? fbVerification;
    [F(4)] public SignInWithAppleVerification? signInWithAppleVerification;
}

[Record]
public partial class RespValidateAuthToken : ProtoItem
{
    public enum ValidationResult { UNKNOWN = 1, OK = 2, INVALID = 3 }

    /// <summary>
    /// Starts as UNKNOWN, since the enum begins at 1 and a default of 0 would match no member. A
    /// reply without a result is therefore not taken for OK.
    /// </summary>
    [F(1)] public ValidationResult result = ValidationResult.UNKNOWN;
}
