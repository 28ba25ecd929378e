using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Elements;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Events;

/// <summary>The panel of a running event on the events' tab. It only shows the event; commands change it.</summary>
public abstract class EventElement : UIElement, IAudioFocusableElement
{
    [Inject] protected readonly AppMusicSelector appMusicSelector = null!;

    [Authored] protected EventHeaderElement? headerElement = null;
    [Authored] protected SongCarouselView? songCarouselView = null;
    /// <summary>A background in the colours of the song that is playing.</summary>
    [Authored] protected SongBackgroundElement? songBackgroundElement = null;

    const float SongGradientLerpDuration = 0.25f;

    protected UIScreen eventUiScreen = null!;

    public IBaseLiveOpsEvent BaseEvent { get; protected set; } = null!;
    public UIRect? AudioFocusArea => Rect;
    public virtual bool TakesDefaultAudioFocus => false;
    /// <summary>
    /// Whether the panel shows a dialog with the last play's rewards. If so, the events' tab doesn't also offer cards in return for
    /// watching an ad.
    /// </summary>
    public bool ShowsRewards { get; protected set; }
    /// <summary>Whether this panel's songs are playing, or were the last to play.</summary>
    public bool IsInFront { get; private set; } = true;

    protected override void OnCreated()
    {
        if (songCarouselView) songCarouselView.PreviewActiveSongs = false;
    }

    public void SetupBase(UIScreen eventScreen, IBaseLiveOpsEvent evt)
    {
        eventUiScreen = eventScreen;
        BaseEvent = evt;
        Setup(eventScreen);
    }

    public virtual void Setup(UIScreen eventScreen)
    {
        if (headerElement) headerElement.Setup(BaseEvent.BaseTemplate);
        SetEndTimeDisplay(BaseEvent.EventEndTime);
    }

    /// <summary>Adds the panel's animations to those of the tab. Called each time the tab opens.</summary>
    /// <param name="animateXpElementIn">Brings in the season's bar, to which a play's points can fly.</param>
    public abstract void SetupForAnimateIn(
        ParallelChainStep parentAnimationChain, MotionChainStep animateXpElementIn, MotionChainStep animateXpElementOut);

    public virtual void OnScreenTransitionOut() { }

    protected void SetEndTimeDisplay(DateTime time)
    {
        if (headerElement) headerElement.SetEndTimeDisplay(time);
    }

    // Songs

    protected void SetCarouselSongs(List<BeatmapTemplate> beatmaps)
    {
        if (!songCarouselView) return;
        songCarouselView.SetActiveWhenScreenEnabled(eventUiScreen);
        songCarouselView.Setup(beatmaps);
        songCarouselView.SetupAutoGradientLerp(songBackgroundElement, SongGradientLerpDuration);
    }

    protected void PreviewSong(BeatmapTemplate beatmap)
    {
        if (songCarouselView)
        {
            songCarouselView.ChooseBeatmap(beatmap);
            return;
        }
        if (beatmap.Song is { } song) appMusicSelector.ToggleMusic(song);
        if (songBackgroundElement) songBackgroundElement.Setup(beatmap.Song, animate: true);
    }

    public virtual void HandleAudioFocusStart()
    {
        foreach (var panel in Object.Parent!.Children)
            if (panel.Get<EventElement>() is { } element) element.IsInFront = element == this;
        if (!songCarouselView) return;
        songCarouselView.PreviewActiveSongs = true;
        songCarouselView.PlayCurrentBeatmap();
    }

    public virtual void HandleAudioFocusEnd()
    {
        if (songCarouselView) songCarouselView.PreviewActiveSongs = false;
    }
}
