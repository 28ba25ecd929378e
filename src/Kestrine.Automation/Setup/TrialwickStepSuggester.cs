namespace Kestrine.Automation.Setup;

public enum SuggestionRequirementType { SelectedObjectOnly = 0, SelectedObjectAndParents = 1 }

/// <summary>A component that a step needs on the selected object, or above it.</summary>
/// <param name="ComponentTypes">The component's possible types, the preferred ones first. Empty if any object will do.</param>
/// <param name="OptionalPathGenerator">Returns the path to write. Null for the object's own path.</param>
public sealed record SuggestionRequirementDefinition(
    string Title, Type[] ComponentTypes, SuggestionRequirementType RequirementType,
    Func<SceneObject, string>? OptionalPathGenerator = null);

/// <param name="Code">The script line. "[0]" stands for the path of the object that meets the first requirement, and so on.</param>
public sealed record SuggestionDefinition(string Title, string Code, params SuggestionRequirementDefinition[] Requirements);

/// <param name="Objects">For each of the definition's requirements, the object that meets it.</param>
public sealed record Suggestion(SuggestionDefinition Definition, IReadOnlyList<SceneObject> Objects, IReadOnlyList<string> ComponentPaths);

/// <summary>Suggests script lines that make sense for an object, for tools that help to write scripts.</summary>
public sealed class TrialwickStepSuggester(TrialwickStepSuggestionDefinitionGenerator generator)
{
    readonly IReadOnlyList<SuggestionDefinition> suggestionDefinitions = generator.GenerateSuggestionDefinitions();

    public List<Suggestion> GetSuggestions(SceneObject selectedObject)
    {
        List<Suggestion> suggestions = [];
        foreach (var definition in suggestionDefinitions)
            if (TestSuggestionDefinition(definition, selectedObject) is { } objects)
                suggestions.Add(new(definition, objects, [.. definition.Requirements.Zip(objects,
                    static (requirement, found) => (requirement.OptionalPathGenerator ?? TrialwickObjectPath.Describe)(found))]));
        return suggestions;
    }

    /// <summary>Returns an object for each requirement. Null if any requirement isn't met.</summary>
    static List<SceneObject>? TestSuggestionDefinition(SuggestionDefinition definition, SceneObject selectedObject)
    {
        List<SceneObject> objects = [];
        foreach (var requirement in definition.Requirements)
        {
            if (Find(requirement, selectedObject) is not { } found) return null;
            objects.Add(found);
        }
        return objects;
    }

    static SceneObject? Find(SuggestionRequirementDefinition requirement, SceneObject selectedObject)
    {
        if (requirement.ComponentTypes.Length == 0 || requirement.ComponentTypes.Any(type => selectedObject.Get(type)))
            return selectedObject;
        if (requirement.RequirementType == SuggestionRequirementType.SelectedObjectOnly) return null;
        foreach (var type in requirement.ComponentTypes)
            for (var above = selectedObject.Parent; above; above = above.Parent)
                if (above.Get(type)) return above;
        return null;
    }

    public static string GetSuggestionCode(Suggestion suggestion)
    {
        var code = suggestion.Definition.Code;
        for (var i = 0; i < suggestion.ComponentPaths.Count; i++) code = code.Replace($"[{i}]", suggestion.ComponentPaths[i]);
        return code;
    }
}

/// <summary>The steps that can be suggested. A game adds its own.</summary>
public class TrialwickStepSuggestionDefinitionGenerator
{
    const SuggestionRequirementType Itself = SuggestionRequirementType.SelectedObjectOnly;
    const SuggestionRequirementType OrAbove = SuggestionRequirementType.SelectedObjectAndParents;

    protected virtual Type[] ButtonTypes => [typeof(Button)];
    protected virtual Type[] ToggleTypes => [typeof(Toggle)];
    static Type[] TextTypes => [.. TrialwickConfig.Load().TextComponentTypes];

    public IReadOnlyList<SuggestionDefinition> GenerateSuggestionDefinitions() =>
        [.. GenerateTrialwickSuggestionDefinitions(), .. GenerateGameSuggestionDefinitions()];

    protected virtual IEnumerable<SuggestionDefinition> GenerateGameSuggestionDefinitions() => [];

    IEnumerable<SuggestionDefinition> GenerateTrialwickSuggestionDefinitions()
    {
        SuggestionRequirementDefinition toggle = new("Toggle Path", ToggleTypes, OrAbove);
        SuggestionRequirementDefinition scroll = new("Scroll Path", [typeof(ScrollView)], OrAbove);

        return
        [
            new("Test Object", "Test \"[0]\" is active", new SuggestionRequirementDefinition("Object Path", [], Itself)),
            new("Test Text", "\"[0]\" text is \"enter-text-here\"", new SuggestionRequirementDefinition("Text Path", TextTypes, Itself)),
            new("Test Button Interactive", "button \"[0]\" is interactive",
                new SuggestionRequirementDefinition("Button Path", ButtonTypes, Itself)),
            new("Press Button", "Press Button \"[0]\"", new SuggestionRequirementDefinition("Button Path", ButtonTypes, OrAbove)),
            new("Toggle Toggle", "Toggle \"[0]\"", toggle),
            new("Set Toggle", "Set Toggle \"[0]\" to on_or_off", toggle),
            new("Test Toggle", "Test Toggle \"[0]\" is on_or_off", toggle),
            new("Test Toggle Interactive", "Test Toggle \"[0]\" is interactive", toggle),
            new("Scroll To Object", "Scroll to \"[1]\"", scroll, new SuggestionRequirementDefinition("Object Path", [], Itself)),
            new("Scroll To Text", "Scroll \"[1]\" to text \"enter-text-here\" under \"[2]\"", scroll,
                new SuggestionRequirementDefinition("Path", [], Itself),
                new SuggestionRequirementDefinition("Text Subpath", TextTypes, Itself, GenerateScrollToTextSubPath)),
            new("Set Slider", "Set slider \"[0]\" to normalized \"enter-0-to-1-value-here\"",
                new SuggestionRequirementDefinition("Slider Path", [typeof(Slider)], OrAbove)),
        ];
    }

    /// <summary>Returns the text's path, starting inside its row of the list.</summary>
    static string GenerateScrollToTextSubPath(SceneObject text)
    {
        if (text.GetInParents<ScrollView>() is not { } list || !list) return TrialwickObjectPath.Describe(text);
        var content = list.Content is { } rows && rows ? rows.Object : list.Object;
        List<string> names = [];
        for (var above = text; above && above != content; above = above.Parent) names.Insert(0, above.Name);
        return string.Join('/', names.Count > 1 ? names[1..] : names);
    }
}

public sealed class GameStepSuggestionDefinitionGenerator : TrialwickStepSuggestionDefinitionGenerator
{
    protected override Type[] ButtonTypes => [typeof(UIButton), typeof(Button)];
    protected override Type[] ToggleTypes => [typeof(UIToggle), typeof(Toggle)];
}
