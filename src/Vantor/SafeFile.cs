namespace Vantor;

/// <summary>
/// Files whose loss the player would notice: replaced as a whole, with the one before kept, and readable by their user alone.
/// </summary>
public static class SafeFile
{
    const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    static string Previous(string path) => path + ".previous";

    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var temporary = path + ".new";
        foreach (var place in (ReadOnlySpan<string>)[path, temporary, Previous(path)])
            if (Directory.Exists(place)) SetAside(place);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = OwnerOnly;
        using (var file = new FileStream(temporary, options))
        {
            file.Write(bytes);
            file.Flush(flushToDisk: true);
        }
        if (File.Exists(path)) File.Move(path, Previous(path), overwrite: true);
        File.Move(temporary, path, overwrite: true);
    }

    /// <summary>A folder that stands where a file belongs keeps what is in it.</summary>
    static void SetAside(string folder)
    {
        var aside = folder + ".damaged";
        for (var i = 2; Path.Exists(aside); i++) aside = $"{folder}.damaged{i}";
        Directory.Move(folder, aside);
        Log.Warning($"{folder} was a folder; it is {aside} now.");
    }

    /// <summary>
    /// Reads the file, or the one before it where the file is missing or <paramref name="read"/> throws or answers null.
    /// One that can't be read is set aside as ".damaged", not overwritten. Null when neither serves.
    /// </summary>
    public static T? Read<T>(string path, Func<byte[], T?> read) where T : class
    {
        foreach (var candidate in new[] { path, Previous(path) })
        {
            if (!File.Exists(candidate)) continue;
            try
            {
                if (read(File.ReadAllBytes(candidate)) is { } content) return content;
                Log.Warning($"{candidate} holds nothing that can be used.");
            }
            catch (Exception e) { Log.Warning($"{candidate} can't be read: {e.Message}"); }
            try { File.Move(candidate, candidate + ".damaged", overwrite: true); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"{candidate} can't be set aside: {e.Message}");
            }
        }
        return null;
    }

    public static void Delete(string path)
    {
        File.Delete(path);
        File.Delete(Previous(path));
    }
}
