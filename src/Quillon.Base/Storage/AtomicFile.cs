namespace Quillon.Base.Storage;

/// <summary>
/// Replaces files as a whole, so that a crash or a full disk never leaves an incomplete one. For data that can be downloaded again: the
/// player's saves are written by the engine's SafeFile, which also keeps the previous version.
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
