/*
 * Starts the countdown of a campaign slot on request. Execute first rejects a null slot, a slot
 * that can't begin at the audit's timestamp and a wishlist box short of likes, each with its own
 * error code. Star milestones and event listeners hear of the start only after Cmd_BeginCountdown
 * has returned true.
 */
namespace Kestrine.Rules.Boxes;

sealed class StartCountdownOnCampaignGachaBox_MorvicAuditCmd(
    CampaignGachaBoxesSystem campaignGachaBoxes, StarMilestoneGachaBoxSystem starMilestoneGachaBoxes, IMorvicEventDispatcher events)
    : AuditCommand<StartCountdownOnCampaignGachaBox_MorvicAudit>
{
    public override MorvicResult Execute(StartCountdownOnCampaignGachaBox_MorvicAudit audit)
    {
        if (audit.slotTemplate is not { } slot) return MorvicResult.CreateFail(ErrorCodes.NullObject, "Slot template is null.");
        if (!campaignGachaBoxes.CanCountdownBegin(slot, audit.timestamp))
            return MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesNotReadyToStartCountdown, "Slot not ready to countdown yet.");
        // May be null, in which case the failure message ends without a label and the event
        // carries no box.
        var box = campaignGachaBoxes.GetGachaBox(slot)?.box;
        if (campaignGachaBoxes.HasWishlistBoxWithoutEnoughLikes(slot))
            return MorvicResult.CreateFail(
                ErrorCodes.NotEnoughLikedBeatmapsToOpen, "Not enough liked beatmaps to open box - " + box?.idLabel);
        if (!campaignGachaBoxes.Cmd_BeginCountdown(slot, fromAutoQueueLogic: false))
            return MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesStartingCountdownFailed, "Begin countdown failed.");
        starMilestoneGachaBoxes.Cmd_StartedCampaignBoxUnlocking();
        events.Dispatch(new CampaignGachaBoxSlotStartedUnlockingEvent(slot, false, box));
        return MorvicResult.SuccessfulResult;
    }
}
