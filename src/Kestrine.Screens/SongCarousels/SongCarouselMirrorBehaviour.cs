using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Shows the current song of a carousel in another place, together with the time until the next song.</summary>
public sealed class SongCarouselMirrorBehaviour : UIElement
{
    [Inject] readonly SongCarouselModel songCarouselModel = null!;

    [Authored(Inline = true)] readonly SongCarouselSlots slots = new();
    [Authored] Image? timeProgressElement = null;
    [Authored] SongBackgroundElement? songBackgroundElement = null;
    /// <summary>How long it takes the background to change its colours, in seconds.</summary>
    [Authored] float animateBackgroundGradientDuration = 0.5f;
    /// <summary>Whether a carousel's first song is shown even before it is played.</summary>
    [Authored] bool setupViewOnInitialiseBeatmap = false;
    /// <summary>Whether <see cref="slots"/> is reset each time this component becomes visible.</summary>
    [Authored] bool initialiseStateOnBeatmap = false;

    [Inject]
    void Listen(
        Signal<SongCarouselSetMusicEvent> songCarouselSetMusicEvent,
        Signal<SongCarouselInitialiseMusicEvent> songCarouselInitialiseMusicEvent)
    {
        songCarouselSetMusicEvent.Add(set =>
        {
            if (Object.ActiveInHierarchy) SetBeatmap(set.Beatmap, instant: false);
        }, this);
        songCarouselInitialiseMusicEvent.Add(first =>
        {
            if (setupViewOnInitialiseBeatmap) SetBeatmap(first.Beatmap, instant: true);
        }, this);
    }

    protected override void OnEnabled()
    {
        if (initialiseStateOnBeatmap) slots.InitialiseState();
        SetBeatmap(songCarouselModel.LastBeatmapSet, instant: true);
    }

    void SetBeatmap(BeatmapTemplate? beatmap, bool instant)
    {
        if (beatmap == null) return;
        slots.Show(beatmap);
        if (songBackgroundElement) songBackgroundElement.Follow(beatmap.Song, instant, animateBackgroundGradientDuration);
    }

    protected override void OnUpdate()
    {
        if (timeProgressElement && songCarouselModel.LastBeatmapDurationSecs > 0)
            timeProgressElement.FillAmount =
                (float)((Time.Now - songCarouselModel.LastBeatmapSetTimeSecs) / songCarouselModel.LastBeatmapDurationSecs);
    }
}
