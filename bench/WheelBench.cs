/*
 * Plays whole spins in simulated time, without a display, and prints one line for each frame rate.
 * For each spin, Run picks a prize, starts the wheel's routine and draws frames until it is done,
 * then compares the prize at the pointer with the chosen one. The first option sets the number of
 * spins per rate; without it there are 10,000.
 */
using System.Diagnostics;
using Gallery;
using Kestrine.Game.Configuration;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>
/// Spins the prize wheel at several frame rates, speeds up half of the spins by a tap, and counts how often the wheel stops at the chosen
/// prize.
/// </summary>
static class WheelBench
{
    public static void Run(string[] options)
    {
        var spins = options.Length > 0 ? int.Parse(options[0]) : 10_000;
        Config.ReadFromContent();
        using var platform = new HeadlessPlatform();
        Engine.Start(platform);
        Quillon.Base.Logging.Logger.Init([]);
        WheelFixture wheel = new();
        // A prize that fills several fields is still picked no more often than the others.
        var prizes = wheel.Layout.Distinct().ToList();
        // The fixed seed repeats the same prizes and taps in each run.
        Random random = new(1);
        foreach (var rate in (int[])[30, 60, 144])
        {
            Time.Step = 1.0 / rate;
            int landed = 0, frames = 0;
            var start = Stopwatch.GetTimestamp();
            for (var i = 0; i < spins; i++)
            {
                var prize = prizes[random.Next(prizes.Count)];
                var spin = wheel.Wheel.StartRoutine(wheel.Wheel.SpinToClaim(prize, 0, skippable: true))!;
                // Even spins get a tap in a random frame of the first two simulated seconds, at 60
                // frames a second one from 0 to 119. The -1 of odd spins never equals a frame.
                var tap = i % 2 == 0 ? random.Next(rate * 2) : -1;
                for (var frame = 0; !spin.IsDone; frame++, frames++)
                {
                    if (frame == tap) Tap();
                    Engine.Frame();
                }
                // A hit needs the same prize object, less than 0.5 off, and the game's speed back
                // at 1 after a tap.
                if (wheel.AtPointer is var (reward, off) && ReferenceEquals(reward, prize) && off < 0.5f && Time.Scale == 1) landed++;
            }
            Console.WriteLine(
                $"{rate} frames a second: {landed} of {spins} on the chosen prize; a frame took {Stopwatch.GetElapsedTime(start).TotalMicroseconds / frames:F0} µs");
        }
        Engine.Shutdown();
    }

    static void Tap()
    {
        Input.Inject(1, TouchPhase.Began, default);
        Input.Inject(1, TouchPhase.Ended, default);
    }
}
