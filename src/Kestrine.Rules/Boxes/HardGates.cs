namespace Kestrine.Rules.Boxes;

/// <summary>
/// Keeps the player from starting songs while all box slots are full. An active pass lifts this for a time, a watched ad for one song.
/// </summary>
public sealed class HardGates(MyProfileTO profileTO)
{
    /// <summary>A pass still counts for this long after its end, since it may end while a song loads.</summary>
    static readonly TimeSpan startTimeAllowance = TimeSpan.FromMinutes(2);

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public PlayerHardGates Data { get; } = profileTO.hardGates ??= new(profileTO.Root);

    public bool HardGateFeatureEnabled => featureFlags.HardGateEnabled;
    public bool HardGateValidationEnabled => Settings.hardGateValidationEnabled;
    public ShopItemTemplate[] HardGatePassShopItemList => Settings.hardGatePassShopItemList;
    public bool HardGatePassShopBundleEnabled =>
        featureFlags.HardGateEnabled && featureFlags.HardGatePassShopBundleEnabled && HardGatePassShopItemList.Length > 0;

    public DateTime HardGatePassExpiryTime { get => Data.hardGatePassExpiry; set => Data.hardGatePassExpiry = value; }
    public TimeSpan HardGatePassTimeLeft => HasActiveHardGatePassNow() ? HardGatePassExpiryTime - Now : TimeSpan.Zero;

    CampaignGachaBoxesSettings Settings => gameConfig.CampaignGachaBoxesSettings;
    DateTime Now => kestrineTime.Timestamp;

    public bool IsUserHardGated() => IsGated(HasActiveHardGatePassNow());
    public bool IsUserHardGated_WithStartTimeAllowance() => IsGated(HasActiveHardGatePassNowWithAllowance());
    public bool IsUnblockedByWatchingAd() => Data.hardGateUnblockedByAd;
    public bool HasActiveHardGatePassNow() => Now < HardGatePassExpiryTime;
    public bool HasActiveHardGatePassNowWithAllowance() => Now < HardGatePassExpiryTime + startTimeAllowance;
    public bool CanContributeToSlots() => campaignGachaBoxes.CanContributeToSlots();
    public bool UserCampaignCanGetIntoHardGateSituation() =>
        featureFlags.HardGateEnabled && (CanContributeToSlots() || AtLeastOneSlotCanBeUnlocked());

    /// <summary>Whether any slot's box has something to give. If none has, full slots don't keep the player from playing.</summary>
    public bool AtLeastOneSlotCanBeUnlocked() => campaignGachaBoxes.GetActiveSlots().Exists(slot => TestIsSlotValid(slot.template));

    public bool TestIsSlotValid(CampaignGachaBoxSlotTemplate? slotTemplate) =>
        campaignGachaBoxes.GetGachaBox(slotTemplate) is { } box && gachaBoxSystem.HasSongToGiveFrom(box, slotTemplate);

    public bool HardGateWatchAdToPlayEnabled =>
        Settings.hardGateAdToPlayMaxCount >= 1 && Settings.hardGateAdToPlayMaxCountDuration > TimeSpan.Zero
        && userVideoAds.ActiveVideoAdsProfile?.hardGateSettings is { enabled: true } settings
        && requirements.IsRequirementsMet(settings.canShowRequirement);

    public bool CanWatchAdToUnblockNow()
    {
        if (!HardGateWatchAdToPlayEnabled) return false;
        var windowStart = (Now - Settings.hardGateAdToPlayMaxCountDuration).ToUnixMs();
        return Data.hardGateAdWatchTimes.Count(time => time >= windowStart) < Settings.hardGateAdToPlayMaxCount;
    }

    public void Cmd_ConsumeHardGatePassReward(
        HardGatePassRewardTemplate rewardTemplate, Transaction transaction, TransactionStep? parentStep) =>
        AddPassTime(rewardTemplate.duration, new BasicRewardTransactionStep(rewardTemplate), transaction, parentStep);

    public void Cmd_ConsumeUnlmitedPlayReward(UnlimitedPlayRewardTO rewardTo, Transaction transaction, TransactionStep? parentStep) =>
        AddPassTime(rewardTo.unlimitedPlayTime, new UnlimitedPlayTransactionStep(rewardTo), transaction, parentStep);

    public void Cmd_WatchedAdToUnblock()
    {
        if (!CanWatchAdToUnblockNow())
        {
            Logger.Error(ErrorCodes.HardGate_WatchedAdButNotAvailable, "Cmd_WatchedAdToUnblock but it is not allowed atm.");
            return;
        }
        // Only as many timestamps are kept as ads are allowed, so the oldest one may have to be removed.
        var times = Data.hardGateAdWatchTimes;
        var max = Settings.hardGateAdToPlayMaxCount;
        if (times.Count > max) times.RemoveRange(0, times.Count - max);
        if (times.Count == max) times.Remove(times.Min());
        times.Add(Now.ToUnixMs());
        Data.hardGateUnblockedByAd = true;
    }

    /// <summary>Unblocks the player after an ad that was still running when the game was closed.</summary>
    public bool Cmd_RecoveryAtStartUp_WatchedAdToUnblock()
    {
        if (!CanWatchAdToUnblockNow()) return false;
        Cmd_WatchedAdToUnblock();
        return true;
    }

    /// <summary>Uses up the ad that unblocked the player, since an ad only allows one song.</summary>
    public void Cmd_OnPlayerStartedSong() => Data.hardGateUnblockedByAd = false;

    bool IsGated(bool hasPass) =>
        featureFlags.HardGateEnabled && !Data.hardGateUnblockedByAd && !hasPass && !CanContributeToSlots() && AtLeastOneSlotCanBeUnlocked();

    /// <summary>Extends the hard gate pass, or starts a new one if it has ended.</summary>
    void AddPassTime(TimeSpan duration, TransactionStep step, Transaction transaction, TransactionStep? parentStep)
    {
        var oldTimeLeft = HardGatePassTimeLeft;
        HardGatePassExpiryTime = Now + oldTimeLeft + duration;
        transaction.AddStep(step, parentStep);
        events.Dispatch(new HardGatePassTimeAddedEvent(
            RewardSourceData.CreateFromRewardSystemSource(transaction), duration, oldTimeLeft, HardGatePassTimeLeft,
            HardGatePassExpiryTime));
    }
}

public readonly record struct HardGatePassTimeAddedEvent(
    RewardSourceData rewardData, TimeSpan timeAdded, TimeSpan oldPassTimeLeft, TimeSpan newPassTimeLeft, DateTime newPassExpireTime);
