using System.Collections;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Screens.Loading;

/// <summary>
/// The loading screen after a change of the music preferences. Its exit animation leads to the home screen if a song is selected that isn't
/// a tutorial. Otherwise it leads into a play.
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
