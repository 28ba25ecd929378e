using System.Globalization;
using System.Text;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Game.Analytics;

/// <summary>
/// A table of how long each step of a load takes, for whoever makes it faster: put a <see cref="Record"/> before each step, and a
/// <see cref="Finish"/> behind the last one.
/// </summary>
public static class LoadTimings
{
    static readonly StringBuilder table = new();
    static (double Time, int Frame)? openStep;
    static double lastWriteTime;

    public static void Record(string name)
    {
        if (table.Length == 0)
        {
            table.Append("Step, Time Ms, Frames, Total Time, Total Frames\n");
            Write($"Start,{Time.Precise * 1000:0},{Time.FrameCount},{Time.Precise:0.##},{Time.FrameCount}\n");
        }
        Finish();
        table.Append(name);
        openStep = (Time.Precise, Time.FrameCount);
    }

    public static void Finish()
    {
        if (openStep is not { } step) return;
        openStep = null;
        lastWriteTime = Time.Precise;
        Write($",{(lastWriteTime - step.Time) * 1000:0},{Time.FrameCount - step.Frame},{lastWriteTime:0.##},{Time.FrameCount}\n");
    }

    public static void Clear()
    {
        openStep = null;
        table.Clear();
    }

    /// <summary>Writes the table to the log, to the remote log, and to the caller.</summary>
    public static void Output(bool console, bool remote, Action<string>? output = null)
    {
        if (table.Length == 0)
        {
            Logger.Info("Nothing written to the timings string - have you cleared it?");
            return;
        }
        output?.Invoke(table.ToString());
        Write($"TOTAL: {lastWriteTime * 1000:0}ms\n");
        var report = $"{Engine.Platform.Facts.Model}\n{AppConfig.AppVersion}\n{table}";
        if (console) Logger.InfoCh("LoadTimings", report);
        if (remote) LogstashLogger.Instance?.SendWithStandardFields(report);
    }

    static void Write(FormattableString line) => table.Append(line.ToString(CultureInfo.InvariantCulture));
}
