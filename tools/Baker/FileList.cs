using System.Text;

namespace Kestrine.Baker;

/// <summary>
/// Lists what the game reads, with lengths and checksums: for whoever packs it, and for the game, which sees at its start whether all is
/// there.
/// </summary>
public static class FileList
{
    public const string Name = "baked/files";

    // Baked into databases and banks.
    static readonly string[] authoredOnly = ["config", "texts", "sounds"];

    public static void Write(string folder)
    {
        var lines = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(folder, file).Replace('\\', '/'))
            .Where(IsRead).Order(StringComparer.Ordinal)
            .Select(path => (path, bytes: File.ReadAllBytes(Path.Combine(folder, path))))
            .Select(static file => $"{file.bytes.Length:000000000000} {Crc32.Compute(file.bytes):x8} {file.path}\n");
        BakedFile.Write(Path.Combine(folder, Name), Encoding.UTF8.GetBytes(string.Concat(lines)));
    }

    static bool IsRead(string path)
    {
        var folders = path.Split('/');
        return folders.Length > 1 && !authoredOnly.Contains(folders[0]) && path is not (Name or "baked/stamp") && !folders.Any(IsHidden)
            && !path.EndsWith(".md", StringComparison.Ordinal) && !path.EndsWith(BakedFile.Ending, StringComparison.Ordinal)
            && !path.EndsWith(".svg", StringComparison.Ordinal)
            // The rest of a song is baked.
            && (folders[0] != "songs" || folders[^1].StartsWith("cover", StringComparison.Ordinal));
    }

    /// <summary>What systems and editors keep beside one's own files, and change or take away unasked: .DS_Store, ._cover.png, home.xml~</summary>
    static bool IsHidden(string name) => name.StartsWith('.') || name.EndsWith('~') || name is "Thumbs.db" or "desktop.ini";
}
