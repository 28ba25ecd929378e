using System.Xml.Linq;
using Vantor.UI;

namespace Vantor.Templates;

/// <summary>
/// The short notation for rectangles, such as at="top" height="90". It is kept until the template is complete, since nested templates and
/// variants can change single attributes.
/// </summary>
sealed class RectShorthand
{
    static readonly string[] Words = ["at", "size", "width", "height", "inset", "offset", "pivot"];

    string at = "center";
    float? width, height;
    Vector4 inset; // left, bottom, right, top
    Vector2 offset, pivot = new(0.5f);

    internal static bool Knows(string word) => Array.IndexOf(Words, word) >= 0;
    internal static bool IsUsed(XElement e) => e.Attributes().Any(a => Knows(a.Name.LocalName));

    internal void Read(string word, string text)
    {
        switch (word)
        {
            case "at" when Parse(text) is null:
                throw new FormatException($"\"{text}\" is no place: write fill, center, an edge, or a corner as in top-left.");
            case "at": at = text; break;
            case "size":
                var size = TemplateValues.Numbers(text, 2);
                width = size[0];
                height = size[1];
                break;
            case "width": width = TemplateValues.Numbers(text, 1)[0]; break;
            case "height": height = TemplateValues.Numbers(text, 1)[0]; break;
            case "offset": offset = (Vector2)TemplateValues.Read(typeof(Vector2), text)!; break;
            case "pivot": pivot = (Vector2)TemplateValues.Read(typeof(Vector2), text)!; break;
            case "inset":
                // One number applies to all sides, two apply to x and y, and four to the left, bottom, right and top.
                var both = text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Length == 2 ? TemplateValues.Numbers(text, 2) : null;
                inset = both is null ? (Vector4)TemplateValues.Read(typeof(Vector4), text)! : new(both[0], both[1], both[0], both[1]);
                break;
        }
    }

    /// <summary>
    /// Returns the position along each axis: 0 to 1 from the left or bottom, or null to fill the axis. The whole result is null if the text
    /// is unknown.
    /// </summary>
    static (float? X, float? Y)? Parse(string at) => at switch
    {
        "fill" => (null, null),
        "center" => (0.5f, 0.5f),
        "top" => (0.5f, 1),
        "bottom" => (0.5f, 0),
        "left" => (0, 0.5f),
        "right" => (1, 0.5f),
        "top-left" => (0, 1),
        "top-right" => (1, 1),
        "bottom-left" => (0, 0),
        "bottom-right" => (1, 0),
        _ => null,
    };

    internal void Apply(UIRect rect)
    {
        var (x, y) = Parse(at)!.Value;
        // A rectangle at an edge is as long as the edge, unless its own length is given.
        if (at is "top" or "bottom" && width is null) x = null;
        if (at is "left" or "right" && height is null) y = null;
        Vector2 min = default, max = default, size = default, position = default;
        Place(0, x, width ?? 100, inset.X, inset.Z);
        Place(1, y, height ?? 100, inset.Y, inset.W);
        rect.Pivot = pivot;
        rect.AnchorMin = min;
        rect.AnchorMax = max;
        rect.SizeDelta = size;
        rect.AnchoredPosition = position + offset;

        void Place(int axis, float? anchor, float length, float before, float after)
        {
            min[axis] = anchor ?? 0;
            max[axis] = anchor ?? 1;
            size[axis] = anchor is null ? -before - after : length;
            position[axis] = anchor is { } a
                ? before * (1 - a) - after * a + (pivot[axis] - a) * length : before + size[axis] * pivot[axis];
        }
    }
}
