using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Names the song in focus. The last name fades before the next one comes.</summary>
public sealed class SongCarouselNameDisplay : UIElement
{
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] CanvasGroup canvasGroup = null!;
    [Authored] float fadeDuration = 0.2f;

    BeatmapTemplate? shown;

    public void Setup(BeatmapTemplate? beatmap)
    {
        if (beatmap == shown) return;
        shown = beatmap;
        Tweens.KillAll(this);
        FadeTo(0).OnComplete(() =>
        {
            if (shown == null) return;
            songInfoElement.Setup(shown);
            FadeTo(1);
        });
    }

    Tween FadeTo(float alpha) =>
        Tweens.To(() => canvasGroup.Alpha, shownAlpha => canvasGroup.Alpha = shownAlpha, alpha, fadeDuration).SetOwner(this);
}
