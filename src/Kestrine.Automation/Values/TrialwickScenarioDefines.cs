/*
 * Stores a scenario's named operands and resolves names in texts and references when they are
 * read. Operands call back into this class: ApplyReplacer and ReadReference both reach
 * TryGetValue, which evaluates the stored operand, and that may look up further names. The stack
 * of names being evaluated and the cycle counter are shared by these nested calls and stop endless
 * recursion. The constants are steps that are run again after each Clear.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Kestrine.Automation.Values;

/// <summary>The named values of the scenario that is playing. Texts refer to them in square brackets.</summary>
public sealed partial class TrialwickScenarioDefines
{
    [Inject] readonly TrialwickLogger logger = null!;
    [Inject] readonly TrialwickConstDefines constDefines = null!;

    readonly Dictionary<string, ITrialwickValue> defines = [];
    /// <summary>
    /// The names that are being evaluated. A name that refers to itself is an error, since evaluating it would never end.
    /// </summary>
    readonly Stack<string> expanding = new();
    /// <summary>
    /// Counts the cycles found so far. TryGetValue compares it before and after an evaluation to
    /// learn whether a nested lookup met a cycle.
    /// </summary>
    int cycles;

    /// <summary>
    /// The match is lazy, so "[a] and [b]" gives the two names a and b instead of one long name.
    /// </summary>
    [GeneratedRegex(@"\[(.+?)\]")]
    static partial Regex Brackets { get; }

    public bool HasToken(string name) => defines.ContainsKey(name);
    public ITrialwickValue? GetTokenValue(string name) => defines.GetValueOrDefault(name);

    public void SetTokenValue(ITrialwickValue? token, string text) => SetTokenValue(token, new TrialwickStringValue(text, this));
    /// <summary>
    /// The list's constructor enumerates the texts at once, but names inside each text are resolved
    /// only when the element is read.
    /// </summary>
    public void SetTokenValue(ITrialwickValue? token, IEnumerable<string> texts) =>
        SetTokenValue(token, new TrialwickValueList(texts.Select(text => new TrialwickStringValue(text, this))));

    /// <summary>
    /// Stores the operand without evaluating it. If a is set to "[b]", later changes of b also show
    /// in a.
    /// </summary>
    public void SetTokenValue(ITrialwickValue? token, ITrialwickValue value)
    {
        if (token is not TrialwickReferenceValue { ReferenceToken: var name })
        {
            logger.LogError($"Cannot assign {value} to a value that isn't a reference - {token?.GetType().FullName}");
            return;
        }
        if (name == "") logger.LogError($"Cannot assign {value} to a null value string - {name}");
        if (value is TrialwickReferenceValue other && other.ReferenceToken == name)
            logger.LogError($"Cannot assign token {name} to itself");
        defines[name] = value;
    }

    /// <summary>Removes all values but the constants.</summary>
    public void Clear()
    {
        // The values must go first, since clearing after DefineConsts would remove the constants
        // too.
        defines.Clear();
        constDefines.DefineConsts();
    }

    /// <summary>
    /// Returns false for an undefined name and for a cycle. With a = "[b]" and b = "[a]", reading a
    /// evaluates b, which asks for a again; that inner lookup fails, so the text stays "[a]".
    /// </summary>
    public bool TryGetValue(string name, out object? found)
    {
        found = "";
        if (!defines.TryGetValue(name, out var value)) return false;
        if (expanding.Contains(name))
        {
            var raw = value switch
            {
                TrialwickStringValue text => text.Raw,
                TrialwickReferenceValue other => other.ReferenceToken,
                _ => "",
            };
            cycles++;
            logger.LogError($"Cycling dependency found in define with Key: {name} - {raw}");
            return false;
        }

        var before = cycles;
        expanding.Push(name);
        // The name must leave the stack even if the evaluation throws, or each later read of it
        // would be reported as a cycle.
        try
        {
            found = value.ToObject();
            // Evaluates the list here, to find out whether it contains itself: the caller reads the list later, and would never reach its
            // end.
            if (found is IReadOnlyList<ITrialwickValue>) ITrialwickValueExtensions.TextOf(found);
        }
        finally { expanding.Pop(); }
        // A text with a cycle is finished by now, with the name left in it. A list is still
        // unevaluated, so it is refused if the counter rose.
        return cycles == before || found is not IReadOnlyList<ITrialwickValue>;
    }

    /// <summary>
    /// An undefined or cyclic name yields the name itself.
    /// </summary>
    public object? ConvertToken(string name) => TryGetValue(name, out var found) ? found : name;

    /// <summary>Replaces names in square brackets by their values. Undefined names stay as they are written.</summary>
    public string ApplyReplacer(string text)
    {
        if (!text.Contains('[')) return text;
        return Brackets.Replace(text,
            match => TryGetValue(match.Groups[1].Value, out var found) ? ITrialwickValueExtensions.TextOf(found) : match.Value);
    }

    /// <summary>Returns the value of a name. The name can also be "list.length", "list#2" or "song.Title".</summary>
    public object? ReadReference(string name)
    {
        // The dot is tested before '#'. If the part before the last dot isn't defined, ReadMember
        // returns null without logging, and a define whose full name contains the dot can still be
        // found.
        if (name.Contains('.')) return ReadMember(name) ?? ConvertToken(name);
        if (name.Contains('#')) return ReadElement(name) ?? ConvertToken(name);
        return ConvertToken(name);
    }

    object? ReadMember(string name)
    {
        var owner = name[..name.LastIndexOf('.')];
        if (!TryGetValue(owner, out var found)) return null;
        if (found is IReadOnlyList<ITrialwickValue> list && name.EndsWith(".length", StringComparison.OrdinalIgnoreCase))
            return list.Count.ToString(CultureInfo.InvariantCulture);
        var member = name.IndexOf('.') is > 0 and var dot ? name[(dot + 1)..] : "";
        if (member == "") logger.LogError("Define contains unknown '.' extension: " + name);
        else if (GetTokenValue(owner) is not TrialwickObjectValue { ObjectValue: var target })
            logger.LogError($"Define using {member} extension isn't a valid object to be used on. [{name}]");
        else if (ReflectionHelper.GetFieldOrProperty(target, member) is { } value) return value;
        else logger.LogError($"Object {owner} does not have a valid field or property called {member}");
        return null;
    }

    object? ReadElement(string name)
    {
        var array = name[..name.IndexOf('#')];
        var place = name[(name.IndexOf('#') + 1)..];
        // The index can be a define's name or a number: "list#i" with i = 2 reads the same element
        // as "list#2", the third one. Other text makes int.Parse throw.
        var index = GetTokenValue(place) is { } define ? define.GetIntValue() : int.Parse(place, CultureInfo.InvariantCulture);
        if (!TryGetValue(array, out var found) || found is not IReadOnlyList<ITrialwickValue> list)
        {
            logger.LogError("Define contains '#' index extension however it is not an array: "
                + $"{name} - [Type:{GetTokenValue(array)?.GetType().FullName}]");
            return null;
        }
        if (index >= 0 && index < list.Count) return list[index].ToObject();
        logger.LogWarning($"Trying to get index {index} in array {array}, however it only has {list.Count} values");
        // This text isn't null, so ReadReference returns it and doesn't fall back to the name.
        return "Invalid Index";
    }
}

/// <summary>Constants that every scenario begins with.</summary>
public sealed class TrialwickConstDefines
{
    IReadOnlyList<TrialwickConstDefinitionsStep> steps = [];

    /// <summary>
    /// Keeps the steps, because Clear runs them again through DefineConsts.
    /// </summary>
    public void Setup(IReadOnlyList<TrialwickConstDefinitionsStep> steps)
    {
        this.steps = steps;
        DefineConsts();
    }

    public void DefineConsts()
    {
        foreach (var step in steps) step.RunDirect();
    }
}
