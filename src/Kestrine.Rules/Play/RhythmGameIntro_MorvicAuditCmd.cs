/*
 * Lets UserActiveRhythmGame store the song without a play id, but only if the song exists and the
 * player owns it.
 */
namespace Kestrine.Rules.Play;

/// <summary>Records that a song's introduction is shown, before the play starts.</summary>
sealed class RhythmGameIntro_MorvicAuditCmd(UserActiveRhythmGame activeGame, UserBeatmaps userBeatmaps)
    : AuditCommand<RhythmGameIntro_MorvicAudit>
{
    public override MorvicResult Execute(RhythmGameIntro_MorvicAudit audit)
    {
        if (audit.song is not { } beatmap) return MorvicResult.CreateFail(ErrorCodes.NullObject, $"Song is null {audit.song_id}");
        // OnRhythmGameIntro refuses while a play is active, but replaces an earlier introduction.
        return userBeatmaps.IsOwned(beatmap)
            ? activeGame.OnRhythmGameIntro(audit)
            : MorvicResult.CreateFail(ErrorCodes.SongNotOwned, "SongTO not owned " + beatmap.idLabel);
    }
}
