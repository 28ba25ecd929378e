/*
 * Defines the data for logins: two enums for their kinds, records that tie a login's key to an
 * account's clide, and one verification record for each of several login providers. The types hold
 * data only and have no logic. Other messages embed them, so a changed field number or enum value
 * also changes those messages.
 */
namespace Kestrine.Model.Accounts;

public enum LoginBy
{
    UNKNOWN = 1,
    VESKOR = 2,
    GAME_CENTER = 3,
    GOOGLE_PLAY = 4,
    USERNAME = 5,
    FACEBOOK = 6,
    HYID = 7,
    SIGN_IN_WITH_APPLE = 8,
    SIGN_IN_WITH_GOOGLE = 9,
}

/// <summary>
/// Numbered separately from LoginBy, so a cast between the two goes wrong: 6 is GooglePlay here but
/// FACEBOOK there, and 9 is GameCenterTP here but SIGN_IN_WITH_GOOGLE there. Only 7 and 8 agree.
/// </summary>
public enum LookupKeyType
{
    UnknownLookupKey = 0,
    Facebook = 1,
    LegacyGameCenter = 2,
    Username = 3,
    DeviceToken = 4,
    DeviceVeskorToken = 5,
    GooglePlay = 6,
    HYID = 7,
    SignInWithApple = 8,
    GameCenterTP = 9,
    SignInWithGoogle = 10,
}

/// <summary>A login that belongs to another account than the player's other logins.</summary>
[Record]
public partial class LoginConflict : ProtoItem
{
    /// <summary>
    /// LoginBy has no member for 0, the default of an enum field, so the field has to start as
    /// UNKNOWN explicitly.
    /// </summary>
    [F(1, Always)] public LoginBy type = LoginBy.UNKNOWN;
    [F(2, Always)] public string clide;
}

/// <summary>An account, and the key of one of its logins.</summary>
[Record]
public partial class LoginLookupTO : ProtoItem
{
    [F(1, Always)] public string clide;
    /// <summary>
    /// The key comes without its kind, as there is no LookupKeyType beside it.
    /// </summary>
    [F(2, Always)] public string lookupKey;
}

[Record]
public partial class Logins : ProtoItem
{
    [F(1, Repeated)] public LoginLookupTO[] logins;
}

[Record]
public partial class FacebookClideTO : ProtoItem
{
    [F(1)] public string facebookId;
    [F(2)] public string clide;
}

[Record]
public partial class IdentityTO : ProtoItem
{
    [F(1, Always)] public string clide;
}

[Record]
public partial class FacebookVerification : ProtoItem
{
    [F(1)] public string fbId;
    [F(2)] public string verification;
    [F(3)] public bool limitedLoginToken;
}

[Record]
public partial class GameCenterVerification : ProtoItem
{
    [F(1)] public string playerId;
    [F(2)] public string bundleId;
    [F(3)] public string publicKeyUrl;
    [F(4)] public long timestamp;
    [F(5)] public string signature;
    [F(6)] public string salt;
}

[Record]
public partial class GooglePlayVerification : ProtoItem
{
    [F(1)] public string googleId;
    [F(2)] public string verification;
}

[Record]
public partial class SignInWithAppleVerification : ProtoItem
{
    [F(1)] public string signInWithAppleId;
    [F(2)] public string signInWithAppleVerification;
}

[Record]
public partial class SignedMessage : ProtoItem
{
    [F(1)] public byte[]? message;
    [F(2)] public byte[]? signature;
}
