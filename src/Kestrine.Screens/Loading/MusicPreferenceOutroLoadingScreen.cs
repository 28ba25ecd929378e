using System.Collections;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Loading;

/// <summary>Covers the search for songs that suit a changed taste. It leaves towards the song that waits, or home.</summary>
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
