namespace Kestrine.Baker;

/// <summary>Two builds at once bake the same content, and one copies it while the other still writes: each file is always a whole one.</summary>
static class BakedFile
{
    /// <summary>Of files that aren't whole yet.</summary>
    public const string Ending = ".new";

    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        if (File.Exists(path) && bytes.SequenceEqual(File.ReadAllBytes(path))) return;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var unfinished = $"{path}.{Environment.ProcessId}{Ending}";
        try
        {
            File.WriteAllBytes(unfinished, bytes);
            File.Move(unfinished, path, overwrite: true);
        }
        // Of a file that can't be replaced, Windows doesn't tell the name.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException && !e.Message.Contains(path))
        {
            throw new IOException($"{path} can't be written: {e.Message}", e);
        }
        finally
        {
            File.Delete(unfinished); // half a file, where the disk was full
        }
    }
}
