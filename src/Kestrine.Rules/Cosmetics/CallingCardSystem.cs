namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives banners, and sees to it that everybody wears one.</summary>
public sealed class CallingCardSystem
{
    // empty yet
    public void Cmd_OnSessionStarted() { }
    public void Cmd_SanitiseCallingCards() { }
    public void Cmd_AssignRandomUnlockedCallingCard() { }
    public void Cmd_SetCallingCard(CallingCardTemplate? callingCard) { }
    public void Cmd_Migrate15_to_16() { }
    public void Cmd_UnlockCallingCard(CallingCardTemplate callingCardTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource) { }
    public CallingCardTemplate? GenerateStartingBannerFromPlayerClide(string clide) => null;
}
