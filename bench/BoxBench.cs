using System.Diagnostics;
using Gallery;
using Kestrine.Game.Configuration;
using Kestrine.Game.Events;
using Kestrine.Game.UI.Controls;
using Kestrine.Game.UI.Screens;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Boxes;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Opens boxes: from the tap to the first picture that moves, and what the show's frames cost the processor. Run it with GALLIUM_NOOP=1, or a
/// processor that draws is measured too.
/// </summary>
static class BoxBench
{
    public static void Run(string[] options)
    {
        Config.ReadFromContent();
        using var platform = new DesktopPlatform(new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = Path.GetTempPath() });
        Engine.Start(platform);
        Quillon.Base.Logging.Logger.Init([]);
        Time.Step = 1 / 60.0;
        PlayerInterface player = new();
        var flow = player.AddDialog<OpenCaseFlow>("screens/boxes/open_case_flow");
        for (var i = 0; i < 30; i++) Engine.Frame();
        foreach (var box in (string[])["song", "cards", "song", "song"])
        {
            var opened = player.OpenBox(box);
            var start = Stopwatch.GetTimestamp();
            flow.Setup(opened.FindUnseenStepsOfType<GachaBoxTransactionStep>().Select(static step => new GachaBoxBoxProvider(step)), PostOpenRecordBoxDestinationType.Unknown);
            flow.Enter();
            Engine.Frame();
            Engine.Frame();
            Console.Write($"{box}: moves after {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms; ");

            List<double> frames = [];
            for (var i = 0; i < 600 || flow.State != ScreenState.Inactive; i++)
            {
                start = Stopwatch.GetTimestamp();
                Engine.Frame();
                frames.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                if (i <= 600) continue;
                flow.OnBackButton();
                if (flow.Object.GetInChildren<CardCaseSelectionVisualsElement>() is { } option && option) option.Object.Get<UIButton>()!.OnTapped();
            }
            frames.Sort();
            Console.WriteLine($"a frame takes {frames[frames.Count / 2]:F2} ms (median), 99 % under {frames[frames.Count * 99 / 100]:F1} ms, at most {frames[^1]:F0} ms");
        }
        Engine.Shutdown();
    }
}
