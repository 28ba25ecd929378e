using System.Globalization;
using Quillon.Hosting.Performance.Recorders;
using Vantor.UI;

namespace Quillon.Hosting.Performance;

/// <summary>
/// Shows a row for each active event: a bar for the last frame's time in relation to the target time, and the average, shortest and
/// longest time.
/// </summary>
public sealed class FrameRateVantorViewer : IViewer
{
    const int Columns = 5;

    /// <summary>The interface to draw into, set by the code that shows this viewer.</summary>
    public ImmediateGui? Gui { get; set; }

    static float TargetFrameTime => 1f / (Time.VSync switch
    {
        1 => 60,
        2 => 30,
        _ => Time.TargetFrameRate > 0 ? Time.TargetFrameRate : 30,
    });

    public void View(IRecorder recorder)
    {
        if (recorder is not FrameRateRecorder || !Gui) return;

        Gui.Row(Columns);
        foreach (var title in (ReadOnlySpan<string>)["Event", "Frame Time", "Average", "Min", "Max"]) Gui.Label(title, Color.White);

        foreach (var known in recorder.Events)
        {
            if (known is not FrameBucket { Active: true } bucket) continue;
            if (bucket.Frames.Count == 0)
            {
                Gui.Label("", Color.White);
                continue;
            }

            Gui.Row(Columns);
            Gui.Label(bucket.EventName, Color.White);
            Gui.Bar(bucket.Frames[^1] / TargetFrameTime, new(1, 0, 0));
            Gui.Label(Milliseconds(bucket.Frames.Average()), Color.White);
            Gui.Label(Milliseconds(bucket.Frames.Min()), Color.White);
            Gui.Label(Milliseconds(bucket.Frames.Max()), Color.White);
        }
    }

    static string Milliseconds(float seconds) => MathF.Round(seconds * 1000, 2).ToString(CultureInfo.InvariantCulture) + "ms";
}
