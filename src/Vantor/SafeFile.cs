namespace Vantor;

/// <summary>
/// Files whose loss the player would notice: replaced as a whole, with the one before kept, and readable by their user alone.
/// </summary>
public static class SafeFile
{
    const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite;
    /// <summary>What ends so isn't whole, or not yet in its place: the next write replaces it.</summary>
    const string Unfinished = ".new";

    /// <summary>Off where games come and go by the hundred, and nobody would miss them after a power cut: each write waits for the disk.</summary>
    public static bool OutlivesPowerCuts { get; set; } = true;

    /// <summary>Where the one before lies.</summary>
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

    /// <summary>What can't be used, or is a folder in the place of a file, keeps what is in it.</summary>
    public static void SetAside(string path)
    {
        var aside = FindFreeName(path, "damaged");
        Directory.Move(path, aside);
        EngineLog.Warning($"{path} is {aside} now.");
    }

    /// <summary>Keeps a copy beside the file, under a name that ends in that word. The same isn't kept twice.</summary>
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
    /// Reads the file, or the one before it where the file is missing or <paramref name="read"/> throws or answers null.
    /// One that makes no sense is set aside as ".damaged", not overwritten. Null when neither serves.
    /// </summary>
    /// <exception cref="IOException">There is a file, but it can't be opened now. Whoever writes all the same would overwrite it.</exception>
    /// <exception cref="UnauthorizedAccessException">The same, since it belongs to somebody else.</exception>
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

    /// <summary>Null where there is no file.</summary>
    static byte[]? Open(string path)
    {
        try { return BusyFiles.Use(path, File.ReadAllBytes); }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException || Directory.Exists(path)) { return null; }
    }

    /// <summary>By another program.</summary>
    public static bool IsTaken(IOException e) => BusyFiles.IsTaken(e);

    public static void Delete(string path)
    {
        File.Delete(path);
        File.Delete(Previous(path));
    }
}
