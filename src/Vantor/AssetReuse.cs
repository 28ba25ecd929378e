using System.Collections.Concurrent;
using Vantor.Graphics;
using Vantor.Templates;

namespace Vantor;

/// <summary>
/// Keeps art and templates for the next run of the game in the same process, since tests run hundreds of games. Only used while nothing is
/// drawn, since the kept pictures are blank, and only for assets that consist of shipped files.
/// </summary>
public static class AssetReuse
{
    static readonly ConcurrentDictionary<Assets.Key, (Asset Asset, Assets.Key[] Parts)> All = new();
    /// <summary>The parts that have been loaded for the asset that this thread is creating.</summary>
    [ThreadStatic] static List<(Assets.Key Key, Asset? Asset)>? parts;
    static bool isChanged;

    static AssetReuse() => Engine.Resetting += static () => isChanged = false;

    public static bool IsOn { get; set; }

    static bool IsUsual => IsOn && !isChanged && Drawing.IsUnseen && SpriteLoader.Scale == 1 && !Assets.HasAdded;

    /// <summary>
    /// Turns the reuse off until the game ends. Called when the game replaces shipped templates, since kept assets may contain them.
    /// </summary>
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
            // An asset is only kept if all its parts are kept, too. Materials, for example, are never kept, since their users change them.
            return parts.TrueForAll(static part => All.TryGetValue(part.Key, out var kept) && ReferenceEquals(kept.Asset, part.Asset))
                ? (T)All.GetOrAdd(key, (asset, [.. parts.Select(static part => part.Key)])).Asset : asset;
        }
        finally { parts = outer; }
    }

    static bool IsAsKept(Assets.Key key) =>
        All.TryGetValue(key, out var kept) && kept.Asset
            && (Assets.FindKnown(key) is not { } known || ReferenceEquals(known, kept.Asset))
            && kept.Parts.All(IsAsKept);

    /// <summary>Makes a kept asset and its parts available to the current game, so that they needn't be loaded again.</summary>
    static void Share(Assets.Key key)
    {
        var (asset, partKeys) = All[key];
        foreach (var part in partKeys) Share(part);
        Assets.Provide(key, asset);
    }
}
