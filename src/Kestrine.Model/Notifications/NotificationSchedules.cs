/*
 * Adds schedules for challenges, live events, periodic checks and shop items to the
 * PlatformNotificationSchedule family. The base class supplies the id, the display limit, the
 * enabled switch and the general notificationOptions, and each kind here adds its own templates,
 * timings or conditions. Live event and shop schedules use TimedRegionNotification entries, which
 * carry both a time rule and the template to show. A new kind needs a number that no other
 * schedule has, including 2 to 4, 100, 101 and 103, which are declared elsewhere in the namespace.
 */
namespace Kestrine.Model.Notifications;

[Kind(102)]
public partial class ChallengeNotificationSchedule : PlatformNotificationSchedule
{
    [F(1), Unread] public partial PlatformNotificationTemplate? ChallengesHalfFullNotification { get; set; }
    [F(2), Unread] public partial PlatformNotificationTemplate? ChallengesFullNotification { get; set; }
    [F(3), Unread] public partial PlatformNotificationTemplate? StartedChallengeExpiringSoonNotification { get; set; }
    [F(4), Unread] public partial PlatformNotificationTemplate? UnclaimedQuestsNotification { get; set; }
    [F(5), Unread] public partial PlatformNotificationTemplate? UnclaimedSongsNotification { get; set; }
    [F(6), Unread] public partial TimeSpan timeBeforeExpireWarningNotifications { get; set; }
    [F(7), Unread] public int numQuestsForHalfFullWarning;
    [F(8), Unread] public int numQuestsForFullWarning;
    [F(9)] public partial PlatformNotificationTemplate? NewFeaturedSongNotification { get; set; }
    [F(10), Unread] public partial PlatformNotificationTemplate? NewChallengesAvailableNotification { get; set; }
    [F(11), Unread] public int NumNewChallengeAvailableNotificationsToGive;
    [F(12)] public partial PlatformNotificationTemplate? CampaignGachaBoxReadyToClaimNotification { get; set; }
    [F(13)] public partial PlatformNotificationTemplate? CampaignGachaBoxReadyToClaimReminderNotification { get; set; }
    [F(14)] public partial PlatformNotificationTemplate? UnUnlockedCampaignGachaBoxesNotification { get; set; }
    [F(15)] public partial PlatformNotificationTemplate? UnclaimedCampaignGachaBoxesNotification { get; set; }
    /// <summary>
    /// The only delay declared for a gacha box reminder: the final box has its own reminder
    /// template, but no delay field of its own.
    /// </summary>
    [F(16)] public partial TimeSpan DelayBeforeCampaignGachaBoxReadyToClaimReminderNotification { get; set; }
    [F(17), Unread] public partial PlatformNotificationTemplate? VenueEndedNotification { get; set; }
    [F(18), Unread] public partial PlatformNotificationTemplate? VenueCooldownEndedNotification { get; set; }
    [F(19)] public partial PlatformNotificationTemplate? FinalCampaignGachaBoxReadyToClaimNotification { get; set; }
    [F(20)] public partial PlatformNotificationTemplate? FinalCampaignGachaBoxReadyToClaimReminderNotification { get; set; }
}

[Kind(104)]
public partial class LiveOpsEventNotificationSchedule : PlatformNotificationSchedule
{
    /// <summary>
    /// A List, so entries can be added in place, whereas the leaderboard arrays have a fixed length
    /// and must be replaced as a whole.
    /// </summary>
    [F(1)] public List<TimedRegionNotification> ShuffleEventNotifications;
    /// <summary>
    /// Separate from the inherited enabled, which belongs to the whole schedule. With its own flag,
    /// one type of event can be turned off while its entries are kept.
    /// </summary>
    [F(2)] public bool ShuffleEventNotificationsEnabled;
    [F(3)] public bool LeaderboardEventNotificationsEnabled;
    /// <summary>
    /// The three leaderboard arrays cover different phases of an event but share one flag,
    /// LeaderboardEventNotificationsEnabled, so a single phase can be silenced only by emptying its
    /// array.
    /// </summary>
    [F(4)] public TimedRegionNotification[] LeaderboardEvt_InitialSegmentNotifications;
    [F(5)] public TimedRegionNotification[] LeaderboardEvt_LaterSegmentNotifications;
    [F(6)] public TimedRegionNotification[] LeaderboardEvt_EndingCoolOffNotifications;
    [F(7)] public bool TotaliserrEventNotificationsEnabled;
    [F(8)] public List<TimedRegionNotification> TotaliserEventNotifications;
}

[Kind(105)]
public partial class PeriodicRequirementSchedule : PlatformNotificationSchedule
{
    /// <summary>
    /// The same field as in PeriodicSchedule, but this class doesn't derive from it, so a type
    /// check for PeriodicSchedule won't match this kind.
    /// </summary>
    [F(1, Always)] public partial TimeSpan FireAfter { get; set; }
    [F(2)] public RequirementTemplate? requirement;
}

[Kind(106)]
public partial class ShopItemNotificationSchedule : PlatformNotificationSchedule
{
    [F(1)] public List<TimedRegionNotification> ShopItemNotifications;
    /// <summary>
    /// Category and purchasable are independent and can both be null, so handle a schedule that has
    /// only one of them, or neither.
    /// </summary>
    [F(2)] public partial ShopCategoryTemplate? ShopCategory { get; set; }
    [F(3)] public partial BasePurchasableTemplate? Purchasable { get; set; }
}
