/*
 * Looks up the chart for the song name that ReaperLoadBeatmapDispatch has read from an
 * instruction, prepares a game setup for writing it, and sends the game into that song.
 */
using Kestrine.Game.Start;

namespace Kestrine.Workshop.ChartLink;

/// <summary>Begins the song whose chart is being written.</summary>
public sealed class ReaperLoadTrackCommand : SignalCommand<ReaperLoadTrackEvent>
{
    [Inject] readonly FindBeatmapFromTrackName findBeatmapFromTrackName = null!;
    [Inject] readonly Signal<GotoRhythmGame_Event> gotoRhythmGame = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    public override void Execute(ReaperLoadTrackEvent reaperLoadTrackEvent)
    {
        Logger.InfoCh("Reaper", "reaperLoadTrackEvent ", reaperLoadTrackEvent.TrackName);
        // An unknown name ends the command, and the game stays where it is. The name stops at a
        // second colon: "tn:Abc:2" looks for "Abc".
        if (findBeatmapFromTrackName.GetBeatmap(reaperLoadTrackEvent.TrackName) is not { } beatmap) return;
        var setup = GameSetup.CreateForTopOfFunnel(beatmap, featureFlags);
        setup.GameOverFlowType = typeof(BeatmappingGameFlowListener);
        setup.IsBeingWritten = true;
        // The chart is played with the same overrides as for players.
        setup.BeatmapOverrideTemplate = gameConfig.Gameplay.activeBeatmapOverride;
        // The setup is handed over here, so its properties are set before.
        gotoRhythmGame.Dispatch(new(setup));
    }
}
