using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Results;

namespace Kestrine.Screens.Play;

/// <summary>Shows the next song on the results screen, with a button to play it at once and another to skip it.</summary>
public sealed class ResultsFlowPlayNextSongElement : ResultsBaseAddonElement
{
    [Inject(Optional = true)] readonly NextPlay? nextPlay = null;

    [Authored] UIButton? playButton = null;
    [Authored] UIButton? nextButton = null;
    [Authored] SongInfoElement? nextSongElement = null;
    [Authored] FlowChain? moveToNextAnimationChain = null;
    /// <summary>The step of the animation at which the previous song is hidden, and the next one can replace it.</summary>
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
