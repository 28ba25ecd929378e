using System.Text.RegularExpressions;

namespace Kestrine.Automation.Interface;

/// <summary>Tests whether a label shows a translation whose key contains the given text.</summary>
public sealed class TranslationIsConditional : TrialwickConditionalStatement<Translation_is_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue targetTranslationValue = null!;

    protected override void Setup(Translation_is_conditionalContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        targetTranslationValue = ReadValue(context.value());
    }

    protected override bool Test() => targetTranslationValue.GetStringValue() is { Length: > 0 } pattern
        && objectPath.GetComponent<TamberText>() is { } text
        && Regex.IsMatch(text.LocalisedKey, pattern, RegexOptions.IgnoreCase | RegexOptions.CultureInvariant);

    public override string Explain() => objectPath.GetComponent<TamberText>() is { } text
        ? $"{objectPath} translation does not match. Couldn't match '{targetTranslationValue}' with '{text.LocalisedKey}'"
        : $"Can't find TamberText component at: {objectPath}.{objectPath.Diagnose(typeof(TamberText))}";
}

/// <summary>Stores the path of the object that shows a certain text. Of several such objects, the last one counts.</summary>
public abstract class FindByTextStep<T> : TrialwickStep<T> where T : ParserRuleContext
{
    TrialwickObjectPath? optionalObjectPath;
    ITrialwickValue textValue = null!;
    TrialwickReferenceValue? defineTokenValue;

    protected void Read(Object_pathContext? path, ValueContext[] values)
    {
        if (path != null) optionalObjectPath = ReadObjectPath(path);
        textValue = ReadValue(values[0]);
        defineTokenValue = ReadReferenceValue(values[1]);
    }

    protected abstract string GetText(Vantor.UI.TextLabel label);

    protected override void RunAction()
    {
        if (Labels.Find(optionalObjectPath?.ToString(), textValue.GetStringValue(), GetText, valueFactory).LastOrDefault() is { } found)
            scenarioDefines.SetTokenValue(defineTokenValue, TrialwickObjectPath.Describe(found.Object));
    }
}

public sealed class GameFindTextObjectStep : FindByTextStep<Find_text_object_stepContext>
{
    protected override void Setup(Find_text_object_stepContext context) => Read(context.object_path(), context.value());
    protected override string GetText(Vantor.UI.TextLabel label) => label.Text;
}

public sealed class FindTranslationObjectStep : FindByTextStep<Find_translation_object_stepContext>
{
    protected override void Setup(Find_translation_object_stepContext context) => Read(context.object_path(), context.value());
    protected override string GetText(Vantor.UI.TextLabel label) => label is TamberText { LocalisedKey: var key } ? key : "";
}

static class Labels
{
    /// <summary>
    /// Returns the active labels whose whole text matches a pattern. Searches only below the object with the path <paramref name="below"/>,
    /// or everywhere if the path is null. An empty pattern matches no label.
    /// </summary>
    public static IEnumerable<Vantor.UI.TextLabel> Find(
        string? below, string pattern, Func<Vantor.UI.TextLabel, string> getText, TrialwickValueFactory valueFactory)
    {
        if (pattern == "") return [];
        TrialwickObjectPath path = new(valueFactory.CreateFromString(below == null ? "..." : below.TrimEnd('/') + "/..."));
        return ObjectFinderUtils.GetComponents<Vantor.UI.TextLabel>(path.GetDynamicPath())
            .Where(label => label.Object.ActiveInHierarchy && TrialwickComparison.TestTextMatches(getText(label), pattern));
    }
}
