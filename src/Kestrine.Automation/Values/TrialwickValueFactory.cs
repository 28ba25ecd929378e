/*
 * Converts parsed script values into operands. Those that can contain names receive the shared
 * defines, so they are resolved when read and not here.
 */
using System.Globalization;

namespace Kestrine.Automation.Values;

public sealed class TrialwickValueFactory
{
    [Inject] readonly TrialwickScenarioDefines defines = null!;

    /// <summary>
    /// A single piece stays a plain operand; any other number of pieces becomes a list.
    /// </summary>
    public ITrialwickValue CreateFromContext(ValueContext value) =>
        value.value_def() is [var one] ? CreateFromContext(one) : CreateFromList(value.value_def().Select(CreateFromContext));

    public ITrialwickValue CreateFromContext(Value_defContext piece)
    {
        // Only the quotes are removed. Brackets stay, since ApplyReplacer finds names by them.
        if (piece.STRING_LITERAL() is { } text) return CreateFromString(text.GetText().Replace("\"", ""));
        if (piece.DEFINE_LITERAL() is { } define) return CreateFromReference(define.GetText().Replace("[", "").Replace("]", ""));
        if (piece.boolean() is { } flag) return CreateFromBoolean(flag.TRUE() != null);
        // Whole numbers become text in plain digits, so "007" turns into "7".
        if (piece.NUMBER() is { } number)
            return CreateFromString(long.Parse(number.GetText(), CultureInfo.InvariantCulture).ToString(CultureInfo.InvariantCulture));
        return new TrialwickDecimalValue(float.Parse(piece.GetText(), CultureInfo.InvariantCulture));
    }

    public TrialwickStringValue CreateFromString(string text) => new(text, defines);
    public TrialwickReferenceValue CreateFromReference(string name) => new(name, defines);
    public static TrialwickValueList CreateFromList(IEnumerable<ITrialwickValue> values) => new(values);
    public static TrialwickObjectValue CreateFromObject(object found) => new(found);
    public static TrialwickBooleanValue CreateFromBoolean(bool flag) => new(flag);
}
