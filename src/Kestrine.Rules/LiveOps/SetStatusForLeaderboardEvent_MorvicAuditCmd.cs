/*
 * Sets the player's status in a showdown, locally and for the others in the room. Execute needs an
 * active event, a leaderboard that the player has joined and, if the status has an emote, one that
 * is unlocked. It stores the status first and then sends that stored copy.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Shows an emote to the other players in a showdown's room.</summary>
sealed class SetStatusForLeaderboardEvent_MorvicAuditCmd(
    UserLiveOpsEvents liveOpsEvents, UserEmojis userEmojis, IShowdownMultiplayerProvider multiplayer)
    : AuditCommand<SetStatusForLeaderboardEvent_MorvicAudit>
{
    public override MorvicResult Execute(SetStatusForLeaderboardEvent_MorvicAudit audit)
    {
        if (audit.game is not { } template) return MorvicResult.CreateFail(ErrorCodes.NullRef, "Game ref in request is null");
        if (audit.status is not { } status) return MorvicResult.CreateFail(ErrorCodes.NullRef, "Status in request is null");
        if (liveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(template) is not { } showdown)
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_GameNotFound, "Game is not in active list: " + template.idLabel);
        if (string.IsNullOrEmpty(showdown.LeaderboardId))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidSetEmote, "Not in leaderboard");
        // A status without an emote is valid and skips the ownership check.
        if (status.emote is { } emote && !userEmojis.IsEmojiUnlocked(emote))
            return MorvicResult.CreateFail(ErrorCodes.SongLeaderboardEvent_InvalidSetEmote, "Emote not owned " + emote.idLabel);

        // Stores a copy, since the command's own record is sent to the server.
        showdown.Data.playerStatus = (ShowdownPlayerStatus)status.DeepCopy();
        // The leaderboard id tells the provider which room to update, hence the check for an empty
        // id above.
        multiplayer.SetStatus(showdown.LeaderboardId, showdown.Data.playerStatus);
        return MorvicResult.SuccessfulResult;
    }
}
