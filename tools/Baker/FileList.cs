using System.Text;

namespace Kestrine.Baker;

/// <summary>
/// Lists the files that the game reads, with lengths and checksums: for packaging tools, and for the game, which checks at its start
/// whether the files are complete.
/// </summary>
public static class FileList
{
    public const string Name = "baked/files";

    // Folders that the game doesn't read: they are baked into databases and banks.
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
            // Of a song's folder, the game reads only the cover. Everything else in it is baked.
            && (folders[0] != "songs" || folders[^1].StartsWith("cover", StringComparison.Ordinal));
    }

    /// <summary>
    /// Whether a file was made by the system or an editor, which change or delete such files unasked: .DS_Store, ._cover.png, home.xml~
    /// </summary>
    static bool IsHidden(string name) => name.StartsWith('.') || name.EndsWith('~') || name is "Thumbs.db" or "desktop.ini";
}
