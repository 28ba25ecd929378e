/*
 * Collects the problems found in one named system and keeps the most severe as the overall result,
 * which starts as Pass.
 */
namespace Kestrine.Rules.LiveOps;

/// <summary>What is wrong with something that was configured for players while the game runs.</summary>
public sealed class LiveOpsValidationResult
{
    /// <summary>
    /// The order matters: AddFail treats a lower value as worse.
    /// </summary>
    public enum ResultType { FailFatal = 0, FailNonFatal = 1, Pass = 2 }

    public readonly record struct FailDetails(ResultType Result, string Details);

    readonly List<FailDetails> fails = [];

    LiveOpsValidationResult(string systemName) => SystemName = systemName;

    public string SystemName { get; }
    /// <summary>The worst of all.</summary>
    public ResultType Result { get; private set; } = ResultType.Pass;
    public IReadOnlyList<FailDetails> Fails => fails;
    public bool Pass => Result == ResultType.Pass;
    /// <summary>
    /// A non-fatal fail makes Pass false but leaves this true.
    /// </summary>
    public bool CanUse => Result != ResultType.FailFatal;

    public static LiveOpsValidationResult Create(string systemName) => new(systemName);

    public void AddFail(ResultType resultType, string text)
    {
        if (resultType == ResultType.Pass) return;
        fails.Add(new(resultType, text));
        // After FailNonFatal (1) and FailFatal (0), a further FailNonFatal leaves the result at 0.
        if (resultType < Result) Result = resultType;
    }
}
