/// <summary>Shared by tests that read files while they may still be written to. By default, Windows would lock out one side.</summary>
static class FileInUse
{
    public static string Read(string path)
    {
        using StreamReader file = new(File.Open(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
        return file.ReadToEnd();
    }
}
