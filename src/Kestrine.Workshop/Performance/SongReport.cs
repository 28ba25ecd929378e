using Quillon.Hosting.Performance;
using Quillon.Hosting.Performance.Recorders;
using Quillon.Hosting.Performance.Writers;

namespace Kestrine.Workshop.Performance;

/// <summary>Each song leaves its frame times and memory in a file of its chart's name. Pauses don't count.</summary>
public sealed class SongReport : IDiDestroyedHandler
{
    readonly EventBus eventBus;
    readonly GameSetup setup;
    readonly IRunner runner = RunnerComponent.Create(null, dontDestroyOnLoad: false);
    string song = "";
    /// <summary>Each try is a play of its own.</summary>
    Dictionary<string, string>? play;

    public SongReport(EventBus eventBus, GameSetup setup)
    {
        (this.eventBus, this.setup) = (eventBus, setup);
        var folder = Path.Combine(Engine.Platform.DataFolder, "Performance") + Path.DirectorySeparatorChar;
        runner.Add(new FrameRateRecorder(), new FrameRateFileWriter(folder, outputAllFrames: true));
        runner.Add(new MemoryRecorder(), new MemoryFileWriter(folder));
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged);
    }

    public void OnDiDestroyed()
    {
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnStateChanged);
        Write();
    }

    void OnStateChanged(GameControllerStateChangedEvent change)
    {
        if (change.NewState == GameControllerState.Playing)
        {
            if (play == null) (song, play) = (setup.BeatMap!.idLabel, new() { ["play_id"] = setup.PlayId });
            runner.StartEvent(song, play);
        }
        else if (change.PreviousState == GameControllerState.Playing) runner.StopEvent(song, play);
        if (change.NewState is GameControllerState.Results or GameControllerState.Retrying) Write();
    }

    void Write()
    {
        if (play != null) runner.WriteAsync();
        play = null;
    }
}
