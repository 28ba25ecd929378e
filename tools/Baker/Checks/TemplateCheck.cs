using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Kestrine.Baker.Checks;

/// <summary>
/// Finds texts that templates name and that don't exist. Everything else in templates is checked when the game reads them.
/// </summary>
sealed partial class TemplateCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        var folder = Path.Combine(content.Folder, "templates");
        if (!Directory.Exists(folder)) return;
        var texts = content.Texts.translations.Select(static text => text.id).ToHashSet();
        foreach (var file in Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            if (AuthoredXml.Load(content, file) is not { } root) continue;
            foreach (var attribute in root.DescendantsAndSelf().Attributes()
                .Where(attribute => TextField().IsMatch(attribute.Name.LocalName) && TextId().IsMatch(attribute.Value)
                    && !texts.Contains(attribute.Value.TrimStart('@'))))
                content.Add(Finding.At(attribute, $"No text is called \"{attribute.Value.TrimStart('@')}\""
                    + Typos.Suggest(attribute.Value.TrimStart('@'), texts)));
        }
    }

    /// <summary>Attributes that name a text, including those that a Set gives to a nested field: TamberText.formatTranslation.</summary>
    [GeneratedRegex(@"(^|\.)(formatTranslation|translationId|descTextLocId|\w*Loc)$")] private static partial Regex TextField();

    /// <summary>The id of a text: neither empty, nor a reference to an object in the template.</summary>
    [GeneratedRegex(@"^@?[\w-]+$")] private static partial Regex TextId();
}
