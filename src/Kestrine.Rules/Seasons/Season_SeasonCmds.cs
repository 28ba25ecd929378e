namespace Kestrine.Rules.Seasons;

/// <summary>What changes a season: points, levels, the pass.</summary>
public sealed class Season_SeasonCmds
{
    // empty yet: the season's owner fills these in
    public void ClaimPremiumPass(SeasonPremiumPassRewardTemplate template, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource) { }
    public void Cmd_OnCurrencyGiven(CurrencyDefinition currency, int amount) { }
    public void TryMigratePointsThresholdChanges() { }
    public void SongEnded(SongCompletedData data) { }
}
