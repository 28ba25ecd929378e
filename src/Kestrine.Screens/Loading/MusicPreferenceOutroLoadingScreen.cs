using System.Collections;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Loading;

/// <summary>
/// Covers the search for songs that suit changed music preferences. Its outro leads home, or into a play if no song or a tutorial is
/// selected.
/// </summary>
public sealed class MusicPreferenceOutroLoadingScreen : LoadingScreen
{
    [Inject] readonly FrontendStateData frontendStateData = null!;

    [Authored] GroupChainStep? OutroToRhythmGameSeq = null;
    [Authored] GroupChainStep? OutroToHomescreenSeq = null;

    GroupChainStep? outroSequenceToUse;

    protected override GroupChainStep? OutroSeq => outroSequenceToUse;

    protected override IEnumerator TransitionIn()
    {
        outroSequenceToUse = frontendStateData.SelectedBeatmap is { } waiting && !waiting.IsTutorial()
            ? OutroToHomescreenSeq : OutroToRhythmGameSeq;
        return base.TransitionIn();
    }
}
