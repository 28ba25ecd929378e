using System.Diagnostics;
using Gallery.Scenes;
using Kestrine.Screens.Shop;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Measures how long the shop takes to open for the first time: from the tap to the first frame with offers. Run it with GALLIUM_NOOP=1,
/// otherwise software rendering is measured, too.
/// </summary>
sealed class ShopBench : Shop
{
    long start;

    protected override void Play() => start = Stopwatch.GetTimestamp();

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(
            new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = Directory.CreateTempSubdirectory().FullName });
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        ShopBench shop = new();
        shop.Build();
        Await(() => shop.Find<ShopScreen>().Content.Elements.Count > 0);
        Engine.Frame();
        Console.WriteLine(
            $"{Stopwatch.GetElapsedTime(shop.start).TotalMilliseconds:F0} ms until {shop.Find<ShopScreen>().Content.Elements.Count} offers are there");
        Engine.Shutdown();
    }
}
