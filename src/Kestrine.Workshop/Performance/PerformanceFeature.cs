/*
 * Hooks the performance tools into the app at three levels: the thermal reporter for the whole
 * app, console entries and two debug screens for a session, and a song report for each play. The
 * toggles read and change the state of a shared monitor and keep none of their own. The entry that
 * measures songs starts a PerformanceRunner, which later requests the two screens registered here,
 * so both must stay registered for a run to get through.
 */
using Kestrine.Game.Developer;
using Kestrine.Workshop.Performance;
using Quillon.UI.Console;

[assembly: Feature<PerformanceFeature>]

namespace Kestrine.Workshop.Performance;

public sealed class PerformanceFeature : Feature
{
    const string MenuPath = "Performance/";
    const int SongsMeasured = 3;

    /// <summary>
    /// Resolved again at each use, so a missing binding shows up when a toggle is used and not
    /// while the session is being bound.
    /// </summary>
    static PerformanceMonitor Monitor => AppContext.Instance.Container.Resolve<PerformanceMonitor>()!;

    public override void BindApp(DiVantorContainer container) => container.Bind<DebugThermalStateReporter>();

    /// <summary>
    /// The console's menu entries are only added here, since the console may not exist yet in <see cref="BindApp"/>. They work in every
    /// session, so they are never removed.
    /// </summary>
    public override void BindSession(DiVantorContainer container)
    {
        ZephConsole.AddToggle(MenuPath + "Frame rate", static () => Monitor.Toggle(), static () => Monitor.Showing);
        ZephConsole.AddToggle(MenuPath + "Frame rate when it is bad",
            static () => Monitor.EnableAutoShow(!Monitor.AutoShowEnabled), static () => Monitor.AutoShowEnabled);
        ZephConsole.AddToggle(MenuPath + "Processor",
            static () => Monitor.EnableShowProcessorFreq(!Monitor.ShowProcessorFreq), static () => Monitor.ShowProcessorFreq);
        ZephConsole.AddMenu(MenuPath + "Measure songs and quit", static () =>
        {
            ZephConsole.instance!.Visible = false;
            // DistinctBy keeps the first chart of each song, so three charts of one song count as
            // one. With fewer than 3 songs, the run is just shorter.
            new PerformanceRunner([.. Config.SongConfig.Beatmaps.DistinctBy(static beatmap => beatmap.Song).Take(SongsMeasured)]).Start();
        });
    }

    public override void AddSessionScreens(ContextScreens screens, UIConfigScreens templates)
    {
        Add<PerformanceRunnerIntroScreen>(templates.PerformanceRunnerIntroScreen);
        Add<PerformanceRunnerCompleteScreen>(templates.PerformanceRunnerCompleteScreen);

        void Add<T>(VantorAsset? asset) where T : UIScreen =>
            screens.Add<T>(asset, ScreenLayer.Debug, 900, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.NeverPersist);
    }

    public override void BindPlay(DiVantorContainer container) => container.Bind<SongReport>();
}
