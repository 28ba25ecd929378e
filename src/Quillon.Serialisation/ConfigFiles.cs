using System.Text;

namespace Quillon.Serialisation;

/// <summary>Where databases lie: a copy in the build, and perhaps a newer one that was downloaded.</summary>
public static class ConfigFiles
{
    /// <summary>The folder of downloaded copies. The program sets it; without one there are none.</summary>
    public static string CacheFolder { get; set; } = "";

    // Without a folder, file names would be relative to the directory in which the program was started.
    static bool HasFolder => CacheFolder != "";

    /// <summary>Reads the build's copy by its name, or gives nothing; the program sets it.</summary>
    public static Func<string, byte[]?> ReadBaked { get; set; } = static _ => null;

    internal static void Warn(string text, Exception? error = null) =>
        Logger.Warn(Logger.Start.WriteValues(error is null ? [text] : [text, error]), "config");

    /// <summary>Replaces a file so that a crash leaves either the old bytes or the new ones.</summary>
    internal static void Store(string path, byte[] bytes)
    {
        if (!HasFolder) return;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // Deletes the old checksum first: if the process died before the new one is written, the new file would seem damaged. A file
        // without a checksum is accepted.
        File.Delete(NotePath(path));
        AtomicFile.Write(path, bytes);
        AtomicFile.Write(NotePath(path), Encoding.ASCII.GetBytes(ChecksumCalculator.Calc(bytes)));
    }

    /// <summary>The file's bytes; nothing when it is missing or empty, or when it isn't what was stored: then it is set aside.</summary>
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
        // Before the first download there isn't even a folder.
        if (!HasFolder || !Directory.Exists(Path.GetDirectoryName(path))) return;
        File.Delete(path);
        File.Delete(NotePath(path));
    }

    static string NotePath(string path) => path + ".md5";
}
