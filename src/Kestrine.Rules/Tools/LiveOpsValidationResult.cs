/*
 * Collects the problems that a check of live content finds, and keeps the worst severity as the
 * overall result. A result begins as Pass, and AddFail stores each problem and lowers Result
 * through GetNewResult, so it can't improve again. Callers then read CanUse for the decision and
 * ResultString for the report.
 */
namespace Kestrine.Rules.Tools;

/// <summary>The problems found in live content, such as a bundle or an event.</summary>
public sealed class LiveOpsValidationResult
{
    /// <summary>
    /// The numbers are an order, worst first: GetNewResult compares them, so a new value must be
    /// placed by its severity.
    /// </summary>
    public enum ResultType { FailFatal = 0, FailNonFatal = 1, Pass = 2 }

    public readonly record struct FailDetails(ResultType Result, string Details)
    {
        public string ResultAsString() =>
            Result switch { ResultType.FailFatal => "FATAL FAIL", ResultType.FailNonFatal => "WARNING", _ => Result.ToString() };
    }

    readonly List<FailDetails> fails = [];

    LiveOpsValidationResult(string systemName) => SystemName = systemName;

    public string SystemName { get; }
    /// <summary>The worst result so far.</summary>
    public ResultType Result { get; private set; } = ResultType.Pass;
    public IReadOnlyList<FailDetails> Fails => fails;
    public bool Pass => Result == ResultType.Pass;
    /// <summary>
    /// Warnings alone don't prevent use: FailNonFatal makes Pass false but leaves this true.
    /// </summary>
    public bool CanUse => Result != ResultType.FailFatal;

    public static LiveOpsValidationResult Create(string systemName) => new(systemName);

    public void AddFail(ResultType resultType, string text)
    {
        // A pass isn't a problem, so it mustn't enter the list.
        if (resultType == ResultType.Pass) return;
        fails.Add(new(resultType, text));
        Result = GetNewResult(Result, resultType);
    }

    /// <summary>Returns the worse of two results.</summary>
    public static ResultType GetNewResult(ResultType previous, ResultType next) => next < previous ? next : previous;

    /// <summary>Lists all problems, one per line.</summary>
    public string ResultString() => Pass ? SystemName + ": All Tests Passed" : string.Concat(
        fails.Select(fail => $"  [{fail.ResultAsString()}] {(string.IsNullOrEmpty(fail.Details) ? "<UNKNOWN>" : fail.Details)}\n")
            .Prepend(SystemName + ": Test(s) Failed:\n"));
}
