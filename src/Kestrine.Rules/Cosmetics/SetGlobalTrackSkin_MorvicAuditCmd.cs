/*
 * Sets the skin for all songs from an audit, through UserTrackSkins. A missing skin and one that
 * isn't owned fail with different error codes, and both checks come before the write, so a failure
 * leaves the selection unchanged.
 */
namespace Kestrine.Rules.Cosmetics;

sealed class SetGlobalTrackSkin_MorvicAuditCmd(UserTrackSkins userTrackSkins) : AuditCommand<SetGlobalTrackSkin_MorvicAudit>
{
    public override MorvicResult Execute(SetGlobalTrackSkin_MorvicAudit audit)
    {
        if (audit.trackSkin is not { } skin)
            return MorvicResult.CreateFail(ErrorCodes.NullRef, "Track Skin is null for SetGlobalTrackSkin_MorvicAuditCmd");
        if (!userTrackSkins.IsTrackSkinUnlocked(skin))
            return MorvicResult.CreateFail(
                ErrorCodes.TrackSkinNotOwned, $"Track Skin is not owned for SetGlobalTrackSkin_MorvicAuditCmd: {skin.id}");
        userTrackSkins.Cmd_SetGlobalTrackSkin(skin);
        return MorvicResult.SuccessfulResult;
    }
}
