namespace Quillon.Hosting.Performance.Writers;

/// <summary>Appends reports to files: each event has its own file, with one line per report.</summary>
static class ReportFile
{
    static readonly Lock Writing = new();

    /// <param name="prefix">A folder with its separator at the end, or the beginning of a file's name.</param>
    public static Task AppendAsync(string prefix, string eventName, byte[] message, Action? onComplete)
    {
        var name = string.Concat(eventName.Select(static c => char.IsAsciiLetterOrDigit(c) || c is '-' or '_' ? c : '_'));
        var path = prefix + name + ".json";

        try
        {
            // Several reports may be written at the same time.
            lock (Writing)
            {
                if (Path.GetDirectoryName(path) is { Length: > 0 } folder) Directory.CreateDirectory(folder);
                File.AppendAllBytes(path, message);
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"A performance report wasn't written: {e.Message}");
        }

        onComplete?.Invoke();
        return Task.CompletedTask;
    }
}
