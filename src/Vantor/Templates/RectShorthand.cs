using System.Xml.Linq;
using Vantor.UI;

namespace Vantor.Templates;

/// <summary>
/// The short notation for rectangles: at="top" height="90". Nested templates and variants change single words of it,
/// so it is kept until the end.
/// </summary>
sealed class RectShorthand
{
    static readonly string[] Words = ["at", "size", "width", "height", "inset", "offset", "pivot"];

    string _at = "center";
    float? _width, _height;
    Vector4 _inset; // left, bottom, right, top
    Vector2 _offset, _pivot = new(0.5f);

    internal static bool Knows(string word) => Array.IndexOf(Words, word) >= 0;
    internal static bool IsUsed(XElement e) => e.Attributes().Any(a => Knows(a.Name.LocalName));

    internal void Read(string word, string text)
    {
        switch (word)
        {
            case "at" when Parse(text) is null:
                throw new FormatException($"\"{text}\" is no place: write fill, center, an edge, or a corner as in top-left.");
            case "at": _at = text; break;
            case "size":
                var size = TemplateValues.Numbers(text, 2);
                (_width, _height) = (size[0], size[1]);
                break;
            case "width": _width = TemplateValues.Numbers(text, 1)[0]; break;
            case "height": _height = TemplateValues.Numbers(text, 1)[0]; break;
            case "offset": _offset = (Vector2)TemplateValues.Read(typeof(Vector2), text)!; break;
            case "pivot": _pivot = (Vector2)TemplateValues.Read(typeof(Vector2), text)!; break;
            case "inset":
                // One number for all sides, two for x and y, four for left, bottom, right, top.
                var both = text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Length == 2 ? TemplateValues.Numbers(text, 2) : null;
                _inset = both is null ? (Vector4)TemplateValues.Read(typeof(Vector4), text)! : new(both[0], both[1], both[0], both[1]);
                break;
        }
    }

    /// <summary>Along each axis: 0 to 1 from the left or bottom, or null to fill it.</summary>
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
        var (x, y) = Parse(_at)!.Value;
        // Along an edge, what has no length of its own takes all of it.
        if (_at is "top" or "bottom" && _width is null) x = null;
        if (_at is "left" or "right" && _height is null) y = null;
        Vector2 min = default, max = default, size = default, position = default;
        Place(0, x, _width ?? 100, _inset.X, _inset.Z);
        Place(1, y, _height ?? 100, _inset.Y, _inset.W);
        rect.Pivot = _pivot;
        rect.AnchorMin = min;
        rect.AnchorMax = max;
        rect.SizeDelta = size;
        rect.AnchoredPosition = position + _offset;

        void Place(int axis, float? anchor, float length, float before, float after)
        {
            min[axis] = anchor ?? 0;
            max[axis] = anchor ?? 1;
            size[axis] = anchor is null ? -before - after : length;
            position[axis] = anchor is { } a
                ? before * (1 - a) - after * a + (_pivot[axis] - a) * length : before + size[axis] * _pivot[axis];
        }
    }
}
