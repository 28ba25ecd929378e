using System.Globalization;

namespace Kestrine.Game.App;

/// <summary>Writes the log of this run to a file, and keeps the log of the previous run. Players can send both files.</summary>
public sealed class LogFile : ILogHandler
{
    /// <summary>The log file's size limit: an error in every frame mustn't fill the disk.</summary>
    const long MostBytes = 8 << 20;

    readonly Lock writing = new();
    StreamWriter? file;
    DateTime day;

    public static string Path => System.IO.Path.Combine(Engine.Platform.DataFolder, "log.txt");
    public static string PathOfRunBefore => System.IO.Path.Combine(Engine.Platform.DataFolder, "log-before.txt");

    /// <summary>Reads a log file, even while it is being written. Empty if there is none.</summary>
    public static string Read(string path)
    {
        try
        {
            using StreamReader reader = new(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
            return reader.ReadToEnd();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return ""; }
    }

    public void Init()
    {
        try
        {
            if (File.Exists(Path)) File.Move(Path, PathOfRunBefore, overwrite: true);
            file = new(new FileStream(Path, FileMode.Create, FileAccess.Write, FileShare.ReadWrite)) { AutoFlush = true };
        }
        // The game also runs without a log file.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }

    public void HandleLog(int entryIndex, LogEntry entry)
    {
        lock (writing)
        {
            if (file == null) return;

            try
            {
                // Each new day gets a line with its date, since entries only have the time, and the game may run for days.
                if (day != entry.timestamp.Date)
                {
                    day = entry.timestamp.Date;
                    file.WriteLine(day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture));
                }

                file.WriteLine(entry.GetFullMessageTemp().Span);
                if (entry.exception != null) file.WriteLine(entry.exception);
                if (file.BaseStream.Length < MostBytes) return;
                file.WriteLine("The log ends here: it is full.");
            }
            catch (IOException) { }
            Close();
        }
    }

    public void Destroy()
    {
        lock (writing) Close();
    }

    void Close()
    {
        try { file?.Dispose(); }
        catch (IOException) { }
        file = null;
    }
}
