namespace Kestrine.Rules.Rewards;

/// <summary>What happened to one currency of the player.</summary>
public readonly record struct BalanceChange(int Before, int After, int Change);
