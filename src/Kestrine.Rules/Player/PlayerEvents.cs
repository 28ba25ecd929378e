namespace Kestrine.Rules.Player;

public readonly record struct BasicProfileInfoChangedEvent;
public readonly record struct NameChangedEvent(string NewName);
public readonly record struct PlayerNameChangedEvent;
public readonly record struct CustomProfileImageUnsetEvent;
/// <summary>Each is absent when it stays as it was.</summary>
public readonly record struct AppAttributionUpdatedEvent(string? Campaign, string? Creative, string? AdSet);
public readonly record struct AppleMusicRewardEvent(Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
public readonly record struct AppleMusicFallbackRewardEvent(Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
