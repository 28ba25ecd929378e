using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Names the song in focus. The last name goes before the next one comes.</summary>
public sealed class SongCarouselNameDisplay : UIElement
{
    [Authored] SongInfoElement? songInfoElement = null;
    /// <summary>If one of them is null, names replace each other at once.</summary>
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
        // When it ends, the name that is due by then fades in.
        else if (fadeOutAni.IsPlaying) return;
        else if (last == null && beatmap == null)
        {
            // Hides the template's placeholder, which isn't a song's name.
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
