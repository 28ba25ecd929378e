using System.Text;

namespace Quillon.Serialisation;

/// <summary>Finds the files of databases: a copy in the build, and a newer one if it was downloaded.</summary>
public static class ConfigFiles
{
    /// <summary>The path of the folder for downloaded databases. Set by the program. Without a path, none are kept.</summary>
    public static string CacheFolder { get; set; } = "";

    // Without a folder, file names would be relative to the directory in which the program was started.
    static bool HasFolder => CacheFolder != "";

    /// <summary>Returns the build's copy of a database by its name, or null. Set by the program.</summary>
    public static Func<string, byte[]?> ReadBaked { get; set; } = static _ => null;

    internal static void Warn(string text, Exception? error = null) =>
        Logger.Warn(Logger.Start.WriteValues(error is null ? [text] : [text, error]), "config");

    /// <summary>Replaces a file. After a crash, it contains either the old bytes or the new ones.</summary>
    internal static void Store(string path, byte[] bytes)
    {
        if (!HasFolder) return;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // The old checksum is deleted first. If the process died before the new one is written, the new file would otherwise seem damaged.
        // A file without a checksum is accepted.
        File.Delete(NotePath(path));
        AtomicFile.Write(path, bytes);
        AtomicFile.Write(NotePath(path), Encoding.ASCII.GetBytes(ChecksumCalculator.Calc(bytes)));
    }

    /// <summary>
    /// Returns the file's bytes, or null if it is missing, empty or damaged. If its checksum is wrong, it is also renamed.
    /// </summary>
    internal static byte[]? Fetch(string path)
    {
        if (!HasFolder || !File.Exists(path)) return null;
        var bytes = File.ReadAllBytes(path);
        if (bytes.Length == 0) return null;
        if (!File.Exists(NotePath(path)) || File.ReadAllText(NotePath(path)).Trim() == ChecksumCalculator.Calc(bytes))
            return bytes;
        Warn($"Failed to load file {path}. Its checksum is wrong");
        SetAside(path);
        return null;
    }

    internal static void SetAside(string path)
    {
        try
        {
            File.Move(path, path + ".damaged", true);
            File.Delete(NotePath(path));
        }
        catch (Exception e)
        {
            Warn($"Can't set {path} aside", e);
        }
    }

    internal static void Delete(string path)
    {
        // Before the first download, the folder doesn't exist.
        if (!HasFolder || !Directory.Exists(Path.GetDirectoryName(path))) return;
        File.Delete(path);
        File.Delete(NotePath(path));
    }

    static string NotePath(string path) => path + ".md5";
}
