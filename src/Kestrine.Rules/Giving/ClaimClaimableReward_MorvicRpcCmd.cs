/*
 * Fetches the player's gifts in a request and response. The request changes nothing, the server
 * fills the response from its provider, and the gifts are granted when the response is executed,
 * through ClaimableRewardCmds.
 */
namespace Kestrine.Rules.Giving;

/// <summary>Asks the server for gifts, and grants those that it has.</summary>
sealed class ClaimClaimableReward_MorvicRpcCmd(IClaimableRewardsProvider provider, ClaimableRewardCmds claimableRewardCmds)
    : RpcCommand<ClaimClaimableReward_MorvicRpcReq, ClaimClaimableReward_MorvicRpcResp>
{
    public override MorvicResult ExecuteRequestOnBoth(ClaimClaimableReward_MorvicRpcReq rpcRequest) => MorvicResult.SuccessfulResult;

    /// <summary>
    /// The provider hands over the gifts in a callback, so the response is created there and not
    /// when this method returns.
    /// </summary>
    public override void GenerateResponseOnServer(
        ClaimClaimableReward_MorvicRpcReq rpcRequest, Action<MorvicResponseResult> responseCallback) =>
        provider.GetClaimableRewards(rewards =>
            responseCallback(
                MorvicResponseResult.CreateResponse(new ClaimClaimableReward_MorvicRpcResp(rpcRequest.Root) { rewards = rewards })));

    public override MorvicResult ExecuteResponseOnBoth(
        ClaimClaimableReward_MorvicRpcReq rpcRequest, ClaimClaimableReward_MorvicRpcResp rpcResponse)
    {
        // Without gifts, no transaction is created.
        if (rpcResponse.rewards.Length > 0) claimableRewardCmds.Cmd_RewardRewards(rpcResponse.rewards);
        return MorvicResult.SuccessfulResult;
    }
}
