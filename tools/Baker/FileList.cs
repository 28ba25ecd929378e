namespace Kestrine.Baker;

/// <summary>Lists what the game reads, with lengths: for whoever packs it, and for the game, which sees at its start whether all is there.</summary>
public static class FileList
{
    public const string Name = "baked/files";

    // Baked into databases and banks.
    static readonly string[] authoredOnly = ["config", "texts", "sounds"];

    public static void Write(string folder)
    {
        var lines = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => (Path: Path.GetRelativePath(folder, file).Replace('\\', '/'), new FileInfo(file).Length))
            .Where(static file => IsRead(file.Path)).OrderBy(static file => file.Path, StringComparer.Ordinal)
            .Select(static file => $"{file.Length:000000000000} {file.Path}\n");
        File.WriteAllText(Path.Combine(folder, Name), string.Concat(lines));
    }

    static bool IsRead(string path)
    {
        var folders = path.Split('/');
        return folders.Length > 1 && !authoredOnly.Contains(folders[0]) && path is not (Name or "baked/stamp") && !path.EndsWith(".md", StringComparison.Ordinal)
            && folders[0] != "songs" && !path.EndsWith(".svg", StringComparison.Ordinal);
    }
}
