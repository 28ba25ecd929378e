namespace Vantor;

/// <summary>
/// Reads and writes files that must not be lost. A file is replaced as a whole, its previous version is kept, and other users can't read
/// it.
/// </summary>
public static class SafeFile
{
    const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite;
    /// <summary>The extension of files that are incomplete, or not renamed yet. The next write replaces them.</summary>
    const string Unfinished = ".new";

    /// <summary>
    /// Whether each write waits for the disk, so that the file isn't lost in a power cut. Turned off in processes that run hundreds of
    /// games, as tests do.
    /// </summary>
    public static bool OutlivesPowerCuts { get; set; } = true;

    /// <summary>Returns the path at which the file's previous version is kept.</summary>
    public static string Previous(string path) => path + ".previous";

    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var temporary = path + Unfinished;
        foreach (var place in (ReadOnlySpan<string>)[path, temporary, Previous(path)])
            if (Directory.Exists(place)) SetAside(place);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = OwnerOnly;
        using (var file = new FileStream(temporary, options))
        {
            file.Write(bytes);
            file.Flush(flushToDisk: OutlivesPowerCuts);
        }
        if (File.Exists(path)) BusyFiles.Replace(Previous(path), path);
        BusyFiles.Replace(path, temporary);
    }

    /// <summary>Renames a file that can't be used, or a folder in the place of a file, so that its content isn't lost.</summary>
    public static void SetAside(string path)
    {
        var aside = FindFreeName(path, "damaged");
        Directory.Move(path, aside);
        EngineLog.Warning($"{path} is {aside} now.");
    }

    /// <summary>
    /// Saves a copy beside the file, with this word at the end of its name. If there is already a copy with the same content, nothing is
    /// saved.
    /// </summary>
    public static void KeepCopy(string path, string word, ReadOnlySpan<byte> bytes)
    {
        foreach (var copy in Directory.GetFiles(Path.GetDirectoryName(path)!, $"{Path.GetFileName(path)}.{word}*"))
            if (!copy.EndsWith(Unfinished, StringComparison.Ordinal) && bytes.SequenceEqual(File.ReadAllBytes(copy))) return;
        Write(FindFreeName(path, word), bytes);
    }

    static string FindFreeName(string path, string word)
    {
        var free = $"{path}.{word}";
        for (var i = 2; Path.Exists(free); i++) free = $"{path}.{word}{i}";
        return free;
    }

    /// <summary>
    /// Reads the file or, if it's missing or <paramref name="read"/> throws or returns null, its previous version. A file that can't be
    /// used is renamed to ".damaged", not overwritten. Null if neither can be used.
    /// </summary>
    /// <exception cref="IOException">
    /// The file exists, but can't be opened now. The caller shouldn't write it, either, since this would replace its content.
    /// </exception>
    /// <exception cref="UnauthorizedAccessException">
    /// The file exists, but belongs to another user. The caller shouldn't write it, either.
    /// </exception>
    public static T? Read<T>(string path, Func<byte[], T?> read) where T : class
    {
        foreach (var candidate in new[] { path, Previous(path) })
        {
            if (Open(candidate) is not { } bytes) continue;

            try
            {
                if (read(bytes) is { } content) return content;
                EngineLog.Warning($"{candidate} holds nothing that can be used.");
            }
            catch (Exception e) { EngineLog.Warning($"{candidate} can't be read: {e.Message}"); }

            try { SetAside(candidate); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                EngineLog.Warning($"{candidate} can't be set aside: {e.Message}");
            }
        }
        return null;
    }

    /// <summary>Reads a file. Null if it doesn't exist.</summary>
    static byte[]? Open(string path)
    {
        try { return BusyFiles.Use(path, File.ReadAllBytes); }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException || Directory.Exists(path)) { return null; }
    }

    /// <summary>Whether another program has locked the file.</summary>
    public static bool IsTaken(IOException e) => BusyFiles.IsTaken(e);

    public static void Delete(string path)
    {
        File.Delete(path);
        File.Delete(Previous(path));
    }
}
