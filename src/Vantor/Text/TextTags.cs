using System.Globalization;
using Vantor.Graphics;

namespace Vantor.Text;

/// <summary>The styles, colours and sprites to which tags in texts can refer by name.</summary>
public static class TextTags
{
    static readonly List<(string Name, Sprite Sprite)> Sprites = [];

    static TextTags() => Engine.Resetting += static () =>
    {
        Sprites.Clear();
        Styles.Clear();
    };

    /// <summary>
    /// The tags that each style stands for, by the style's name: "&lt;b&gt;&lt;color=#6CF5C2&gt;" for "Link", for example.
    /// </summary>
    public static Dictionary<string, string> Styles { get; } = new(StringComparer.OrdinalIgnoreCase);

    public static Dictionary<string, Color> Colors { get; } = new(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = Color.White, ["black"] = Color.Black, ["red"] = new(1, 0, 0), ["green"] = new(0, 0.5f, 0), ["lime"] = new(0, 1, 0),
        ["blue"] = new(0, 0, 1), ["yellow"] = new(1, 0.92f, 0.016f), ["orange"] = new(1, 0.5f, 0), ["purple"] = new(0.63f, 0.13f, 0.94f),
        ["cyan"] = new(0, 1, 1), ["magenta"] = new(1, 0, 1), ["grey"] = new(0.5f, 0.5f, 0.5f), ["gray"] = new(0.5f, 0.5f, 0.5f),
    };

    /// <summary>Lets texts show a sprite, by this name or by its index in the order in which sprites were added.</summary>
    public static void AddSprite(string name, Sprite sprite) => Sprites.Add((name, sprite));

    public static Sprite? FindSprite(string nameOrIndex)
    {
        if (int.TryParse(nameOrIndex, CultureInfo.InvariantCulture, out var index))
            return index >= 0 && index < Sprites.Count ? Sprites[index].Sprite : null;
        foreach (var (name, sprite) in Sprites) if (name == nameOrIndex) return sprite;
        return null;
    }
}
