/*
 * Changes the player's name in a request and a response. The request only checks the name, the
 * server asks the validator, and the response acts on its verdict.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Player;

/// <summary>Sets the player's name, if the server accepts it.</summary>
sealed class SetPlayerName_MorvicRpcCmd(
    PlayerNames names, INameChangeValidator nameChangeValidator, IMorvicAnalytics analytics, FeatureFlags featureFlags, TesselRoot root)
    : RpcCommand<SetPlayerName_MorvicRpcReq, SetPlayerName_MorvicRpcResp>
{
    public override MorvicResult ExecuteRequestOnBoth(SetPlayerName_MorvicRpcReq rpcRequest)
    {
        var check = names.Check(rpcRequest.name);
        // The event needs both a passed check and the feature flag; the returned result is the
        // check's either way.
        if (check.IsSuccessful && featureFlags.SendNextGenAnalyticsTestEvent)
            analytics.Track(testNextGenStructureEvent, AnalyticsUtils.CreateTestEventAttributes(root, fromServer: true));
        return check;
    }

    public override void GenerateResponseOnServer(SetPlayerName_MorvicRpcReq rpcRequest, Action<MorvicResponseResult> responseCallback) =>
        responseCallback(MorvicResponseResult.CreateResponse(
            new SetPlayerName_MorvicRpcResp(root) { allowed = nameChangeValidator.IsNameAllowed(rpcRequest.name) }));

    public override MorvicResult ExecuteResponseOnBoth(SetPlayerName_MorvicRpcReq rpcRequest, SetPlayerName_MorvicRpcResp rpcResponse)
    {
        // A refused name skips Cmd_SetAndSync but still ends in SuccessfulResult, so the result
        // doesn't tell whether the name was set.
        if (rpcResponse.allowed) names.Cmd_SetAndSync(rpcRequest.name);
        else names.TrackRefused();
        return MorvicResult.SuccessfulResult;
    }
}
