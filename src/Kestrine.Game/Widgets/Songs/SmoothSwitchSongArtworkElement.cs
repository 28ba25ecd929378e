using Vantor.Animation;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>Shows songs' covers in two images, so that one cover can fade into the next.</summary>
public sealed class SmoothSwitchSongArtworkElement : UIElement
{
    [Authored] SongArtworkElement artworkA = null!;
    [Authored] CanvasGroup artworkACanvasGroup = null!;
    [Authored] SongArtworkElement artworkB = null!;
    [Authored] CanvasGroup artworkBCanvasGroup = null!;
    [Authored] float fadeOutSecs;
    [Authored] float fadeInSecs;

    SongTemplate? preloadedSong;
    bool nextIsArtworkA = true;

    public bool Preloading => preloadedSong != null;

    SongArtworkElement NextArtworkElement => nextIsArtworkA ? artworkA : artworkB;
    CanvasGroup NextArtworkElementCanvasGroup => nextIsArtworkA ? artworkACanvasGroup : artworkBCanvasGroup;
    CanvasGroup CurrentArtworkElementCanvasGroup => nextIsArtworkA ? artworkBCanvasGroup : artworkACanvasGroup;

    [Inject]
    void OnInject()
    {
        artworkBCanvasGroup.Alpha = 0;
        artworkACanvasGroup.Alpha = 0;
    }

    /// <summary>Loads the cover of a song, so that the next set-up with this song shows it at once.</summary>
    public void Preload(SongTemplate? song)
    {
        preloadedSong = song;
        NextArtworkElement.Setup(song);
    }

    public void Setup(SongTemplate? song)
    {
        if (song != null && song == preloadedSong)
        {
            Switch();
            return;
        }
        preloadedSong = null;
        NextArtworkElement.Setup(song, Switch);
    }

    void Switch()
    {
        var next = NextArtworkElementCanvasGroup;
        var current = CurrentArtworkElementCanvasGroup;
        Tweens.KillAll(this);

        if (fadeInSecs > 0)
        {
            Tweens.To(() => next.Alpha, alpha => next.Alpha = alpha, 1, fadeInSecs).SetDelay(current.Alpha > 0 ? fadeOutSecs : 0)
                .SetOwner(this);
            Tweens.To(() => current.Alpha, alpha => current.Alpha = alpha, 0, fadeOutSecs).SetOwner(this);
        }
        else
        {
            next.Alpha = 1;
            current.Alpha = 0;
        }

        preloadedSong = null;
        nextIsArtworkA = !nextIsArtworkA;
    }
}
