using System.Globalization;

namespace Kestrine.Automation.Values;

/// <summary>An operand in a script. It is evaluated when a step runs, with the variables' values at that time.</summary>
public interface ITrialwickValue
{
    object? ToObject();
    string? ToString();
    bool ToBoolean();
}

public sealed class TrialwickStringValue(string strValue, TrialwickScenarioDefines defines) : ITrialwickValue
{
    /// <summary>The text as written in the script, with its brackets.</summary>
    public string Raw => strValue;
    public object ToObject() => defines.ApplyReplacer(strValue);
    public override string ToString() => defines.ApplyReplacer(strValue);
    public bool ToBoolean() => ITrialwickValueExtensions.ReadBoolean(ToString());
}

/// <summary>A decimal number in a script. Its text is formatted as players see it, in the game's current language.</summary>
public sealed class TrialwickDecimalValue(float number) : ITrialwickValue
{
    public object ToObject() => number;
    public override string ToString() => ITrialwickValueExtensions.TextOf(number);
    public bool ToBoolean() => false;
}

public sealed class TrialwickReferenceValue(string referenceToken, TrialwickScenarioDefines defines) : ITrialwickValue
{
    public string ReferenceToken => referenceToken;
    public object? ToObject() => defines.ReadReference(referenceToken);
    public override string ToString() => ITrialwickValueExtensions.TextOf(ToObject());
    public bool ToBoolean() => ITrialwickValueExtensions.ReadBoolean(ToString());
}

public sealed class TrialwickBooleanValue(bool booleanValue) : ITrialwickValue
{
    public object ToObject() => booleanValue;
    public override string ToString() => booleanValue.ToString();
    public bool ToBoolean() => booleanValue;
}

public sealed class TrialwickValueList(IEnumerable<ITrialwickValue> values) : ITrialwickValue
{
    public IReadOnlyList<ITrialwickValue> ValueList { get; } = [.. values];
    public object ToObject() => ValueList;
    public override string ToString() => ITrialwickValueExtensions.TextOf(ValueList);
    public bool ToBoolean() => ValueList.Count > 0;
}

public sealed class TrialwickObjectValue(object objValue) : ITrialwickValue
{
    public object ObjectValue => objValue;
    public object ToObject() => objValue;
    public override string ToString() => objValue.ToString() ?? "";
    public bool ToBoolean() => ITrialwickValueExtensions.ReadBoolean(ToString());
}

/// <summary>Converts operands. A text that is no number throws, which ends the step.</summary>
public static class ITrialwickValueExtensions
{
    public static string GetStringValue(this ITrialwickValue value) => value.ToString() ?? "";

    public static int GetIntValue(this ITrialwickValue value) => checked((int)value.GetLongValue());

    // Numbers read from the screen are formatted in the player's language. Numbers in a script's quotes are written like "-1.5" in every
    // language.

    public static long GetLongValue(this ITrialwickValue value)
    {
        const NumberStyles OnScreen = NumberStyles.AllowThousands | NumberStyles.AllowLeadingSign;
        if (value.ToObject() is bool flag) return flag ? 1 : 0;
        if (long.TryParse(value.ToString(), OnScreen, CultureInfo.CurrentCulture, out var number)) return number;
        if (long.TryParse(value.ToString(), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out number)) return number;
        throw IsNoNumber(value);
    }

    public static float GetFloatValue(this ITrialwickValue value)
    {
        if (value.ToObject() is bool flag) return flag ? 1 : 0;
        if (float.TryParse(value.ToString(), NumberStyles.Float, CultureInfo.CurrentCulture, out var number)) return number;
        if (float.TryParse(value.ToString(), NumberStyles.Float, CultureInfo.InvariantCulture, out number)) return number;
        throw IsNoNumber(value);
    }

    static FormatException IsNoNumber(ITrialwickValue value) => new("String cannot return numerical values: " + value);

    public static bool ReadBoolean(string text) => text.Equals("true", StringComparison.OrdinalIgnoreCase);

    public static string TextOf(object? found) => found switch
    {
        IReadOnlyList<ITrialwickValue> list => string.Join(' ', list),
        IFormattable number => number.ToString(null, CultureInfo.CurrentCulture),
        _ => found?.ToString() ?? "",
    };
}
