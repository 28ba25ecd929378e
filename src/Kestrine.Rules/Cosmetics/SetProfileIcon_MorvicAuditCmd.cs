/*
 * Selects an owned profile icon through ProfileIconsSystem, which also dispatches the profile
 * change event, and then marks the icon's rooster as seen.
 */
namespace Kestrine.Rules.Cosmetics;

sealed class SetProfileIcon_MorvicAuditCmd(ProfileIconsSystem profileIconsSystem, UserProfileIcons userProfileIcons, UserRoosters roosters)
    : AuditCommand<SetProfileIcon_MorvicAudit>
{
    public override MorvicResult Execute(SetProfileIcon_MorvicAudit audit)
    {
        var id = audit.profileIcon_id?.ToString() ?? "NA";
        if (audit.profileIcon is not { } icon)
            return MorvicResult.CreateFail(ErrorCodes.NullObject, $"Trying to set invalid profile icon id: {id} not found");
        // Uses the same error code as the missing icon above, so only the message tells the two
        // failures apart.
        if (!userProfileIcons.IsProfileIconUnlocked(icon))
            return MorvicResult.CreateFail(ErrorCodes.NullObject, $"Trying to set profile icon id: {id} which has not been unlocked");
        profileIconsSystem.Cmd_SetProfileIcon(icon);
        roosters.Cmd_MarkSeen(UserProfileIcons.GetNewRoosterQueryFor(icon));
        return MorvicResult.SuccessfulResult;
    }
}
