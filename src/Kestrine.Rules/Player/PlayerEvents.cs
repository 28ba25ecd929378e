/*
 * Declares the events about the player's basic info, name, picture, attribution and Apple Music
 * rewards; those without parameters only signal a change.
 */
namespace Kestrine.Rules.Player;

public readonly record struct BasicProfileInfoChangedEvent;
/// <summary>
/// PlayerNames dispatches this with the stored name, which lacks the number after the divider.
/// </summary>
public readonly record struct NameChangedEvent(string NewName);
public readonly record struct PlayerNameChangedEvent;
public readonly record struct CustomProfileImageUnsetEvent;
/// <summary>Values that stay the same are null.</summary>
public readonly record struct AppAttributionUpdatedEvent(string? Campaign, string? Creative, string? AdSet);
public readonly record struct AppleMusicRewardEvent(Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
public readonly record struct AppleMusicFallbackRewardEvent(Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
