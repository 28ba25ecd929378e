namespace Kestrine.Rules.Rewards;

/// <summary>How a transaction changed the player's balance of one currency.</summary>
public readonly record struct BalanceChange(int Before, int After, int Change);
