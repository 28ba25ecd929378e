/*
 * Defines commands that need an answer, each as a request and a response class. The two are
 * matched by Kind: 5, for instance, is both SetPlayerName_MorvicRpcReq and
 * SetPlayerName_MorvicRpcResp, which is possible because they have different base classes. A new
 * command should therefore use one free number for both sides. ClaimableReward is a plain record
 * carried inside a response.
 */
namespace Kestrine.Model.Commands;

/// <summary>
/// Goes with each Facebook token, as the token string alone does not state its type. Standard is 0
/// and so the default when the field is not set.
/// </summary>
public enum FacebookAccessTokenType { Standard, Limited }

public enum ClaimableRewardSource { NA, Compensation }

[Kind(5)]
public partial class SetPlayerName_MorvicRpcReq : MorvicRpcRequest
{
    [F(1)] public string name;
}

[Kind(6)]
public partial class UseFacebookProfilePicture_MorvicRpcReq : MorvicRpcRequest
{
    [F(1)] public string authToken;
    [F(2)] public FacebookAccessTokenType authTokenType;
}

[Kind(8)]
public partial class JoinShowdown_MorvicRpcReq : MorvicRpcRequest
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
    [F(2)] public partial BeatmapTemplate? beatmap { get; set; }
}

[Kind(9)]
public partial class EndShowdown_MorvicRpcReq : MorvicRpcRequest
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
}

[Kind(10)]
public partial class GetPublicProfile_MorvicRpcReq : MorvicRpcRequest
{
    [F(1, Always)] public string clide;
}

[Kind(11)]
public partial class RenamePlayerName_MorvicRpcReq : MorvicRpcRequest
{
    [F(1)] public string name;
}

[Kind(5)]
public partial class SetPlayerName_MorvicRpcResp : MorvicRpcResponse
{
    /// <summary>
    /// Gives just the verdict on the name, with no reason for a refusal.
    /// </summary>
    [F(1)] public bool allowed;
}

[Kind(6)]
public partial class UseFacebookProfilePicture_MorvicRpcResp : MorvicRpcResponse
{
    [F(2)] public string facebookAppScopedId;
}

[Kind(7)]
public partial class ClaimClaimableReward_MorvicRpcResp : MorvicRpcResponse
{
    /// <summary>
    /// Rewards are nested two deep: each ClaimableReward has an array of its own, so two entries
    /// with three rewards each bring six.
    /// </summary>
    [F(1)] public ClaimableReward[] rewards;
}

[Kind(8)]
public partial class JoinShowdown_MorvicRpcResp : MorvicRpcResponse
{
    [F(3)] public ShowdownTO? data;
    /// <summary>
    /// The request names one beatmap, but the reply can bring several.
    /// </summary>
    [F(4)] public partial BeatmapTemplate[] beatmaps { get; set; }
}

[Kind(9)]
public partial class EndShowdown_MorvicRpcResp : MorvicRpcResponse
{
    [F(1)] public int playerPosition;
    /// <summary>
    /// Has the same type as the data in the join reply, so both can be read in the same way.
    /// </summary>
    [F(2)] public ShowdownTO? showdownTO;
}

[Kind(10)]
public partial class GetPublicProfile_MorvicRpcResp : MorvicRpcResponse
{
    [F(1)] public MyProfileTO? profile;
    [F(2)] public PlayerLeaderboardInfoTO? leaderboardInfo;
    [F(3)] public PlayerLeaderboardInfoTO? deluxeLeaderboardInfo;
}

[Kind(11)]
public partial class RenamePlayerName_MorvicRpcResp : MorvicRpcResponse
{
    [F(1)] public bool allowed;
}

[Record]
public partial class ClaimableReward : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public string message;
    [F(3)] public BaseRewardTemplate[] rewards;
    /// <summary>
    /// NA is 0, so a source that was not set reads as NA and not as Compensation.
    /// </summary>
    [F(4)] public ClaimableRewardSource source;
}
