/*
 * Builds a small container with just the services that screens need, instead of starting a whole
 * game session. It registers one dialog with the screen manager and then opens and closes it 300
 * times. Only the request and the frame after it are timed. The waits for the dialog to become
 * active, and inactive again, keep the rounds apart without counting.
 */
using System.Diagnostics;
using Kestrine.Game.UI.Objects;
using Kestrine.Game.UI.Screens;
using Kestrine.Game.UI.Texts;
using Kestrine.Model.Assets;
using Kestrine.Model.Languages;
using Kestrine.Screens.Popups;
using Quillon.Hosting.Routines;
using Quillon.Base.Storage;
using Quillon.Hosting.Contexts;
using Quillon.Framework.Events;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>Measures how long it takes to open a dialog, including the frame that lays it out. Nothing is drawn.</summary>
static class DialogBench
{
    public static void Run(string[] options)
    {
        using var platform = new HeadlessPlatform(1080, 1920);
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        // With an empty list of loggers, log output adds nothing to the measured time.
        Quillon.Base.Logging.Logger.Init([]);
        Kestrine.Screens.Shell.GameTemplates.Register();
        TamberLang.Init(new LangConfig(), new MemoryPrefsStorage());
        var container = DiContext.Create<DiContext>("App", [new DiInstallerCallback(container =>
        {
            container.Bind<ICoroutineRunner>().From<BaseCoroutineRunner>();
            container.Bind<EventBus>();
            container.BindCanvas();
            container.Bind<UIContainer>();
            container.Bind<ScreenManager>();
        })]).Container;
        var screens = container.Resolve<ScreenManager>()!;
        // The dialog is created on demand, so the first request bears the cost of creating it.
        // That is why the report leaves out the first time.
        screens.AddScreen(
            new(container.Resolve<VantorFactory>()!, typeof(InfoPopupDialog), new VantorAsset { id = "screens/popups/info_popup_dialog" },
            ScreenLayer.Dialog, 0, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.DestroyWhenContextDestroyed));

        var times = new List<double>();
        for (var i = 0; i < 300; i++)
        {
            // Stays null until the callback delivers the dialog. The wait below treats null like a
            // dialog that isn't active yet, so it covers both loading and entering.
            UIScreen? dialog = null;
            var start = Stopwatch.GetTimestamp();
            screens.RequestScreen<InfoPopupDialog>(loaded => (dialog = loaded!).Enter());
            Engine.Frame();
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            while (dialog is not { State: ScreenState.Active }) Engine.Frame();
            // The dialog must be fully closed before the next round, otherwise the next request
            // would meet one that is still open or leaving.
            dialog.Close();
            while (dialog.State != ScreenState.Inactive) Engine.Frame();
        }
        // Skipping 100 rounds leaves 200 that are past the warm-up. Entry 100 of these, once
        // sorted, is the median.
        Console.WriteLine($"the second time {times[1]:F2} ms, later {times.Skip(100).Order().ElementAt(100):F2} ms (median)");
        Engine.Shutdown();
    }
}
