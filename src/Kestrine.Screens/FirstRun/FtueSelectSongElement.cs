using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.FirstRun;

/// <summary>One of the songs with which a new player can begin. It plays while it is selected.</summary>
public sealed class FtueSelectSongElement : UIElement
{
    const string SongPlayingStateParam = "SongPlaying", HarderSongStateParam = "HarderFTUESong",
        FTUEShowDifficultyParam = "ShowFTUEDifficulty";

    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] UIButton selectButton = null!;
    [Authored] FlowMultiToggle state = null!;
    [Authored] BaseChainStep? animateInStep = null;

    BeatmapTemplate beatmap = null!;
    Action<BeatmapTemplate>? onSelected;

    [Inject]
    void Listen() => selectButton.AddListener(HandleSongSelected);

    public void Setup(BeatmapTemplate beatmap, bool showDifficulty, ParallelChainStep animateInChain, Action<BeatmapTemplate> onSelected)
    {
        this.beatmap = beatmap;
        this.onSelected = onSelected;
        if (animateInStep) animateInChain.Steps.Add(animateInStep);
        songInfoElement.Setup(beatmap);
        state.Setup();
        state[HarderSongStateParam] = beatmap.BeatmapVariantReference.IsHarderFTUEBeatmap();
        state[FTUEShowDifficultyParam] = showDifficulty;
    }

    /// <summary>Removes the element, and takes its step out of the chain, which may have other steps.</summary>
    public void Remove(ParallelChainStep animateInChain)
    {
        animateInChain.Steps.Remove(animateInStep);
        Object.Destroy();
    }

    void HandleSongSelected() => onSelected?.Invoke(beatmap);

    public void Select() => state[SongPlayingStateParam] = true;
    public void Deselect() => state[SongPlayingStateParam] = false;
}
