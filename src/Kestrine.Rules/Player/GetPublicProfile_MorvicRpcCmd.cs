/*
 * Answers a request for a profile through a chain of callbacks: first the profile is loaded, then
 * the position on the global leaderboard for regular songs, then the one for deluxe songs.
 * GetPublicizableProfile builds a new profile from selected parts, and only that one goes into the
 * response. A failed step is logged and ends the chain, but still leads to an ordinary response
 * with what is known so far. ExecuteResponseOnBoth finally dispatches the response itself as the
 * event.
 */
namespace Kestrine.Rules.Player;

/// <summary>Returns the public part of another player's profile: their songs, cosmetics and ranks.</summary>
sealed class GetPublicProfile_MorvicRpcCmd(
    IMorvicEventDispatcher events, IGetPlayerProfileProvider playerProfileProvider, LeaderboardNaming leaderboardNaming)
    : RpcCommand<GetPublicProfile_MorvicRpcReq, GetPublicProfile_MorvicRpcResp>
{
    const int LikedBeatmapsShown = 10;

    public override MorvicResult ExecuteRequestOnBoth(GetPublicProfile_MorvicRpcReq rpcRequest) => MorvicResult.SuccessfulResult;

    public override void GenerateResponseOnServer(
        GetPublicProfile_MorvicRpcReq rpcRequest, Action<MorvicResponseResult> responseCallback) =>
        playerProfileProvider.GetProfile(
            rpcRequest.clide,
            profile =>
            {
                // A player without a profile gets an empty response instead of a failure, so
                // handlers of the response must cope with a missing profile.
                if (profile == null) Respond(new(), responseCallback);
                else GetLeaderboardPositionAndRespond(rpcRequest.clide, profile, responseCallback);
            },
            exception => RespondDespite("FailedToGetPlayerProfile", exception, new(), responseCallback));

    public override MorvicResult ExecuteResponseOnBoth(GetPublicProfile_MorvicRpcReq rpcRequest, GetPublicProfile_MorvicRpcResp rpcResponse)
    {
        events.DispatchAllocated(rpcResponse);
        return MorvicResult.SuccessfulResult;
    }

    public void GetLeaderboardPositionAndRespond(string clide, MyProfileTO profileTO, Action<MorvicResponseResult> responseCallback)
    {
        GetPublicProfile_MorvicRpcResp response = new(profileTO.Root) { profile = GetPublicizableProfile(profileTO) };
        // The second request starts only in the callback of the first, so the response is sent at
        // the end of the chain or at the first failure, not at both. If the deluxe position fails,
        // the regular one is already set and is still sent.
        GetPosition(BeatmapVariantType.Regular, info =>
        {
            response.leaderboardInfo = info;
            GetPosition(BeatmapVariantType.Promode, deluxeInfo =>
            {
                response.deluxeLeaderboardInfo = deluxeInfo;
                Respond(response, responseCallback);
            });
        });

        void GetPosition(BeatmapVariantType type, Action<PlayerLeaderboardInfoTO> callback) => playerProfileProvider.GetLeaderboardPosition(
            clide, leaderboardNaming.GetGlobalLeaderboardName(type), callback,
            exception => RespondDespite("FailedToGetLeaderboardPosition", exception, response, responseCallback));
    }

    /// <summary>
    /// Works by inclusion: whatever isn't copied here stays out of the response. A new part of the
    /// profile is therefore not shown to others until it is added here. Parts that the player
    /// doesn't have are skipped.
    /// </summary>
    public static MyProfileTO GetPublicizableProfile(MyProfileTO original)
    {
        var root = original.Root;
        MyProfileTO shown = new(root);
        // Songs whose template isn't approved are left out, and GetResults reduces the others to
        // their results.
        if (original.beatmaps is { } songs)
            shown.beatmaps = new(root) { beatmaps = [.. songs.beatmaps.Where(owned => owned.template.IsApproved()).Select(GetResults)] };
        // Takes the end of the list and keeps its order: of 25 liked songs, the 16th to the 25th
        // are shown.
        if (original.likedBeatmaps is { } liked)
            shown.likedBeatmaps = new(root) { likedBeatmaps = [.. liked.likedBeatmaps.TakeLast(LikedBeatmapsShown)] };
        if (original.morvicData is { } data) shown.morvicData = new(root) { creationTime = data.creationTime };
        if (original.emojis is { } emojis) shown.emojis = new(root) { unlockedEmojis = [.. emojis.unlockedEmojis] };
        if (original.callingCards is { } cards) shown.callingCards = new(root) { unlockedCallingCards = [.. cards.unlockedCallingCards] };
        // Sub-profiles of other types are dropped, and of these two types only the owned items are
        // copied.
        foreach (var subProfile in original.subProfileTOs)
            if (subProfile is PlayerTrackSkinsTO skins) shown.subProfileTOs.Add(new PlayerTrackSkinsTO(root) { owned = [.. skins.owned] });
            else if (subProfile is PlayerProfileIconsTO icons)
                shown.subProfileTOs.Add(new PlayerProfileIconsTO(root) { owned = [.. icons.owned] });
        return shown;
    }

    /// <summary>
    /// Copies just the fields listed here, so other data about an owned song, such as its
    /// BragState, doesn't reach other players.
    /// </summary>
    static BeatmapTO GetResults(BeatmapTO owned) => new(owned.Root)
    {
        template = owned.template, HighestScore = owned.HighestScore, HighestGrade = owned.HighestGrade, PlayedCount = owned.PlayedCount,
        HighestCheckpoint = owned.HighestCheckpoint, HighestStreak = owned.HighestStreak,
    };

    /// <summary>Logs the problem, and responds with the data that was collected before it.</summary>
    static void RespondDespite(
        string problem, Exception exception, GetPublicProfile_MorvicRpcResp response, Action<MorvicResponseResult> responseCallback)
    {
        // Leaderboard failures are logged under the same error code as profile failures. Only the
        // problem text tells them apart.
        Logger.Error(ErrorCodes.FailedToGetPlayerProfile, $"GetPublicProfile_MorvicRpcCmd: {problem}: {exception}");
        Respond(response, responseCallback);
    }

    static void Respond(GetPublicProfile_MorvicRpcResp response, Action<MorvicResponseResult> responseCallback) =>
        responseCallback(MorvicResponseResult.CreateResponse(response));
}
