/*
 * Resets the image key and the Facebook id in the player's basic info, then announces both the
 * unset image and the changed info.
 */
namespace Kestrine.Rules.Player;

/// <summary>Stops using the player's picture from Facebook.</summary>
sealed class DisconnectFacebook_MorvicAuditCmd(UserBasicInfo userBasicInfo, IMorvicEventDispatcher events)
    : AuditCommand<DisconnectFacebook_MorvicAudit>
{
    public override MorvicResult Execute(DisconnectFacebook_MorvicAudit audit)
    {
        // Both fields change before the events, so that handlers already read the new state.
        userBasicInfo.Data.qlCustomImageKey = "";
        userBasicInfo.Data.facebookAppScopedId = "";
        events.Dispatch(new CustomProfileImageUnsetEvent());
        events.Dispatch(new BasicProfileInfoChangedEvent());
        return MorvicResult.SuccessfulResult;
    }
}
