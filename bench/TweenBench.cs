/*
 * Finds the cost of the tweens by subtraction. Measure returns the mean milliseconds of 1,000
 * frames; it runs once without tweens, and later with 5,000 endless ones. The printed bytes are
 * the total of those last 1,000 frames, not of one.
 */
using System.Diagnostics;
using Vantor;
using Vantor.Animation;
using Vantor.Platforms;

namespace Bench;

/// <summary>Measures how much time 5,000 tweens, with all kinds of easing, add to a frame in which nothing is drawn.</summary>
static class TweenBench
{
    public static void Run(string[] options)
    {
        using var platform = new HeadlessPlatform();
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        var idle = Measure();
        var values = new float[5000];
        for (var i = 0; i < values.Length; i++)
        {
            // The lambdas need a copy of their own, since a for loop shares one variable i, which
            // is 5,000 once the loop is over.
            var at = i;
            Tweens.To(
                () => values[at], v => values[at] = v, 10, 1 + i % 7).SetEase((Ease)(i % (int)Ease.Custom)).SetLoops(-1, LoopMode.Yoyo);
        }
        // A warm-up, whose result is dropped.
        Measure();
        var before = GC.GetAllocatedBytesForCurrentThread();
        var busy = Measure();
        var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        Console.WriteLine($"5,000 tweens: {busy - idle:F2} ms a frame, {bytes} bytes");
        Engine.Shutdown();
    }

    static double Measure()
    {
        const int frames = 1000;
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < frames; i++) Engine.Frame();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / frames;
    }
}
