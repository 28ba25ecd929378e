/*
 * Times glyph drawing and label layout on a headless platform. Run starts the engine, draws two
 * glyphs as a warm-up and hands each piece of work to Print, which runs it once and prints its
 * milliseconds and allocated bytes. The layout measurements share one TextLabel, so they contain
 * changes of text and size queries, but no creation of objects.
 */
using System.Diagnostics;
using Vantor;
using Vantor.Platforms;
using Vantor.Text;
using Vantor.UI;

namespace Bench;

/// <summary>Measures how long it takes to draw letters into the atlas, and to lay out labels.</summary>
static class TextBench
{
    public static void Run(string[] options)
    {
        using var platform = new HeadlessPlatform();
        Engine.Start(platform);
        var title = Assets.Load<Font>("title")!;
        title.Prepare("Aあ"); // a warm-up
        Print("62 letters into the atlas", () => title.Prepare("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"));
        Print("26 Japanese signs into the atlas", () => title.Prepare("鏡花水月音楽に合わせてタップしよう完璧時間物語世界終"));

        var label = new SceneObject("Canvas").Add<Canvas>().Object;
        var text = new SceneObject("Label", label).Add<TextLabel>();
        // Runs the two texts 2,000 times before they are measured, so that first-time work stays
        // out of the next figure.
        for (var i = 0; i < 2000; i++) Layout(i);
        Print("1,000 labels of five words", () => { for (var i = 0; i < 1000; i++) Layout(i); });
        // Created beforehand, so that the strings themselves aren't measured.
        var news = Enumerable.Range(0, 1000).Select(static i => $"Song {i} in time").ToArray();
        Print("1,000 labels with new texts", () =>
        {
            foreach (var one in news)
            {
                text.Text = one;
                text.PreferredTextSize(400);
            }
        });
        Engine.Shutdown();

        void Layout(int i)
        {
            // Alternates between two texts, so that each call gives the label a different text
            // from the one before.
            text.Text = i % 2 == 0 ? "Tap the tiles in time" : "In time with the music";
            text.PreferredTextSize(400);
        }
    }

    static void Print(string what, Action work)
    {
        // The byte counter covers the current thread only: work on other threads can lengthen the
        // time, but doesn't add bytes.
        var (start, allocated) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
        work();
        Console.WriteLine(
            $"{what}: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F1} ms, {GC.GetAllocatedBytesForCurrentThread() - allocated} bytes");
    }
}
