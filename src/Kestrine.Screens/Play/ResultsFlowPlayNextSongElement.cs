using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Results;

namespace Kestrine.Screens.Play;

/// <summary>Offers the next song, to be played at once. The player can also skip to another.</summary>
public sealed class ResultsFlowPlayNextSongElement : ResultsBaseAddonElement
{
    [Inject(Optional = true)] readonly NextPlay? nextPlay = null;

    [Authored] UIButton? playButton = null;
    [Authored] UIButton? nextButton = null;
    [Authored] SongInfoElement? nextSongElement = null;
    [Authored] FlowChain? moveToNextAnimationChain = null;
    /// <summary>The chain's step at which the previous song is hidden, and the next one can take its place.</summary>
    [Authored] ActionChainStep? refreshStep = null;

    SongResultsScreen screen = null!;

    protected override void OnCreated()
    {
        playButton.TryAddListener(HandlePlaySelected);
        nextButton.TryAddListener(HandleNextSelected);
        if (refreshStep) refreshStep.Action = RefreshUI;
    }

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        this.screen = screen;
        Object.Active = nextPlay is { IsOffered: true };
        if (Object.Active) RefreshUI();
    }

    public void RefreshUI()
    {
        if (nextSongElement && nextPlay?.Beatmap is { } next) nextSongElement.Setup(next);
    }

    public void HandlePlaySelected() => screen.LeaveFor(nextPlay!.Start);

    public void HandleNextSelected()
    {
        if (moveToNextAnimationChain && moveToNextAnimationChain.IsPlaying) return;
        nextPlay!.Skip();
        if (moveToNextAnimationChain) moveToNextAnimationChain.Play();
        else RefreshUI();
    }
}
