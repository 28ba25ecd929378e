using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Shows the name of the current song. The previous name fades out before the new one fades in.</summary>
public sealed class SongCarouselNameDisplay : UIElement
{
    [Authored] SongInfoElement? songInfoElement = null;
    /// <summary>The animations that change the name. If one of them is null, the name changes without an animation.</summary>
    [Authored] FlowMotion? fadeInAni = null, fadeOutAni = null;

    BeatmapTemplate? currentBeatmap;

    [Inject]
    void Listen()
    {
        if (fadeOutAni) fadeOutAni.Settings.OnSequenceComplete.Add(FadeIn);
    }

    public void Setup(BeatmapTemplate? beatmap)
    {
        if (beatmap == currentBeatmap && beatmap != null) return;
        var last = currentBeatmap;
        currentBeatmap = beatmap;

        if (!fadeInAni || !fadeOutAni)
        {
            Object.Active = beatmap != null;
            ShowName();
        }
        // When the previous name has faded out, the new one fades in automatically.
        else if (fadeOutAni.IsPlaying) return;
        else if (last == null && beatmap == null)
        {
            // Without a song, the placeholder text of the template has to be hidden.
            fadeOutAni.PlayFromStart();
            fadeOutAni.Skip();
        }
        else if (last == null) FadeIn();
        else if (beatmap != null && fadeInAni.IsPlaying) ShowName();
        else
        {
            fadeInAni.Skip();
            fadeOutAni.PlayFromStart();
        }
    }

    void FadeIn()
    {
        if (currentBeatmap == null) return;
        ShowName();
        if (fadeInAni) fadeInAni.PlayFromStart();
    }

    void ShowName()
    {
        if (songInfoElement && currentBeatmap != null) songInfoElement.Setup(currentBeatmap);
    }
}
