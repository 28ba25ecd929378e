namespace Kestrine.Rules.Player;

/// <summary>Stores the message of a friend who has beaten the player's score on a song.</summary>
sealed class FriendBragReceived_MorvicAuditCmd(
    GameConfig gameConfig, UserFriendBrags friendBrags, UserBeatmaps userBeatmaps, FeatureFlags featureFlags, UserDebugData debugData)
    : AuditCommand<FriendBragReceived_MorvicAudit>
{
    public override MorvicResult Execute(FriendBragReceived_MorvicAudit audit)
    {
        if (audit.Brag is not { } brag) return MorvicResult.CreateFail(ErrorCodes.NullObject, "Brag is null");
        var bragger = string.IsNullOrEmpty(brag.sendingClide) ? brag.player?.clide : brag.sendingClide;
        // Messages may arrive twice. If a brag isn't newer than the last one, it was already received.
        var lastCaptured = friendBrags.Data.NotificationsLastCaptured;
        if (!featureFlags.SanitiseBrags || brag.timestamp > lastCaptured + debugData.GetDebugCheatSkipTimespan())
            AddBrag(brag, bragger, audit.timestamp);
        if (featureFlags.SanitiseBrags && brag.timestamp > lastCaptured) friendBrags.Data.NotificationsLastCaptured = brag.timestamp;

        // The friend has beaten the player's score. If the player then beats the friend's score, the friend may be notified again.
        if (!string.IsNullOrEmpty(bragger) && brag.score != null
            && userBeatmaps.GetOwnedBeatmap(brag.beatmap) is { BragState: { } state, HighestScore: { } best }
            && brag.score.IsGreaterThan(best))
            state.braggedToPlayers.Remove(bragger);
        return MorvicResult.SuccessfulResult;
    }

    void AddBrag(Nudge_Notification brag, string? bragger, DateTime now)
    {
        if (string.IsNullOrEmpty(bragger)) return;
        friendBrags.AddBrag(new(gameConfig.Root)
        {
            id = brag.id, braggerPlayerId = bragger, beatmap = brag.beatmap, date = now, dateOfLastUpdate = brag.timestamp,
            emote = brag.emoji, scoreToBeat = brag.score,
        });
    }
}
