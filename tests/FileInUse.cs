/// <summary>Shared by tests that read what may still be written. On Windows, one side would keep the other out.</summary>
static class FileInUse
{
    public static string Read(string path)
    {
        using StreamReader file = new(File.Open(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
        return file.ReadToEnd();
    }
}
