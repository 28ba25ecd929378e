using Kestrine.Rules.Authoring;

namespace Kestrine.Workshop.ChartLink;

/// <summary>Replaces the chart of the running song without interrupting the music. A chart with mistakes changes nothing.</summary>
public sealed class ReaperBeatmapChangedCommand : SignalCommand<ReaperBeatmapChangedEvent>
{
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly BeatmapInstance beatmapInstance = null!;
    [Inject] readonly PlayReset reset = null!;
    [Inject] readonly GameInteractionController notes = null!;
    [Inject] readonly BeatmapUpdatedSignal beatmapUpdatedSignal = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongConfig songConfig = null!;

    public override void Execute(ReaperBeatmapChangedEvent reaperBeatmapChangedEvent)
    {
        MidiBuildResult result = new();
        var built = new CreateBeatmapFromMidi(gameConfig, songConfig).Create(reaperBeatmapChangedEvent.MidiData, result);
        if (!result.Success)
        {
            // Logged as a warning, since an error would restart the game.
            Logger.WarnCh("Reaper", "Error Generating Beatmap:\n", result.GetErrors());
            popupSignal.Dispatch(new()
            {
                PrefabAsset = gameConfig.UIConfig.Screens.PopupScreen, Title = "Error Generating Beatmap",
                Description = result.GetErrors(), ButtonA = "Ok",
            });
            return;
        }

        Logger.InfoCh("Reaper", "Beatmap Generation Complete!");
        // The new chart is also used after a restart of the song, or a pause.
        gameSetup.BeatMap = CreateBeatmap(gameSetup.BeatMap!, built);

        var songTime = beatmapPlayer.SongTime;
        var isPlaying = beatmapPlayer.Playing;
        beatmapInstance.SetupWithBeatmap(gameSetup.BeatMap, gameSetup.BeatmapOverrideTemplate);
        beatmapPlayer.Setup(beatmapInstance);
        beatmapPlayer.HoldAt(songTime);
        beatmapPlayer.VisualImpactWatcher.SkipTo(beatmapPlayer.GetBeatSetIndex(songTime, 1));
        reset.RebuildInteractions();
        notes.LeaveOutUntil(songTime);
        beatmapPlayer.SetPlaying(isPlaying);
        beatmapPlayer.Update();
        beatmapUpdatedSignal.Dispatch();
    }

    BeatmapTemplate CreateBeatmap(BeatmapTemplate played, in BeatmapBuilderData built)
    {
        var song = played.Song!;
        song.BPM = built.Tempo;
        song.SilentBeats = built.SilentBeats;
        song.TimeSignature = built.TimeSignature;

        var difficulty = built.SongDifficulty ?? played.GetDifficulty();
        return new(played.Root)
        {
            id = played.id, idLabel = played.idLabel, Song = song, BeatmapVariantReference = new(played.Root)
            {
                id = played.BeatmapVariantReference?.id ?? 0, idLabel = played.BeatmapVariantReference?.idLabel ?? "", Song = song,
                Difficulty = difficulty, Description = built.Lyrics, BeatmapType = built.BeatmapVariantType,
                InteractionsReference = built.Interactions, MaxNumLanes = FindBeatmapFromTrackName.Lanes,
                MaxScore = difficulty == null ? 0 : PerfectScore.Of(built.Interactions, difficulty, gameConfig.TopOfFunnelConfig),
            },
        };
    }
}
