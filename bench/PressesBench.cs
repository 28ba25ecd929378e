using System.Globalization;
using System.Numerics;
using Kestrine.Screens.Shell;
using Vantor;
using Vantor.Desktop;
using Vantor.Graphics;

namespace Bench;

/// <summary>
/// Presses and drags at random through menus and songs, with real drawing and in game time, and prints the process's memory for every five
/// minutes. Options: the number of minutes, the random seed, and the number of frames per drawn frame. With software rendering on a busy
/// machine, 15 is practical.
/// </summary>
static class PressesBench
{
    const int Width = 540, Height = 960;

    public static void Run(string[] options)
    {
        var minutes = options.Length > 0 ? int.Parse(options[0], CultureInfo.InvariantCulture) : 40;
        using var platform = new DesktopPlatform(
            new() { Offscreen = true, Width = Width, Height = Height, DataFolder = KnownPlayer.CreateFolder() });
        Engine.Start(platform);
        Quillon.Base.Logging.Logger.Init([]);
        GameStart.Open();
        Random random = new(options.Length > 1 ? int.Parse(options[1], CultureInfo.InvariantCulture) : 1);
        var framesForPicture = options.Length > 2 ? int.Parse(options[2], CultureInfo.InvariantCulture) : 1;
        Vector2 at = default;
        var frame = 0;
        // Drawing is turned off only after the update, since the game releases no memory while it is off.
        Engine.AfterLateUpdate += () => Drawing.IsOn = frame % framesForPicture == 0;
        HourBench.Measure(minutes, Press, static () =>
        {
            var heap = GC.GetGCMemoryInfo();
            return $"objects {heap.HeapSizeBytes >> 20} MB, gaps {heap.FragmentedBytes >> 20}, heap {heap.TotalCommittedBytes >> 20}";
        });
        Engine.Shutdown();

        void Press()
        {
            Drawing.IsOn = true;
            var step = frame++ % 4;
            if (step == 0) Input.Inject(1, TouchPhase.Began, at = new(random.Next(Width), random.Next(Height)));
            if (step == 1 && random.Next(5) == 0) Input.Inject(1, TouchPhase.Moved, at += new Vector2(0, random.Next(-200, 200)));
            if (step == 2) Input.Inject(1, TouchPhase.Ended, at);
            Engine.Frame();
        }
    }
}
