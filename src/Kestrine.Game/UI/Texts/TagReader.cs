using System.Text.Json;
using System.Text.RegularExpressions;

namespace Kestrine.Game.UI.Texts;

/// <summary>The JSON of every tag: {"tagType": "…", "data": […]}.</summary>
public sealed record TagRootData<T>(string? tagType, T[]? data);

public abstract class TagSplitSection
{
    public virtual bool IsValid => true;
}

public sealed class TagSplitSection_Text(string text) : TagSplitSection
{
    public string Text { get; private set; } = text;
    public override bool IsValid => Text != "";

    public void SetupFromText(string newText) => Text = newText;
}

public sealed class TagSplitSection_Tag(string tagJson) : TagSplitSection
{
    public string TagJson => tagJson;
    public string? TagType { get; } = Read<JsonElement>(tagJson) is { data: not null } tag ? tag.tagType : null;
    public override bool IsValid => !string.IsNullOrEmpty(TagType);

    /// <summary>Reads the tag's data. Null when it is of another type.</summary>
    public TagRootData<T>? GetData<T>() => Read<T>(tagJson);

    /// <summary>Includes fields, since the game's records store their data in fields.</summary>
    static readonly JsonSerializerOptions reading = new() { IncludeFields = true };

    static TagRootData<T>? Read<T>(string json)
    {
        try { return JsonSerializer.Deserialize<TagRootData<T>>(json, reading); }
        // Every exception is caught: the text may be invalid, or the type may not support JSON or refuse a value.
        catch (Exception) { return null; }
    }
}

/// <summary>Splits a text into plain text and tags in double brackets, which stand for buttons, counters and the like.</summary>
public static partial class TagReader
{
    public readonly record struct SplitOptions(
        bool JustTags = false, bool RemoveInvalidTags = false, bool RemoveNewlinesAroundTags = false);

    public static List<TagSplitSection> SplitIntoSections(string? input, SplitOptions options = default)
    {
        List<TagSplitSection> sections = [];
        var text = input ?? "";
        var end = 0;
        foreach (Match tag in Tag().Matches(text))
        {
            AddText(text[end..tag.Index], hasTagBehind: true);
            Add(new TagSplitSection_Tag(tag.Groups[1].Value));
            end = tag.Index + tag.Length;
        }
        AddText(text[end..], hasTagBehind: false);
        return sections;

        void AddText(string between, bool hasTagBehind)
        {
            if (options.RemoveNewlinesAroundTags && end > 0)
                between = FirstLineBreak().Replace(between, "");
            if (options.JustTags || between == "") return;
            // A lone line break before a tag still makes a section, with an empty text.
            if (options.RemoveNewlinesAroundTags && hasTagBehind)
                between = LastLineBreak().Replace(between, "");
            Add(new TagSplitSection_Text(between));
        }

        void Add(TagSplitSection section)
        {
            if (!options.RemoveInvalidTags || section.IsValid)
                sections.Add(section);
        }
    }

    [GeneratedRegex(@"\[\[(.*?)\]\]")]
    private static partial Regex Tag();

    [GeneratedRegex(@"\A\r?\n")]
    private static partial Regex FirstLineBreak();

    [GeneratedRegex(@"\r?\n\z")]
    private static partial Regex LastLineBreak();

    public static bool HasMarkers(this string text) => text is ['[', '[', .., ']', ']'];
    public static string RemoveTagMarkersIfNecessary(this string text) => text.HasMarkers() ? text[2..^2] : text;
    public static string AddTagMarkers(this string? text) => $"[[{text?.Trim()}]]";
}
