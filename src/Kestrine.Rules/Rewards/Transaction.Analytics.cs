using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Rewards;

public sealed partial class Transaction
{
    /// <summary>The reward source that analytics report for steps of one class: the parent step's item, or a fixed text.</summary>
    public readonly record struct AnalyticsOptions(bool RewardSourceUseParentStepIdentifier, string? RewardSourceExplicit);

    // None of these is stored.
    public string? Analytics_RewardSourceString { get; set; }
    /// <summary>Steps with these sources report the transaction's name as their source.</summary>
    public List<RewardSource>? Analytics_RewardSourcesToIgnore { get; set; }
    public List<(Type StepType, AnalyticsOptions Options)>? Analytics_TransactionStepOptions { get; set; }
    public string? Analytics_PlayId { get; set; }
    public string? Analytics_IAP_ProductId { get; set; }
    public string? Analytics_IAP_PurchaseId { get; set; }
    public DateTime? Analytics_Iap_Bundle_End_Time { get; set; }
    public string? Analytics_PromoId { get; set; }
    public bool Analytics_AddBalances { get; set; }

    public string? GetAnalyticsRewardSourceString(TransactionStep step, TransactionStep? parentStep)
    {
        if (Analytics_RewardSourcesToIgnore?.Contains(step.Source) == true) return Analytics_RewardSourceString;
        foreach ((var type, var options) in Analytics_TransactionStepOptions ?? [])
        {
            if (type != step.GetType()) continue;
            var source = parentStep != null && options.RewardSourceUseParentStepIdentifier
                ? parentStep.GetAnalyticsItemId() : options.RewardSourceExplicit;
            if (source != null) return source;
        }
        return string.IsNullOrEmpty(Analytics_RewardSourceString) ? null : Analytics_RewardSourceString;
    }

    public void SetCustomAnalyticSourceForType(Type type, string sourceString)
    {
        Analytics_TransactionStepOptions ??= [];
        Analytics_TransactionStepOptions.RemoveAll(entry => entry.StepType == type);
        Analytics_TransactionStepOptions.Add((type, new(false, sourceString)));
    }

    public void AddSharedAnalyticsDataTo(MorvicAnalyticEvent evt)
    {
        if (!string.IsNullOrEmpty(Analytics_PlayId)) evt.Add(PlayId, Analytics_PlayId);
    }

    /// <summary>
    /// Adds the season and its level. The season may no longer be configured: its last rewards are often claimed after its end.
    /// </summary>
    public void AddSeasonTo(MorvicAnalyticEvent evt)
    {
        if (SeasonTrackingData is { activeSeason_id: > 0 and var season } tracking)
            evt.Add(tour_season_id, season).Add(tour_level, tracking.seasonLevelIndex + 1);
    }

    /// <summary>Reports a step to analytics before its transaction is complete.</summary>
    public void SendAnalyticsForStep(TransactionStep? transactionStep) => transactionStep?.SendAnalytic(this, analytics);
}
