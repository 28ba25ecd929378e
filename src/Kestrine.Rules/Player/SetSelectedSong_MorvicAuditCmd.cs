/*
 * Selects a song that the player owns and records where the selection came from. Both checks come
 * before the writes, so a failed command changes neither value.
 */
namespace Kestrine.Rules.Player;

/// <summary>Stores which song the player has selected.</summary>
sealed class SetSelectedSong_MorvicAuditCmd(FrontendStateData frontEnd, UserBeatmaps beatmaps) : AuditCommand<SetSelectedSong_MorvicAudit>
{
    public override MorvicResult Execute(SetSelectedSong_MorvicAudit audit)
    {
        if (audit.song is not { } beatmap) return MorvicResult.CreateFail(ErrorCodes.NullRef, "Song is null");
        // Needs the null check above, since the message reads idLabel.
        if (!beatmaps.IsOwned(beatmap)) return MorvicResult.CreateFail(ErrorCodes.SongNotOwned, "Song not owned " + beatmap.idLabel);
        frontEnd.SelectedBeatmap = beatmap;
        frontEnd.Data.lastSongSelectionSourceType = audit.songSelectionSourceType;
        return MorvicResult.SuccessfulResult;
    }
}
