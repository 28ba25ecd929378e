/*
 * Looks up the player's app-scoped Facebook id on the server and stores it in the profile. The
 * request carries the token and its type, but the response brings back only the id, which is then
 * written and announced.
 */
namespace Kestrine.Rules.Player;

/// <summary>Uses the player's picture from Facebook. The token for their Facebook account isn't stored.</summary>
sealed class UseFacebookProfilePicture_MorvicRpcCmd(
    UserBasicInfo userBasicInfo, IMorvicEventDispatcher events, IFacebookIdProvider facebookIdProvider, GameConfig gameConfig)
    : RpcCommand<UseFacebookProfilePicture_MorvicRpcReq, UseFacebookProfilePicture_MorvicRpcResp>
{
    public override MorvicResult ExecuteRequestOnBoth(UseFacebookProfilePicture_MorvicRpcReq rpcRequest) => MorvicResult.SuccessfulResult;

    /// <summary>
    /// The response is created inside the provider's callback, so nothing is answered until the
    /// provider calls back.
    /// </summary>
    public override void GenerateResponseOnServer(
        UseFacebookProfilePicture_MorvicRpcReq rpcRequest, Action<MorvicResponseResult> responseCallback) =>
        facebookIdProvider.GetFacebookAppScopedId(rpcRequest.authToken, rpcRequest.authTokenType, id =>
            responseCallback(MorvicResponseResult.CreateResponse(
                new UseFacebookProfilePicture_MorvicRpcResp(gameConfig.Root) { facebookAppScopedId = id })));

    public override MorvicResult ExecuteResponseOnBoth(
        UseFacebookProfilePicture_MorvicRpcReq rpcRequest, UseFacebookProfilePicture_MorvicRpcResp rpcResponse)
    {
        userBasicInfo.Data.facebookAppScopedId = rpcResponse.facebookAppScopedId;
        // Dispatched after the write, so that a listener that reads the profile finds the new id.
        events.Dispatch(new BasicProfileInfoChangedEvent());
        return MorvicResult.SuccessfulResult;
    }
}
