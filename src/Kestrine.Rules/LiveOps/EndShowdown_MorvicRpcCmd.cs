/*
 * Closes a room in three stages: the request is checked, the server fetches and ranks the room,
 * and the response is then applied. The exception field carries a failed fetch from the second
 * stage to the third, where it becomes a failed result. The later stages rely on the first having
 * found the showdown.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Ends a showdown's room after it has closed: determines the player's rank, and gives them their tickets.</summary>
sealed class EndShowdown_MorvicRpcCmd(UserLiveOpsEvents liveOpsEvents, ShowdownResults results, IShowdownMultiplayerProvider multiplayer)
    : RpcCommand<EndShowdown_MorvicRpcReq, EndShowdown_MorvicRpcResp>
{
    /// <summary>The exception that the room service reported for the last request. Null if there was none.</summary>
    Exception? exception;

    public override MorvicResult ExecuteRequestOnBoth(EndShowdown_MorvicRpcReq rpcRequest)
    {
        // Clears a failure left by an earlier request, which would otherwise make this one fail
        // too.
        exception = null;
        if (rpcRequest.game is not { } template) return MorvicResult.CreateFail(ErrorCodes.NullRef, "Game ref in request is null");
        if (liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(template) is not { } showdown)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_GameNotFound, "Game is not in active list: " + template.idLabel);
        if (!showdown.InAnActiveLeaderboard)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidEndState, "Not in leaderboard.");
        return showdown.CanEndLeaderboardNow() ? MorvicResult.SuccessfulResult
            : MorvicResult.CreateFail(ErrorCodes.Showdown_InvalidEndState, "Not ended yet.");
    }

    public override void GenerateResponseOnServer(EndShowdown_MorvicRpcReq rpcRequest, Action<MorvicResponseResult> responseCallback)
    {
        var showdown = liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(rpcRequest.game)!;
        EndShowdown_MorvicRpcResp response = new(rpcRequest.Root);
        // Without a score of at least 1 there is nothing to rank, so the room service isn't asked
        // and the response goes back with neither room nor position filled in.
        if (showdown.BestScoreInt < 1)
        {
            responseCallback(MorvicResponseResult.CreateResponse(response));
            return;
        }

        multiplayer.GetShowdownTO(showdown.LeaderboardId,
            room =>
            {
                // If the service has no such room, one is created from the showdown. It is set
                // before ranking because RankRoom works on it.
                response.showdownTO = room ?? showdown.CreateRoom();
                response.playerPosition = results.RankRoom(showdown, response.showdownTO);
                responseCallback(MorvicResponseResult.CreateResponse(response));
            },
            failure =>
            {
                // The response is sent even on failure, so that the request doesn't stay
                // unanswered.
                exception = failure;
                responseCallback(MorvicResponseResult.CreateResponse(response));
            });
    }

    public override MorvicResult ExecuteResponseOnBoth(EndShowdown_MorvicRpcReq rpcRequest, EndShowdown_MorvicRpcResp rpcResponse)
    {
        // Returns before Cmd_EndRoom, so the room isn't ended on a failed fetch.
        if (exception != null) return MorvicResult.CreateFail(ErrorCodes.Showdown_ExceptionAtEnd, exception.ToString(), exception);
        results.Cmd_EndRoom(liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(rpcRequest.game)!, rpcResponse.showdownTO,
            rpcResponse.playerPosition);
        return MorvicResult.SuccessfulResult;
    }
}
