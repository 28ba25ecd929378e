using System.Text.RegularExpressions;
using Kestrine.Model.Tutorials;

namespace Kestrine.Baker.Checks;

/// <summary>Finds lessons that would never appear, or point at nothing.</summary>
sealed partial class LessonCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        var templates = Directory.EnumerateFiles(Path.Combine(content.Folder, "templates"), "*.xml", SearchOption.AllDirectories);
        var tags = templates.SelectMany(static file => Tag().Matches(File.ReadAllText(file)))
            .Select(static tag => tag.Groups[1].Value).ToHashSet();
        foreach (var popup in content.Records.OfType<ShowTutorialPopupAction>()
            .Where(popup => popup.pointToUiElement != "" && !tags.Contains(popup.pointToUiElement)))
            content.Error(popup, $"Nothing is tagged \"{popup.pointToUiElement}\" to point at,"
                + $" only {string.Join(", ", tags.Order(StringComparer.Ordinal))}");

        var started = content.Records.SelectMany(StartedBy).ToHashSet();
        foreach (var lesson in content.Game.FtueTriggers.Where(lesson => lesson.trigger == FtueTriggerEventType.NA
            && lesson.triggers.Length == 0 && !started.Contains(lesson)))
            content.Error(lesson, $"{content.NameOf(lesson)} never comes: it needs a trigger");
    }

    /// <summary>Returns the tutorials that a record starts, by referring to them. These need no trigger of their own.</summary>
    static IEnumerable<object> StartedBy(ProtoItem record) => RecordSchema.Of(record.GetType()).Values
        .Where(static field => field.IsReference && field.Element == typeof(FtueTriggerTemplate))
        .SelectMany(field => field.Get(record) switch
        {
            System.Collections.IEnumerable list => list.Cast<object>(),
            { } one => [one],
            null => [],
        });

    [GeneratedRegex("(?:tagId|FtueUiElement elementTag|ftueTriggerId)=\"([^\"]+)\"")] private static partial Regex Tag();
}
