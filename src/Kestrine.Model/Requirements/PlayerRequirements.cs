namespace Kestrine.Model.Requirements;

public enum VideoAdsConsentRequirementType : byte { Unimportant, ConsentPopup, NoConsentPopup }

[Kind(2)]
public partial class RequireTimeSinceProfileCreated : RequirementItem
{
    [F(1)] public partial TimeSpan durationSinceProfileCreation { get; set; }
    /// <summary>With GreaterThan, the profile must be older than durationSinceProfileCreation. With None, any age will do.</summary>
    [F(2)] public ComparisonOperator comparer;
}

[Kind(11)]
public partial class RequireUsernameSet : RequirementItem
{
    [F(1)] public bool needsToBeSet;
}

[Kind(16)]
public partial class RequireHyidLogin : RequirementItem
{
    [F(1)] public bool requiresLoggedIn;
    [F(2)] public bool requiresNotLoggedIn;
    [F(3)] public bool requireFeatureEnabled = true;
    /// <summary>The shortest time since the player was last asked to log in; 0 accepts any.</summary>
    [F(4)] public partial TimeSpan minTimeSinceLastLoginPrompt { get; set; }
}

[Kind(19)]
public partial class RequirePushNotificationPermission : RequirementItem
{
    /// <summary>True if notifications have to be off, false if they have to be on.</summary>
    [F(1)] public bool shouldNeedPermission;
    /// <summary>The shortest time since the player was last asked for the permission; 0 accepts any.</summary>
    [F(2)] public partial TimeSpan minTimeSinceLastPrompt { get; set; }
    /// <summary>The requirement fails after this many requests for the permission on this device; 0 means no limit.</summary>
    [F(3)] public int maxDevicePromptCount;
}

[Kind(30)]
public partial class RequireShowdown : RequirementItem
{
    [F(1)] public YesNoAny unlocked;
    [F(2)] public YesNoAny active;
    [F(3)] public YesNoAny hasUnplayedSongsAndEnergy;
    [F(5)] public int joinedCount;
    [F(6)] public ComparisonOperator joinedCountComparer;
    [F(7)] public int playedSongCount;
    [F(8)] public ComparisonOperator playedSongCountComparer;
}

[Kind(35)]
public partial class RequireTimeSinceLastLogin : RequirementItem
{
    /// <summary>Compared with the time since the player's last login.</summary>
    [F(1)] public partial TimeSpan timeSinceLogin { get; set; }
    /// <summary>With None, <see cref="timeSinceLogin"/> is ignored.</summary>
    [F(2)] public ComparisonOperator comparison;
}

[Kind(40)]
public partial class RequireVideoAdsInitialisation : RequirementItem
{
    [F(2)] public VideoAdsConsentRequirementType trackingConsent;
}

[Kind(45)]
public partial class RequireHardGate : RequirementItem
{
    /// <summary>Whether the player can't play songs because all slots are full.</summary>
    [F(1)] public YesNoAny hardGatedNow;
    [F(2)] public YesNoAny requiresPassActive;
    [F(3)] public YesNoAny shopBundleEnabled;
    [F(4)] public YesNoAny canEverBeHardGated;
    [F(5)] public partial TimeSpan activePassTimeLeft { get; set; }
    [F(6)] public ComparisonOperator activePassTimeLeftComparer;
}

[Kind(46)]
public partial class RequirePlatform : RequirementItem
{
    [F(1)] public Platform platform;
}

[Kind(47)]
public partial class RequireSeasonState : RequirementItem
{
    /// <summary>Compared with the time that is left in the season.</summary>
    [F(2)] public partial TimeSpan timeLeft { get; set; }
    /// <summary>With None, <see cref="timeLeft"/> is ignored.</summary>
    [F(3)] public ComparisonOperator timeLeftComparison;
    /// <summary>Compared with the player's level, counted from 0.</summary>
    [F(4)] public int levelIndex;
    /// <summary>With None, <see cref="levelIndex"/> is ignored.</summary>
    [F(5)] public ComparisonOperator levelIndexComparison;
    [F(6)] public YesNoAny seasonActive;
    [F(7)] public YesNoAny seasonAvailable;
    [F(8)] public YesNoAny premiumPassActive;
    [F(9)] public int totalPoints;
    /// <summary>With None, <see cref="totalPoints"/> is ignored.</summary>
    [F(10)] public ComparisonOperator totalPointsComparison;
    [F(11)] public YesNoAny featureEnabled;
    [F(13)] public YesNoAny activeSeasonShouldChangeNow;
}

[Kind(48)]
public partial class RequireLiveOpsEvent : RequirementItem
{
    [F(1)] public YesNoAny hasAnyEvent;
    /// <summary>Whether there is a running event in which the player can still play.</summary>
    [F(3)] public YesNoAny canProgress;
    [F(4)] public YesNoAny featureEnabled;
}

[Kind(50)]
public partial class RequireTaggedUI : RequirementItem
{
    [F(1)] public partial FtueTriggerableTemplate[] requiredTriggerables { get; set; }
}

[Kind(53)]
public partial class RequireIAP : RequirementItem
{
    [F(1)] public YesNoAny hasMadePurchase;
    /// <summary>If hasMadePurchase is Yes, the last purchase must be at most this long ago; 0 accepts any time.</summary>
    [F(2)] public partial TimeSpan purchaseWithinDateTime { get; set; }
}

[Kind(54)]
public partial class RequireVideoAds : RequirementItem
{
    [F(1)] public YesNoAny videoAdsFeatureEnabled;
    [F(2)] public YesNoAny videoAdsInitialised;
    [F(3)] public YesNoAny resultsAdEnabled;
    [F(6)] public YesNoAny resultsAdAvailableToShow;
    [F(7)] public YesNoAny continueGameplayAdEnabled;
    [F(8)] public YesNoAny continueGameplayAdAvailableToShow;
    [F(9)] public YesNoAny campaignBoxSpeedupAdEnabled;
    [F(10)] public YesNoAny campaignBoxSpeedupAdAvailableToShow;
    [F(11)] public YesNoAny songChoiceEventAdEnabled;
    [F(12)] public YesNoAny songChoiceEventAdAvailableToShow;
    [F(13)] public YesNoAny startSongAdEnabled;
    [F(14)] public YesNoAny startSongAdAvailableToShow;
    [F(15)] public YesNoAny videoAdsUnlockedInGame;
}

[Kind(61)]
public partial class RequireNumberOfAdsWatched : RequirementItem
{
    [F(1)] public ComparisonOperator comparer;
    [F(2)] public int targetValue;
    [F(3)] public VideoAdType videoAdType;
    /// <summary>Whether only advertisements of videoAdType count.</summary>
    [F(4)] public bool useVideoAdTypeFilter;
}

[Kind(62)]
public partial class RequireNumberOfAdsWatchedAverage : RequirementItem
{
    [F(1)] public AverageOverPeriodTO? averageOverPeriod;
    [F(2)] public ComparisonOperator comparer;
    /// <summary>The value that the average is compared with, unless averageOverPeriodComparisonTarget is set.</summary>
    [F(3)] public float value;
    [F(4)] public AverageOverPeriodTO? averageOverPeriodComparisonTarget;
}

[Kind(65)]
public partial class RequireModeSpend : RequirementItem
{
    [F(1)] public ComparisonOperator modeSpendComparer;
    [F(2)] public partial IAPSkuTemplate? modeSpend { get; set; }
}
