/*
 * Carries season changes, level-ups and premium pass claims as read-only values; the dictionary of
 * balance changes inside stays shared and mutable.
 */
namespace Kestrine.Rules.Events;

public readonly record struct Season_SeasonChangedEvent(LiveOpsSeasonTemplate LastSeason, LiveOpsSeasonTemplate NewSeason);
public readonly record struct Season_LeveledUpEvent(
    LiveOpsSeasonTemplate SeasonTemplate, int LevelIndex, bool UsedGems, Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
public readonly record struct Season_PremiumPassClaimed;
