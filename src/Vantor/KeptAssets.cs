using System.Collections.Concurrent;
using Vantor.Graphics;
using Vantor.Templates;

namespace Vantor;

/// <summary>
/// Where games come and go by the hundred, the next one takes art and templates as the last one made them: to make them anew took a fifth of
/// its time. Only where nobody sees them, since pictures are blank then, and only what is made of shipped files alone.
/// </summary>
public static class KeptAssets
{
    static readonly ConcurrentDictionary<Assets.Key, (Asset Asset, Assets.Key[] Parts)> All = new();
    /// <summary>What was loaded for the asset that this thread is making.</summary>
    [ThreadStatic] static List<(Assets.Key Key, Asset? Asset)>? parts;
    static bool isChanged;

    static KeptAssets() => Engine.Resetting += static () => isChanged = false;

    public static bool IsOn { get; set; }

    static bool IsUsual => IsOn && !isChanged && Drawing.IsUnseen && SpriteLoader.Scale == 1 && !Assets.HasAdded;

    /// <summary>Until it ends, this game has templates of its own under shipped names, which others may contain.</summary>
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
            // Materials, for example, are changed by whoever uses them.
            return parts.TrueForAll(static part => All.TryGetValue(part.Key, out var kept) && ReferenceEquals(kept.Asset, part.Asset))
                ? (T)All.GetOrAdd(key, (asset, [.. parts.Select(static part => part.Key)])).Asset : asset;
        }
        finally { parts = outer; }
    }

    static bool IsAsKept(Assets.Key key) =>
        All.TryGetValue(key, out var kept) && kept.Asset && (Assets.FindKnown(key) is not { } known || ReferenceEquals(known, kept.Asset)) && kept.Parts.All(IsAsKept);

    /// <summary>Whoever asks for a part finds it loaded, as in the game that made the whole.</summary>
    static void Share(Assets.Key key)
    {
        var (asset, parts) = All[key];
        foreach (var part in parts) Share(part);
        Assets.Provide(key, asset);
    }
}
