/*
 * Stores which track skin the player wants for songs of one genre. Execute rejects a missing genre
 * or skin, then a skin the player hasn't unlocked, and leaves the storing to UserTrackSkins.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>Chooses the track's skin for the songs of a genre.</summary>
sealed class LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAuditCmd(UserTrackSkins trackSkins)
    : AuditCommand<LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAudit>
{
    public override MorvicResult Execute(LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAudit audit)
    {
        if (audit.genre is not { } genre)
            return MorvicResult.CreateFail(
                ErrorCodes.NullRef, "Genre is null for LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAuditCmd");
        if (audit.trackSkin is not { } skin)
            return MorvicResult.CreateFail(
                ErrorCodes.NullRef, "Track Skin is null for LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAuditCmd");
        // Ownership is checked before anything is stored, so a refused request leaves the earlier
        // choice for the genre in place.
        if (!trackSkins.IsTrackSkinUnlocked(skin))
            return MorvicResult.CreateFail(
                ErrorCodes.TrackSkinNotOwned,
                "Track Skin is not owned for LiveOpsTotaliserEvent_SetTrackSkinForGenre_MorvicAuditCmd: " + skin.id);
        trackSkins.Cmd_SetTrackSkinForGenre(genre, skin);
        return MorvicResult.SuccessfulResult;
    }
}
