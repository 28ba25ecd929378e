namespace Vantor;

/// <summary>
/// Virus scanners and backups open files for a moment, above all those that were just written. Until they let go, such a file can't be
/// opened or replaced on Windows.
/// </summary>
static class BusyFiles
{
    const int LongestWaitMs = 1000, PauseMs = 20;

    /// <summary>What others have kept for that long isn't waited for again: the game mustn't stand still at every save.</summary>
    static string? kept;

    public static void Replace(string path, string with) => Use(path, _ =>
    {
        File.Move(with, path, overwrite: true);
        return true;
    });

    /// <summary>Repeated for up to a second while another program has the file.</summary>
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

    /// <summary>Windows also calls it forbidden to replace a file that somebody reads.</summary>
    static bool IsBusy(Exception e) => IsTaken(e) || e is UnauthorizedAccessException && OperatingSystem.IsWindows();

    /// <summary>By another program, rather than missing, or on a bad disk. The codes are those of Windows, Linux and macOS.</summary>
    public static bool IsTaken(Exception e) => e is IOException && e.HResult is unchecked((int)0x80070020) or unchecked((int)0x80070021) or 11 or 35;
}
