namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives profile pictures, and sees to it that everybody wears one.</summary>
public sealed class ProfileIconsSystem
{
    // empty yet
    public LiveOpsProfileIconTemplate? CurrentIcon => null;
    public void Cmd_OnSessionStarted() { }
    public void Cmd_EnsureIconSet() { }
    public void Cmd_EnsureStartingIconsOwned() { }
    public void Cmd_SetProfileIcon(LiveOpsProfileIconTemplate? profileIcon) { }
    public void Cmd_UnlockProfileIcon(LiveOpsProfileIconTemplate profileIconTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource) { }
}
