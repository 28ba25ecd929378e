using Vantor.Templates;

namespace Vantor;

/// <summary>A loaded thing that many can share: a texture, a font, a template, a text.</summary>
public abstract class Asset : EngineObject;

public sealed class TextAsset(string name, byte[] bytes) : Asset
{
    public override string Name { get; set; } = name;
    public byte[] Bytes => bytes;
    public string Text => System.Text.Encoding.UTF8.GetString(bytes);
}

/// <summary>
/// What the game ships, by id: the path under content/ without its ending ("ui/panel", "dialogs/info_popup").
/// Every load answers, with null when there is nothing to load, and warns then.
/// </summary>
public static class Assets
{
    public static T? Load<T>(string id) where T : Asset => throw null!;
    public static AssetLoad<T> LoadAsync<T>(string id, Action<T?>? done = null) where T : Asset => throw null!;
    public static bool Has<T>(string id) where T : Asset => throw null!;
    /// <summary>Teaches the engine to make assets of a type from the files with these endings.</summary>
    public static void Register<T>(Func<string, byte[], T> decode, string folder, params string[] endings) where T : Asset => throw null!;
    /// <summary>Makes an asset made at run time known by an id.</summary>
    public static void Provide<T>(string id, T asset) where T : Asset => throw null!;
    /// <summary>The folder of shipped content.</summary>
    public static string ContentFolder { get => throw null!; set => throw null!; }
    /// <summary>Raw bytes of a shipped file by its path under content/, or null.</summary>
    public static byte[]? ReadFile(string path) => throw null!;
}

/// <summary>A load under way; routines can yield it.</summary>
public sealed class AssetLoad<T> : IWait where T : Asset
{
    public bool IsDone => throw null!;
    public T? Result => throw null!;
    public float Progress => throw null!;
}
