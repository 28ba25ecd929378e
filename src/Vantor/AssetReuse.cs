using System.Collections.Concurrent;
using Vantor.Graphics;
using Vantor.Templates;

namespace Vantor;

/// <summary>
/// Keeps art and templates for the next game where a process runs hundreds of them, as tests do: making them anew took a fifth of a game's
/// time. Only where nothing is drawn, since pictures are blank then, and only assets made of shipped files alone.
/// </summary>
public static class AssetReuse
{
    static readonly ConcurrentDictionary<Assets.Key, (Asset Asset, Assets.Key[] Parts)> All = new();
    /// <summary>What was loaded for the asset that this thread is making.</summary>
    [ThreadStatic] static List<(Assets.Key Key, Asset? Asset)>? parts;
    static bool isChanged;

    static AssetReuse() => Engine.Resetting += static () => isChanged = false;

    public static bool IsOn { get; set; }

    static bool IsUsual => IsOn && !isChanged && Drawing.IsUnseen && SpriteLoader.Scale == 1 && !Assets.HasAdded;

    /// <summary>Turns this off until the game ends, since it has replaced shipped templates, which others may contain.</summary>
    internal static void TellChanged() => isChanged = true;

    internal static void Clear() => All.Clear();

    internal static void AddPart(Assets.Key key, Asset? asset) => parts?.Add((key, asset));

    internal static T Make<T>(string id, Func<T> decode) where T : Asset
    {
        if (!IsUsual || typeof(T) != typeof(Template) && !Assets.IsArt(typeof(T))) return decode();

        Assets.Key key = new(typeof(T), id);
        if (All.TryGetValue(key, out var kept) && kept.Parts.All(IsAsKept))
        {
            foreach (var part in kept.Parts) Share(part);
            return (T)kept.Asset;
        }

        var outer = parts;
        parts = [];
        try
        {
            var asset = decode();
            // An asset can only be kept with all its parts. Materials aren't, for example, since their users change them.
            return parts.TrueForAll(static part => All.TryGetValue(part.Key, out var kept) && ReferenceEquals(kept.Asset, part.Asset))
                ? (T)All.GetOrAdd(key, (asset, [.. parts.Select(static part => part.Key)])).Asset : asset;
        }
        finally { parts = outer; }
    }

    static bool IsAsKept(Assets.Key key) =>
        All.TryGetValue(key, out var kept) && kept.Asset
            && (Assets.FindKnown(key) is not { } known || ReferenceEquals(known, kept.Asset))
            && kept.Parts.All(IsAsKept);

    /// <summary>Makes a kept asset and its parts available, as in the game that first loaded them.</summary>
    static void Share(Assets.Key key)
    {
        var (asset, partKeys) = All[key];
        foreach (var part in partKeys) Share(part);
        Assets.Provide(key, asset);
    }
}
