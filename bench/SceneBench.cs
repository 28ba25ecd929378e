/*
 * Builds a fixed scene, runs it for 1,000 frames to warm up and for 3,000 more to measure, and
 * prints the median and the fastest tenth. Each time covers both moving the images and the
 * engine's frame.
 */
using Vantor;
using Vantor.Desktop;
using Vantor.Graphics;
using Vantor.UI;

namespace Bench;

/// <summary>
/// Measures the processor time of a frame with 600 particles, 50 texts and 1,500 images, of which 100 move. The same scene was used to
/// compare the engine with others. Run it with GALLIUM_NOOP=1, otherwise software rendering is measured, too.
/// </summary>
static class SceneBench
{
    const int Images = 1500, Texts = 50, Moving = 100, Particles = 600, Frames = 3000;

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(new() { Offscreen = true, DataFolder = Path.GetTempPath() });
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        Drawing.Samples = 0;
        new SceneObject("Camera") { LocalPosition = new(0, 0, -8) }.Add<Camera>();
        // One burst creates all particles, and their lifetime of a million seconds far outlasts
        // the 4,000 frames, so their number stays the same.
        new SceneObject("Particles").Add<ParticleSystem>(
            p => (p.MaxCount, p.Burst, p.Lifetime, p.Loop, p.Spread) = (Particles, Particles, 1e6f, false, 180));

        var canvas = new SceneObject("Canvas");
        canvas.Add<Canvas>();
        var images = new Image[Images];
        // Fills rows of 30, with 24 between neighbours: image 31 is in column 1 of row 1, at
        // (-336, -576).
        for (var i = 0; i < Images; i++)
        {
            images[i] = new SceneObject("Image", canvas).Add<Image>();
            (images[i].Rect.AnchoredPosition, images[i].Rect.SizeDelta) = (new(i % 30 * 24 - 360, i / 30 * 24 - 600), new(20, 20));
        }
        var texts = new TextLabel[Texts];
        for (var i = 0; i < Texts; i++)
        {
            texts[i] = new SceneObject("Text", canvas).Add<TextLabel>();
            (texts[i].Text, texts[i].Rect.AnchoredPosition) = ("Tap the tiles " + i, new(i % 5 * 140 - 280, i / 5 * 100 - 500));
        }

        var times = new double[Frames];
        // Negative frames are the warm-up. They do the same work, but their times aren't kept.
        for (var frame = -1000; frame < Frames; frame++)
        {
            var start = ProcessorTime.Milliseconds;
            for (var i = 0; i < Moving; i++)
            {
                // Takes every 15th image, so the moving ones are spread over the whole grid.
                var rect = images[i * (Images / Moving)].Rect;
                // Adding 1,000 keeps the sum from being negative, since a remainder in C# takes
                // the sign of its left side. X runs from -360 to 359 and then starts over.
                rect.AnchoredPosition = rect.AnchoredPosition with { X = (i * 7 + frame + 1000) % 720 - 360 };
            }
            Engine.Frame();
            if (frame >= 0) times[frame] = ProcessorTime.Milliseconds - start;
        }
        Array.Sort(times);
        Console.WriteLine(
            $"{times[Frames / 2]:F3} ms of processor a frame (fastest tenth {times[Frames / 10]:F3}), {Drawing.CallCount} draw calls");
        Engine.Shutdown();
    }
}
