using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>Shows the song of a carousel somewhere else, and how long it will stay.</summary>
public sealed class SongCarouselMirrorBehaviour : UIElement
{
    [Inject] readonly SongCarouselModel songCarouselModel = null!;

    [Authored(Inline = true)] readonly SongCarouselSlots slots = new();
    [Authored] Image? timeProgressElement = null;
    [Authored] SongBackgroundElement? songBackgroundElement = null;
    /// <summary>In seconds.</summary>
    [Authored] float animateBackgroundGradientDuration = 0.5f;
    /// <summary>Shows a carousel's first song before that is heard.</summary>
    [Authored] bool setupViewOnInitialiseBeatmap = false;
    /// <summary>Whether the slots are reset each time this component becomes visible.</summary>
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
