/*
 * Records frame times and memory while the game is in the Playing state, and writes them to a
 * "Performance" folder in the platform's data folder. State events drive it: entering Playing
 * starts the recording, leaving it stops the recording, and Results or Retrying writes the report.
 * The field play is set from an attempt's first Playing until its report is written, so it also
 * prevents a second write. OnDiDestroyed writes an attempt that was left midway.
 */
using Quillon.Hosting.Performance;
using Quillon.Hosting.Performance.Recorders;
using Quillon.Hosting.Performance.Writers;
using Quillon.UI.Console;

namespace Kestrine.Workshop.Performance;

/// <summary>Writes the frame times and memory usage of each play to a file with the chart's name. Pauses are left out.</summary>
public sealed class SongReport : IDiDestroyedHandler
{
    const string MenuPath = "Performance/Frame times";

    readonly EventBus eventBus;
    readonly GameSetup setup;
    readonly IRunner runner;
    readonly FrameRateVantorViewer viewer = new();
    string song = "";
    /// <summary>The current attempt's data for the report; null until it begins. A retry is reported as a play of its own.</summary>
    Dictionary<string, string>? play;

    public SongReport(EventBus eventBus, GameSetup setup, PerfGameData gameData)
    {
        this.eventBus = eventBus;
        this.setup = setup;
        var folder = Path.Combine(Engine.Platform.DataFolder, "Performance") + Path.DirectorySeparatorChar;
        runner = RunnerComponent.Create(gameData.Data, dontDestroyOnLoad: false);
        runner.Add(new FrameRateRecorder(), new FrameRateFileWriter(folder, outputAllFrames: true), viewer);
        runner.Add(new MemoryRecorder(), new MemoryFileWriter(folder));
        ZephConsole.AddMenu(MenuPath, Show);
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged);
    }

    public void OnDiDestroyed()
    {
        ZephConsole.RemoveMenu(MenuPath);
        // Closes the console's view only if it is this report's own. Delegates are equal only with
        // the same target, so a view opened by another report stays.
        if (ZephConsole.Exists && ZephConsole.instance!.DrawGUIBodyHandler == Draw) ZephConsole.instance.Defocus();
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnStateChanged);
        Write();
    }

    void Show() => ZephConsole.instance!.Focus(Draw);

    void Draw(ImmediateGui gui)
    {
        // Set before View below, so that the viewer has the gui of the current call.
        viewer.Gui = gui;
        if (gui.Button("Close", Color.White)) ZephConsole.instance!.Defocus();
        runner.View();
    }

    void OnStateChanged(GameControllerStateChangedEvent change)
    {
        if (change.NewState == GameControllerState.Playing)
        {
            // Null only at an attempt's first Playing. After a pause, the same song and play_id
            // are used again, so both stretches belong to one play.
            if (play == null)
            {
                song = setup.BeatMap!.idLabel;
                play = new() { ["play_id"] = setup.PlayId };
            }
            runner.StartEvent(song, play);
        }
        else if (change.PreviousState == GameControllerState.Playing) runner.StopEvent(song, play);
        // Comes after the stop above: going from Playing to Retrying first ends the event, then
        // writes it. Failed writes nothing yet; play is kept until a retry or OnDiDestroyed.
        if (change.NewState is GameControllerState.Results or GameControllerState.Retrying) Write();
    }

    void Write()
    {
        if (play != null) runner.WriteAsync();
        play = null;
    }
}
