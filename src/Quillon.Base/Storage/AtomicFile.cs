namespace Quillon.Base.Storage;

/// <summary>
/// Replaces files as a whole, so that a crash or a full disk never leaves a torn one. For what can be fetched again; what the player
/// would miss goes through the engine's SafeFile, which keeps the one before.
/// </summary>
public static class AtomicFile
{
    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        var temporary = path + ".tmp";
        try
        {
            using (FileStream stream = new(temporary, FileMode.Create, FileAccess.Write))
            {
                stream.Write(bytes);
                stream.Flush(flushToDisk: true);
            }
            BusyFiles.Replace(path, temporary);
        }
        catch
        {
            File.Delete(temporary);
            throw;
        }
    }
}
