using System.Globalization;
using System.Text;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Game.Analytics;

/// <summary>
/// Measures how long each step of a load takes. Call <see cref="Record"/> before each step, and <see cref="Finish"/> after the last one.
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

    /// <summary>Writes the measured times to the chosen logs, and passes them to a callback.</summary>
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
