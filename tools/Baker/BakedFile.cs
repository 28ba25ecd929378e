namespace Kestrine.Baker;

/// <summary>
/// Writes baked files so that each is complete at any time: of two builds at once, one may copy the files while the other still writes
/// them.
/// </summary>
static class BakedFile
{
    /// <summary>The ending of files that aren't complete yet.</summary>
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
        // On Windows, the error doesn't name the file that can't be replaced.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException && !e.Message.Contains(path))
        {
            throw new IOException($"{path} can't be written: {e.Message}", e);
        }
        finally
        {
            File.Delete(unfinished); // only exists if writing failed: on a full disk, for example
        }
    }
}
