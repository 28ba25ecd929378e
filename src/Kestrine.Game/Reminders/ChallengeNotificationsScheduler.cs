using Kestrine.Online.Reminders;

namespace Kestrine.Game.Reminders;

/// <summary>Schedules reminders of new songs in the shop, and of record boxes that can be opened.</summary>
public sealed class ChallengeNotificationsScheduler(IPlatformNotificationSelector contentSelector, NotificationConfig config)
    : LumoraNotificationScheduler<ChallengeNotificationSchedule>(contentSelector, config)
{
    [Inject] readonly ShopSystem shopSystem = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly IMorvicTime time = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    const int FeaturedSongStagger = 30 * 60;
    static readonly TimeSpan moment = TimeSpan.FromSeconds(2);

    protected override void Plan(ChallengeNotificationSchedule schedule)
    {
        if (schedule.NewFeaturedSongNotification is { } newSong) PlanFeaturedSongs(newSong);
        PlanBoxes(schedule);
    }

    void PlanFeaturedSongs(PlatformNotificationTemplate newSong)
    {
        foreach (var item in shopSystem.GetCurrentShopItems())
        {
            if (item.GetPrecalculatedRewards()?.Rewards.Exists(static reward => reward is FeaturedSongRewardTO) != true) continue;
            var stagger = Random.Shared.Next(FeaturedSongStagger);
            Logger.InfoCh("notifications", "Adding Featured Notification with staggered offset - ", stagger, "s");
            ScheduleAtServerTime(newSong, item.GetShowEndTimeWithCheatTimeSkip().AddSeconds(stagger));
        }
    }

    void PlanBoxes(ChallengeNotificationSchedule schedule)
    {
        var slots = campaignGachaBoxes.GetActiveSlots();
        if (slots.Exists(slot => campaignGachaBoxes.CanBeClaimed(slot.template)))
            ScheduleAtServerTime(schedule.UnclaimedCampaignGachaBoxesNotification, time.ExecutionTimestamp + moment);
        if (slots.Exists(slot => campaignGachaBoxes.CanCountdownBegin(slot.template)))
            ScheduleAtServerTime(schedule.UnUnlockedCampaignGachaBoxesNotification, time.ExecutionTimestamp + moment);

        List<CampaignGachaBoxSlotTO> counting = [.. slots
            .Where(slot => campaignGachaBoxes.IsCountingDown(slot.template) && CampaignGachaBoxesSystem.SlotHasGachaBox(slot))
            .OrderBy(slot => campaignGachaBoxes.GetCountdownEndTime(slot.template))];
        foreach (var slot in counting)
        {
            var isFinal = counting.Count > 1 && slot == counting[^1];
            var end = campaignGachaBoxes.GetCountdownEndTime(slot.template);
            Dictionary<string, string> names = new() { ["box"] = slot.gachaBox!.GetBoxName(gameConfig).ToString() };
            ScheduleAtServerTime(
                (isFinal ? schedule.FinalCampaignGachaBoxReadyToClaimNotification : null)
                    ?? schedule.CampaignGachaBoxReadyToClaimNotification,
                end, names);
            ScheduleAtServerTime(
                (isFinal ? schedule.FinalCampaignGachaBoxReadyToClaimReminderNotification : null)
                    ?? schedule.CampaignGachaBoxReadyToClaimReminderNotification,
                end + schedule.DelayBeforeCampaignGachaBoxReadyToClaimReminderNotification, names);
        }
    }

    /// <param name="serverTime">
    /// The time on the game's clock. It is converted to the device's clock, which may differ from the game's.
    /// </param>
    void ScheduleAtServerTime(
        PlatformNotificationTemplate? template, DateTime serverTime, IReadOnlyDictionary<string, string>? replacements = null) =>
        ScheduleLocalNotification(template, Time.UtcNow + (serverTime - time.Now()), replacements);
}
