using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>
/// Goes through songs by itself: the one in focus is heard, and colours what lies behind. How it looks is up to its behaviour.
/// </summary>
public sealed class SongCarouselView : UIElement
{
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly Signal<SongCarouselSetMusicEvent> songCarouselSetMusicEvent = null!;
    [Inject] readonly Signal<SongCarouselInitialiseMusicEvent> songCarouselInitialiseMusicEvent = null!;

    [Authored] SongCarouselBehaviourBase? behaviour = null;
    [Authored] SongBackgroundElement? songBackgroundElement = null;
    /// <summary>Nothing moves before this screen is there, or once it goes.</summary>
    [Authored] UIScreen? activeWhenScreenEnabled = null;
    [Authored] bool previewActiveSongs = true;
    /// <summary>Other screens may show the same song: <see cref="SongCarouselMirrorBehaviour"/>.</summary>
    [Authored] bool sendSetMusicEvents = false;
    /// <summary>The first song colours what lies behind before it is heard.</summary>
    [Authored] bool setupViewOnInitialiseBeatmap = true;
    /// <summary>In seconds: until what lies behind has the next song's colours.</summary>
    [Authored] float animateBackgroundGradientDuration = 0.5f;

    Action<BeatmapTemplate>? onSongChanged;
    bool isPaused, wasStopped, isNextAnnounced;

    /// <summary>Off while something else is to be heard.</summary>
    public bool PreviewActiveSongs { get => previewActiveSongs; set => previewActiveSongs = value; }
    public BeatmapTemplate? CurrentBeatmap => behaviour ? behaviour.CurrentBeatmap : null;

    /// <summary>For one of several on a screen, which take turns in being heard.</summary>
    public void SetAudioFocus(bool hasFocus)
    {
        previewActiveSongs = hasFocus;
        if (hasFocus) PlayCurrentBeatmap();
    }

    public void SetActiveWhenScreenEnabled(UIScreen screen) => activeWhenScreenEnabled = screen;
    /// <summary>What lies elsewhere can take the colours of the song in focus, too.</summary>
    public void SetupAutoGradientLerp(SongBackgroundElement? background, float duration)
    {
        if (!background) return;
        (songBackgroundElement, animateBackgroundGradientDuration) = (background, duration);
        RefreshViewForBeatmap(CurrentBeatmap, instant: true);
    }

    public void SetSendSetMusicEvents(bool send) => sendSetMusicEvents = send;

    public void Setup(IReadOnlyList<BeatmapTemplate> beatmaps, Action<BeatmapTemplate>? onSongChanged = null)
    {
        this.onSongChanged = onSongChanged;
        if (!behaviour) return;
        var last = CurrentBeatmap;
        behaviour.Setup(beatmaps, PlayBeatmap);
        wasStopped |= behaviour.PlaysWhenSetUp && CurrentBeatmap != last;
        if (setupViewOnInitialiseBeatmap) RefreshViewForBeatmap(CurrentBeatmap, instant: true);
        if (behaviour.PlaysWhenSetUp) songCarouselInitialiseMusicEvent.Dispatch(new(CurrentBeatmap));
    }

    public void Clear()
    {
        if (behaviour) behaviour.Clear();
    }

    public void PlayCurrentBeatmap()
    {
        if (behaviour) behaviour.PlayCurrentBeatmap();
    }

    public void ChooseBeatmap(BeatmapTemplate beatmap)
    {
        if (behaviour) behaviour.ChooseBeatmap(beatmap);
    }

    public void PauseBehaviour(bool pause) => (isPaused, wasStopped) = (pause, wasStopped || pause);

    protected override void OnEnabled() => wasStopped |= behaviour && behaviour.PlaysWhenEnabled;

    protected override void OnUpdate()
    {
        if (!behaviour || isPaused || activeWhenScreenEnabled && activeWhenScreenEnabled.State != ScreenState.Active)
        {
            wasStopped = true;
            return;
        }
        // Something else may have been heard meanwhile.
        if (wasStopped) behaviour.DoReEnable();
        wasStopped = false;
        behaviour.DoUpdate();
        AnnounceNext(behaviour.TimeLeft);
    }

    /// <summary>Something may lead over to the next song shortly before it is heard.</summary>
    void AnnounceNext(double timeLeft)
    {
        var wasAnnounced = isNextAnnounced;
        isNextAnnounced = timeLeft < gameConfig.Audio.SongChangeAnticipationTime;
        if (isNextAnnounced && !wasAnnounced && previewActiveSongs && featureFlags.MusicChangeAnticipationEventEnabled)
            eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.SongChangeAnticipationEvent));
    }

    void PlayBeatmap(BeatmapTemplate beatmap, float durationOnSongSecs)
    {
        // Each song has its own announcement, also where songs are shorter than that.
        isNextAnnounced = false;
        if (previewActiveSongs)
        {
            appMusicSelector.SelectMusic(beatmap.Song);
            if (sendSetMusicEvents) songCarouselSetMusicEvent.Dispatch(new(beatmap, durationOnSongSecs));
        }
        onSongChanged?.Invoke(beatmap);
        RefreshViewForBeatmap(beatmap, instant: false);
    }

    void RefreshViewForBeatmap(BeatmapTemplate? beatmap, bool instant)
    {
        if (songBackgroundElement) songBackgroundElement.Follow(beatmap?.Song, instant, animateBackgroundGradientDuration);
    }
}

public readonly record struct SongCarouselInitialiseMusicEvent(BeatmapTemplate? Beatmap);

public readonly record struct SongCarouselSetMusicEvent(BeatmapTemplate Beatmap, float DurationOnSongSecs);
