namespace Kestrine.Rules.Rewards;

// Empty yet: stands in until the real classes come, and goes with them. Delete the whole file then.
public sealed class Transaction;
public abstract class TransactionStep;
public readonly record struct RewardSystemOptions;
