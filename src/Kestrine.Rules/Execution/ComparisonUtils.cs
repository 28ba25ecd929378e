/*
 * Decides whether an actual value a meets a condition set by an operator and b, for numbers, dates
 * and time spans. The overloads treat the operators that need more than an order themselves, and
 * leave the rest to CompareOrder, which judges the sign of CompareTo. Matches is the counterpart
 * for bool values.
 */
namespace Kestrine.Rules.Execution;

/// <summary>Compares actual values with those that a condition requires.</summary>
public static class ComparisonUtils
{
    public static bool Compare(ComparisonOperator comp, int a, int b) => Compare(comp, (long)a, b);

    /// <summary>
    /// With b = 5, EveryNth holds for 0, 5 and 10, and EveryLastNth for 4, 9 and 14.
    /// </summary>
    public static bool Compare(ComparisonOperator comp, long a, long b) => comp switch
    {
        ComparisonOperator.EveryNth => Remainder(a, b) == 0,
        ComparisonOperator.EveryLastNth => Remainder(a, b) == b - 1,
        _ => CompareOrder(comp, a.CompareTo(b)),
    };

    /// <summary>
    /// The tolerance applies to Equal, NotEqual and EveryLastNth; the other operators compare
    /// exactly.
    /// </summary>
    public static bool Compare(ComparisonOperator comp, float a, float b, float tolerance) => comp switch
    {
        ComparisonOperator.Equal => MathF.Abs(a - b) < tolerance,
        ComparisonOperator.NotEqual => MathF.Abs(a - b) > tolerance,
        ComparisonOperator.EveryNth => a % b == 0,
        ComparisonOperator.EveryLastNth => MathF.Abs(a % b - (b - 1)) < tolerance,
        _ => CompareOrder(comp, a.CompareTo(b)),
    };

    public static bool Compare(ComparisonOperator comp, DateTime a, DateTime b) =>
        CompareOrder(RefuseNth(comp, "date time"), a.CompareTo(b));

    public static bool Compare(ComparisonOperator comp, TimeSpan a, TimeSpan b) =>
        CompareOrder(RefuseNth(comp, "TimeSpan"), a.CompareTo(b));

    /// <summary>
    /// Unless Any is expected, "is Yes expected" must equal the actual value: No with false gives
    /// false == false, a match.
    /// </summary>
    public static bool Matches(YesNoAny expectedYesNoAny, bool actualValue) =>
        expectedYesNoAny == YesNoAny.Any || expectedYesNoAny == YesNoAny.Yes == actualValue;

    static bool CompareOrder(ComparisonOperator comp, int order) => comp switch
    {
        ComparisonOperator.None => true,
        ComparisonOperator.Equal => order == 0,
        ComparisonOperator.NotEqual => order != 0,
        ComparisonOperator.LessThan => order < 0,
        ComparisonOperator.LessThanOrEqual => order <= 0,
        ComparisonOperator.GreaterThan => order > 0,
        ComparisonOperator.GreaterThanOrEqual => order >= 0,
        _ => false,
    };

    /// <summary>
    /// In C#, a % 0 throws and long.MinValue % -1 overflows, so both divisors are handled apart.
    /// With b = 0, EveryNth holds only for a = 0.
    /// </summary>
    static long Remainder(long a, long b) => b switch { 0 => a, -1 => 0, _ => a % b };

    /// <summary>
    /// CompareOrder would answer false for these operators; the exception makes the misuse visible.
    /// </summary>
    static ComparisonOperator RefuseNth(ComparisonOperator comp, string type) =>
        comp is ComparisonOperator.EveryNth or ComparisonOperator.EveryLastNth
            ? throw new InvalidOperationException($"{comp} is not supported for {type} comparison")
            : comp;
}
