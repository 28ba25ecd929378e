using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Shuffle;

namespace Kestrine.Screens.Play;

/// <summary>Starts the song that would come next on the home screen, without returning there first.</summary>
public sealed class NextPlay(
    ShufflePlayController shufflePlayController, ShufflePlayModel shufflePlayModel, PlaySetups playSetups, GameSetup current,
    GameController gameController, FeatureFlags featureFlags, FtueUiElements ftueUiElements, Kestrine.Rules.Boxes.HardGates hardGates,
    IMorvicClient morvicClient, Signal<GotoRhythmGame_Event> gotoRhythmGame)
{
    /// <summary>
    /// The id of the button that starts the next song. The button is hidden from new players, so that they see their rewards on the home
    /// screen first.
    /// </summary>
    const string UiElement = "play-next";

    /// <summary>
    /// Whether the player can go straight to the next song. That isn't possible in events, or if all boxes are full: then the player has to
    /// open one on the home screen.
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
        // The home screen shows this song, too, when the player returns.
        morvicClient.Execute(
            new SetSelectedSong_MorvicAudit(beatmap.Root) { song = beatmap, songSelectionSourceType = SongSelectSourceType.RandomShuffle });
        var setup = playSetups.Create(beatmap);
        setup.SongSelectSource = SongSelectSourceType.RandomShuffle;
        gotoRhythmGame.Dispatch(new(setup));
    }
}
