namespace Kestrine.Rules.Conditions;

/// <summary>With all boxes full, no song starts until one is opened; or while a pass holds, or once for each ad watched.</summary>
public sealed class HardGates(MyProfileTO profileTO)
{
    public PlayerHardGates Data { get; } = profileTO.hardGates ??= new(profileTO.Root);

    // empty yet: all from here on
    public bool HardGateFeatureEnabled => false;
    public bool HardGateValidationEnabled => false;
    public bool HardGatePassShopBundleEnabled => false;
    public bool HardGateWatchAdToPlayEnabled => false;
    public TimeSpan HardGatePassTimeLeft => default;
    public DateTime HardGatePassExpiryTime { get => Data.hardGatePassExpiry; set => Data.hardGatePassExpiry = value; }
    public bool IsUserHardGated() => false;
    public bool IsUserHardGated_WithStartTimeAllowance() => false;
    public bool IsUnblockedByWatchingAd() => Data.hardGateUnblockedByAd;
    public bool HasActiveHardGatePassNow() => false;
    public bool UserCampaignCanGetIntoHardGateSituation() => false;
    public bool CanWatchAdToUnblockNow() => false;
    public void Cmd_ConsumeHardGatePassReward(HardGatePassRewardTemplate rewardTemplate, Transaction transaction, TransactionStep? parentStep) { }
    public void Cmd_ConsumeUnlmitedPlayReward(UnlimitedPlayRewardTO rewardTo, Transaction transaction, TransactionStep? parentStep) { }
    public void Cmd_WatchedAdToUnblock() { }
    public bool Cmd_RecoveryAtStartUp_WatchedAdToUnblock() => false;
    public void Cmd_OnPlayerStartedSong() { }
}
