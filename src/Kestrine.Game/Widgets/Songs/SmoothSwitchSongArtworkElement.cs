using Vantor.Animation;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>Two images that take turns, so that one cover gives way to the next without a gap.</summary>
public sealed class SmoothSwitchSongArtworkElement : UIElement
{
    [Inject] readonly SongAssetLoader songAssetLoader = null!;

    [Authored] Image artworkA = null!;
    [Authored] CanvasGroup artworkACanvasGroup = null!;
    [Authored] Image artworkB = null!;
    [Authored] CanvasGroup artworkBCanvasGroup = null!;
    [Authored] float fadeOutSecs;
    [Authored] float fadeInSecs;

    SongCover coverA = null!, coverB = null!;
    SongTemplate? preloadedSong;
    bool nextIsArtworkA = true;

    public bool Preloading => preloadedSong != null;

    SongCover NextArtworkElement => nextIsArtworkA ? coverA : coverB;
    CanvasGroup NextArtworkElementCanvasGroup => nextIsArtworkA ? artworkACanvasGroup : artworkBCanvasGroup;
    CanvasGroup CurrentArtworkElementCanvasGroup => nextIsArtworkA ? artworkBCanvasGroup : artworkACanvasGroup;

    [Inject]
    void OnInject()
    {
        (coverA, coverB) = (new(songAssetLoader, artworkA), new(songAssetLoader, artworkB));
        artworkACanvasGroup.Alpha = artworkBCanvasGroup.Alpha = 0;
        Object.Destroyed += _ =>
        {
            coverA.Dispose();
            coverB.Dispose();
        };
    }

    /// <summary>The next set-up with this song shows it at once.</summary>
    public void Preload(SongTemplate? song)
    {
        preloadedSong = song;
        NextArtworkElement.Show(song);
    }

    public void Setup(SongTemplate? song)
    {
        if (song != null && song == preloadedSong)
        {
            Switch();
            return;
        }
        preloadedSong = null;
        NextArtworkElement.Show(song, Switch);
    }

    void Switch()
    {
        var (next, current) = (NextArtworkElementCanvasGroup, CurrentArtworkElementCanvasGroup);
        Tweens.KillAll(this);
        if (fadeInSecs > 0)
        {
            Tweens.To(() => next.Alpha, alpha => next.Alpha = alpha, 1, fadeInSecs).SetDelay(current.Alpha > 0 ? fadeOutSecs : 0)
                .SetOwner(this);
            Tweens.To(() => current.Alpha, alpha => current.Alpha = alpha, 0, fadeOutSecs).SetOwner(this);
        }
        else (next.Alpha, current.Alpha) = (1, 0);
        preloadedSong = null;
        nextIsArtworkA = !nextIsArtworkA;
    }
}
