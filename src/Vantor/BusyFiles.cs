namespace Vantor;

/// <summary>
/// Virus scanners and backups open files for a moment, above all those that were just written. Until they let go, such a file can't be
/// opened or replaced on Windows.
/// </summary>
static class BusyFiles
{
    const int LongestWaitMs = 1000, PauseMs = 20;

    /// <summary>
    /// The file that was still locked after the longest wait. It isn't waited for again, otherwise the game would freeze at every save.
    /// </summary>
    static string? kept;

    public static void Replace(string path, string with) => Use(path, _ =>
    {
        File.Move(with, path, overwrite: true);
        return true;
    });

    /// <summary>Runs an operation on a file, and retries for up to a second while another program has it locked.</summary>
    public static T Use<T>(string path, Func<string, T> use)
    {
        for (var start = Environment.TickCount64; ; Thread.Sleep(PauseMs))
            try
            {
                var result = use(path);
                if (kept == path) kept = null;
                return result;
            }
            catch (Exception e) when (IsBusy(e) && kept != path)
            {
                if (Environment.TickCount64 - start < LongestWaitMs) continue;
                kept = path;
                throw;
            }
    }

    /// <summary>Whether the file is in use. Windows also denies access when a file is replaced while another program reads it.</summary>
    static bool IsBusy(Exception e) => IsTaken(e) || e is UnauthorizedAccessException && OperatingSystem.IsWindows();

    /// <summary>
    /// Whether another program has locked the file, rather than it being missing or on a bad disk. The codes are those of Windows, Linux
    /// and macOS.
    /// </summary>
    public static bool IsTaken(Exception e) =>
        e is IOException && e.HResult is unchecked((int)0x80070020) or unchecked((int)0x80070021) or 11 or 35;
}
