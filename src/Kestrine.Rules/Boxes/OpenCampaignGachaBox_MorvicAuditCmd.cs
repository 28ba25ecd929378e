/*
 * Gives the player the content of a campaign slot without payment, if the slot is claimable at the
 * audit's timestamp. Execute rejects a missing slot or a wrong status, asks CheckOpening, reports
 * the opening, claims the slot and then dispatches the event. Each failure returns before the next
 * step, so the event is dispatched only after a successful claim.
 */
using System.Globalization;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Boxes;

/// <summary>Opens a box whose countdown has ended.</summary>
sealed class OpenCampaignGachaBox_MorvicAuditCmd(
    CampaignGachaBoxesSystem campaignGachaBoxes, DeluxeBeatmaps deluxeBeatmaps, FrontendStateData frontendState, GameConfig gameConfig,
    Requirements requirements, FeatureFlags featureFlags, IMorvicAnalytics analytics, IMorvicEventDispatcher events)
    : AuditCommand<OpenCampaignGachaBox_MorvicAudit>
{
    public override MorvicResult Execute(OpenCampaignGachaBox_MorvicAudit audit)
    {
        if (audit.slotTemplate is not { } slot) return MorvicResult.CreateFail(ErrorCodes.NullObject, "Slot template is null.");
        var status = campaignGachaBoxes.GetSlotStatus(slot, audit.timestamp);
        if (status != SlotStatus.Claimable)
        {
            // The times are added only for a countdown that is still running; for other states the
            // status alone is the reason.
            var times = status == SlotStatus.SlotCountdownNotFinished ? DescribeTimes(slot, audit.timestamp) : "";
            return MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesNotReadyToOpen,
                $"Trying to claim campaign box in invalid state.  Slot: {slot.id}, Reason: {status}{times}");
        }
        var check = campaignGachaBoxes.CheckOpening(slot);
        if (!check.IsSuccessful) return check;

        var box = campaignGachaBoxes.GetGachaBox(slot)!;
        // Report reads the countdown's end time from the slot, so it runs before the claim changes
        // the slot.
        if (analytics.Enabled) Report(slot, box);
        var claim = campaignGachaBoxes.Cmd_ClaimGachaBoxSlot(slot, null);
        if (!claim.IsSuccess()) return claim.CreateMorvicResult();
        // Until the song collection is unlocked, the song that the player has just won is selected for them.
        if (!requirements.IsRequirementsMet(gameConfig.FtueConfig.songCollectionUnlockedReq)
            && box.beatmapSelection?.beatmaps is [.., var last])
            frontendState.SelectedBeatmap = last;
        // Nothing was paid, so the list of balance changes is empty. Skipping a countdown
        // dispatches the same event with true and the changes from its transaction.
        events.Dispatch(new CampaignGachaBoxSlotOpenEvent(slot, box.box, false, [], 0));
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// The invariant culture keeps the dates in the message in one format, whatever the culture of
    /// the machine.
    /// </summary>
    string DescribeTimes(CampaignGachaBoxSlotTemplate slot, DateTime now) => string.Create(CultureInfo.InvariantCulture,
        $", CurrentTime: {now}, StartTime: {campaignGachaBoxes.GetCountdownStartTime(slot)}"
            + $", EndTime: {campaignGachaBoxes.GetCountdownEndTime(slot)}");

    void Report(CampaignGachaBoxSlotTemplate slot, GachaBoxTO box)
    {
        var evt = new MorvicAnalyticEvent(CollectEvent)
            .Add(KestrineAnalyticsConstants.RewardSource, "CampaignGachaBox")
            .Add(Item, box.box?.idLabel)
            .Add(ItemQuantity, 1)
            .Add(RecordBox_EndTime, campaignGachaBoxes.GetCountdownEndTime(slot).ToUnixMs());
        campaignGachaBoxes.AddBoxIdsIntoAnalytic(evt);
        deluxeBeatmaps.PopulateCollectAnalytics(evt);
        analytics.Track(evt);
        // Execute calls this method only if analytics are enabled, so the test event needs both
        // that and this flag.
        if (!featureFlags.SendNextGenAnalyticsTestEvent) return;
        var attributes = AnalyticsUtils.CreateTestEventAttributes(gameConfig.Root, fromServer: true);
        // Distinguishes this event from the one that is sent when the player sets a name.
        attributes.filledInt = 1;
        analytics.Track(KestrineAnalyticsConstants.testNextGenStructureEvent, attributes);
    }
}
