namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives track skins, and sees to it that every genre has one to wear.</summary>
public sealed class TrackSkinSystem
{
    // empty yet
    public void Cmd_OnSessionStarted() { }
    public void Cmd_SanitiseTrackSkins() { }
    public void Cmd_UnlockTrackSkin(LiveOpsTrackSkinTemplate trackSkinTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource) { }
    public bool IsTrackSkinFeatureUnlocked() => false;
    public bool ShouldShowTrackSkinFeatureUnlockedFtue() => false;
}
