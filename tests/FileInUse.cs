/// <summary>
/// Reads files that may still be written to. By default, Windows would refuse either the reader or the writer. Shared by several tests.
/// </summary>
static class FileInUse
{
    public static string Read(string path)
    {
        using StreamReader file = new(File.Open(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
        return file.ReadToEnd();
    }
}
