namespace Vantor;

/// <summary>
/// Waits for files that another program has locked. Virus scanners and backups open files for a moment, especially those that were just
/// written. Until they close such a file, it can't be opened or replaced on Windows.
/// </summary>
static class BusyFiles
{
    const int LongestWaitMs = 1000, PauseMs = 20;

    /// <summary>
    /// The file that was still locked after the longest wait. The game doesn't wait for it again: otherwise, it would freeze at every save.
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

    /// <summary>
    /// Whether the error means that the file is in use. Windows also denies access when a file is replaced while another program reads it.
    /// </summary>
    static bool IsBusy(Exception e) => IsTaken(e) || e is UnauthorizedAccessException && OperatingSystem.IsWindows();

    /// <summary>
    /// Whether the error means that another program has locked the file, and not that the file is missing or the disk damaged. Windows,
    /// Linux and macOS use different codes for this.
    /// </summary>
    public static bool IsTaken(Exception e) =>
        e is IOException && e.HResult is unchecked((int)0x80070020) or unchecked((int)0x80070021) or 11 or 35;
}
