/*
 * Evaluates the comparisons that scripts make between two values. ValueComparisonConditional reads
 * both operands and the operator from the parse tree in Setup, and Test passes the stored values
 * to Evaluate whenever the condition is tested. Ordering operators compare long values, whereas
 * equality picks its method by the operands' types in AreEqual.
 */
namespace Kestrine.Automation.Running;

/// <summary>
/// INVALID has to stay first: as the zero value it is the type of a default TrialwickComparison,
/// for which Evaluate returns false.
/// </summary>
public enum TrialwickComparisonType { INVALID, GREATER, GREATEROREQUAL, LESS, LESSOREQUAL, EQUAL, NOTEQUAL }

/// <summary>
/// A comparison of two values in a script. If texts are compared, the right one is a pattern that has to match the whole left one, ignoring
/// case.
/// </summary>
public readonly record struct TrialwickComparison(TrialwickComparisonType Type)
{
    public static TrialwickComparison Create(Comparison_typeContext context) => new(ReadType(context));

    static TrialwickComparisonType ReadType(Comparison_typeContext context)
    {
        if (context.greater_than() != null) return TrialwickComparisonType.GREATER;
        if (context.greater_than_or_equal_to() != null) return TrialwickComparisonType.GREATEROREQUAL;
        if (context.less_than() != null) return TrialwickComparisonType.LESS;
        if (context.less_than_or_equal_to() != null) return TrialwickComparisonType.LESSOREQUAL;
        if (context.equals() != null) return TrialwickComparisonType.EQUAL;
        return context.not_equals() != null ? TrialwickComparisonType.NOTEQUAL : TrialwickComparisonType.INVALID;
    }

    /// <summary>
    /// NOTEQUAL is the exact opposite of EQUAL, so a change in AreEqual alters both. A type without
    /// its own case yields false.
    /// </summary>
    public bool Evaluate(ITrialwickValue a, ITrialwickValue b) => Type switch
    {
        TrialwickComparisonType.GREATER => a.GetLongValue() > b.GetLongValue(),
        TrialwickComparisonType.GREATEROREQUAL => a.GetLongValue() >= b.GetLongValue(),
        TrialwickComparisonType.LESS => a.GetLongValue() < b.GetLongValue(),
        TrialwickComparisonType.LESSOREQUAL => a.GetLongValue() <= b.GetLongValue(),
        TrialwickComparisonType.EQUAL => AreEqual(a, b),
        TrialwickComparisonType.NOTEQUAL => !AreEqual(a, b),
        _ => false,
    };

    static bool AreEqual(ITrialwickValue a, ITrialwickValue b)
    {
        var left = a.GetStringValue();
        var right = b.GetStringValue();
        // Two empty texts are equal whatever the operands' types are, before a pattern or a
        // conversion to boolean comes into play.
        if (left == "" && right == "") return true;
        if (a is TrialwickStringValue || b is TrialwickStringValue) return TestTextMatches(left, right);
        // One boolean operand is enough to convert both sides. Other values, with no string among
        // them, need the same text, case included.
        return a is TrialwickBooleanValue || b is TrialwickBooleanValue ? a.ToBoolean() == b.ToBoolean() : left == right;
    }

    /// <summary>
    /// The arguments change places here: the pattern goes first, the text to test second.
    /// </summary>
    public static bool TestTextMatches(string componentText, string compareText) => RegexHelper.RegexExactMatch(compareText, componentText);
}

public sealed class ValueComparisonConditional : TrialwickConditionalStatement<Value_comparison_conditionalContext>
{
    ITrialwickValue valueA = null!, valueB = null!;
    TrialwickComparison comparison;

    protected override void Setup(Value_comparison_conditionalContext context)
    {
        valueA = ReadValue(context.conditional_value(0).value());
        valueB = ReadValue(context.conditional_value(1).value());
        comparison = TrialwickComparison.Create(context.comparison_type());
    }

    public override string ToString() => $"{valueA} {comparison.Type} {valueB}";
    protected override bool Test() => comparison.Evaluate(valueA, valueB);
    public override string Explain() => $"The left side is '{valueA}', the right one '{valueB}'";
}
