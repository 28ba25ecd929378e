using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Shuffle;

namespace Kestrine.Screens.Play;

/// <summary>Starts another song without returning home: the one that would come next there.</summary>
public sealed class NextPlay(
    ShufflePlayController shufflePlayController, ShufflePlayModel shufflePlayModel, PlaySetups playSetups, GameSetup current,
    GameController gameController, FeatureFlags featureFlags, FtueUiElements ftueUiElements, Kestrine.Rules.Boxes.HardGates hardGates,
    IMorvicClient morvicClient, Signal<GotoRhythmGame_Event> gotoRhythmGame)
{
    /// <summary>Hidden from new players, who return home first to be shown their rewards.</summary>
    const string UiElement = "play-next";

    /// <summary>
    /// Whether another song is offered. Not in events, which decide what follows, nor with full boxes: the player has to open one at home.
    /// </summary>
    public bool IsOffered => featureFlags.ShufflePlayResultsFlowPlayNextEnabled && current.AssociatedLiveOpsEvent == null
        && ftueUiElements.CanShowElementId(UiElement, defaultValue: true) && !hardGates.IsUserHardGated() && Beatmap != null;

    public BeatmapTemplate? Beatmap => shufflePlayModel.NextBeatmap?.template;

    public void Skip() => shufflePlayController.MoveToNextBeatmap(isAutoShuffle: false);

    /// <summary>Starts the next song. Call it only while <see cref="IsOffered"/> is true.</summary>
    public void Start()
    {
        var beatmap = Beatmap!;
        gameController.SetState(GameControllerState.CompleteTimeToQuit);
        shufflePlayController.MoveToNextBeatmap(isAutoShuffle: false);
        // Home shows this song, too, when the player comes back.
        morvicClient.Execute(
            new SetSelectedSong_MorvicAudit(beatmap.Root) { song = beatmap, songSelectionSourceType = SongSelectSourceType.RandomShuffle });
        var setup = playSetups.Create(beatmap);
        setup.SongSelectSource = SongSelectSourceType.RandomShuffle;
        gotoRhythmGame.Dispatch(new(setup));
    }
}
