using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.LiveOps;

/// <summary>
/// Joins a room of a showdown, to play one of the segment's songs there. The room service chooses a room with players of similar skill.
/// </summary>
sealed class JoinShowdown_MorvicRpcCmd(
    GameConfig gameConfig, LiveOpsLeaderboardEventSettings settings, KestrineTime time, IMorvicPlayerData playerData,
    UserDebugData userDebugData, UserLiveOpsEvents liveOpsEvents, LiveOpsEventHandlers liveOpsEventHandlers, UserBeatmaps beatmaps,
    SkillRatingCalculator skillRatings, IShowdownMultiplayerProvider multiplayer, IPlayerHubStatus playerHubStatus,
    IMorvicAnalytics analytics, IMorvicEventDispatcher events) : RpcCommand<JoinShowdown_MorvicRpcReq, JoinShowdown_MorvicRpcResp>
{
    static readonly TimeSpan defaultOpenDuration = TimeSpan.FromMinutes(3);

    /// <summary>The exception that the room service reported for the last request. Null if there was none.</summary>
    Exception? exception;

    public override MorvicResult ExecuteRequestOnBoth(JoinShowdown_MorvicRpcReq rpcRequest)
    {
        exception = null;
        if (rpcRequest.game is not { } template) return MorvicResult.CreateFail(ErrorCodes.NullRef, "Game ref in request is null");
        if (rpcRequest.beatmap is not { } beatmap) return MorvicResult.CreateFail(ErrorCodes.NullRef, "Beatmap ref in request is null");
        if (!beatmaps.IsOwned(beatmap)) return MorvicResult.CreateFail(ErrorCodes.SongNotOwned, "Beatmap not owned to join leaderboard");
        if (liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(template) is not { } showdown)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_GameNotFound, "Game is not in active list: " + template.idLabel);
        var segment = showdown.GetSegmentIndexNow();
        if (showdown.LeaderboardSegmentIndex >= segment)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidJoinState,
                $"Current segment index {segment} already in play / played. Last joined segment index: {showdown.LeaderboardSegmentIndex}. "
                + $"{template.idLabel} -> {beatmap.idLabel}");
        if (!showdown.IsBeatmapInSegmentNow(beatmap))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidJoinState,
                $"Beatmap not in segment index {segment}. {template.idLabel} -> {beatmap.idLabel}");
        if (gameConfig.LiveOpsLeaderboardMatchMakingBuckets.Length == 0)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "LiveOpsLeaderboardMatchMakingBuckets is not set up");

        liveOpsEventHandlers.AddSongToRecentReroll(beatmap);
        var data = showdown.Data;
        data.leaderboardId = "";
        data.leaderboardBeatmap = beatmap;
        data.bestScore = null;
        data.leaderboardSegmentIndex = segment;
        data.attemptsLeft = showdown.NumAttemptsGiven;
        data.incompleteAttempts = 0;
        data.endedPosition = 0;
        data.leaderboardEnded = false;
        return MorvicResult.SuccessfulResult;
    }

    public override void GenerateResponseOnServer(JoinShowdown_MorvicRpcReq rpcRequest, Action<MorvicResponseResult> responseCallback)
    {
        var root = rpcRequest.Root;
        var showdown = liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(rpcRequest.game)!;
        var template = showdown.Template;
        BeatmapTemplate[] showdownBeatmaps = [showdown.LeaderboardBeatmap!];
        var skill = skillRatings.CalculateSkillRatingQuartileForSongLeaderboardEvent3dp(showdownBeatmaps[0], null);
        var bucket = FindBucket(gameConfig, skill)!;
        ShowdownPlayerEntry player = new(root)
        {
            clide = playerData.Clide, joinedTime = time.RealServerTimeNow(), status = new(root), skillPercent3dp = skill,
        };
        var hub = playerHubStatus.IsValid() ? "0" : "O";
        LeaderboardGameRoomSetup room = new(
            showdownBeatmaps, bucket,
            $"event_songLeaderboard_{template.id}_{showdown.LeaderboardSegmentIndex}_{showdownBeatmaps[0].id}_{hub}{bucket.id}",
            template.playActiveDuration + settings.wrapUpDuration,
            bucket.roomOpenDuration > TimeSpan.Zero ? bucket.roomOpenDuration : defaultOpenDuration,
            Math.Max(1, template.GetNumPlayers(bucket) - template.numAiPlayers));
        multiplayer.JoinShowdown(room, player, joined => Answer(new(root) { data = joined, beatmaps = showdownBeatmaps }), failure =>
        {
            exception = failure;
            Answer(new(root));
        });

        void Answer(JoinShowdown_MorvicRpcResp response) => responseCallback(MorvicResponseResult.CreateResponse(response));
    }

    public override MorvicResult ExecuteResponseOnBoth(JoinShowdown_MorvicRpcReq rpcRequest, JoinShowdown_MorvicRpcResp rpcResponse)
    {
        if (exception != null) return MorvicResult.CreateFail(ErrorCodes.Showdown_ExceptionAtStart, exception.ToString(), exception);
        if (rpcResponse.data is not { } room)
            return MorvicResult.CreateFail(ErrorCodes.Showdown_TOisNullToStart, "ShowdownTO in response is null.");
        if (room.bucket is not { } bucket)
            return MorvicResult.CreateFail(ErrorCodes.Showdown_TOisNullToStart, "ShowdownTO's bucketInfo is null.");
        if (room.endTime < rpcRequest.timestamp)
            return MorvicResult.CreateFail(ErrorCodes.Showdown_InvalidEndTime,
                $"Server's show down end time is in the past {(room.endTime - rpcRequest.timestamp).TotalMilliseconds}ms. " +
                $"endTime: {room.endTime}, rpcTimestamp: {rpcRequest.timestamp}");

        var showdown = liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(rpcRequest.game)!;
        var player = room.players.Find(entry => entry.clide == playerData.Clide);
        Logger.Log($"Joined song leaderboard event... SkillPercent: {player?.skillPercent3dp / 1000f}. Bucket: {bucket.idLabel}. " +
            $"Shard: {room.id}. Players: {room.players.Count} EndTime: {room.endTime}");
        // The room uses real time, but the profile's time may be ahead because of a cheat.
        var skipped = userDebugData.GetDebugCheatSkipTimespan();
        showdown.ClientOnly_JoinedLeaderboardTime = time.RealServerTimeNow();
        var data = showdown.Data;
        data.leaderboardId = room.id;
        data.leaderboardEndTime = room.endTime + skipped;
        data.leaderboardBucket = bucket;
        data.leaderboardSkillPercent3dp = player?.skillPercent3dp ?? 0;
        data.leaderboardJoinedTime = (player?.joinedTime ?? rpcRequest.timestamp) + skipped;
        data.playerStatus = player?.status is { } status ? (ShowdownPlayerStatus)status.DeepCopy() : new(data.Root);

        var skill = data.leaderboardSkillPercent3dp / 1000f;
        events.Dispatch(new ShowdownJoinedEvent(showdown.Template, showdown.LeaderboardSegmentIndex, rpcRequest.beatmap, bucket, skill,
            room.id));
        if (analytics.Enabled)
        {
            var evt = new MorvicAnalyticEvent(liveEventJoinEvent).Add(live_event_beatmap_id, rpcRequest.beatmap_id)
                .Add(live_event_skill_rating, skill).Add(live_event_skill_bucket, bucket.id);
            showdown.AddAnalytics(evt);
            analytics.Track(evt);
        }
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>The lowest bucket that includes the player's skill, or the highest one for players above all buckets.</summary>
    public static LiveOpsLeaderboardEventMatchMakingBucket? FindBucket(GameConfig gameConfig, int skillPercent3dp)
    {
        var buckets = gameConfig.LiveOpsLeaderboardMatchMakingBuckets.OrderBy(bucket => bucket.toSkill3dp).ToList();
        return buckets.Find(bucket => bucket.toSkill3dp >= skillPercent3dp) ?? buckets.LastOrDefault();
    }
}
