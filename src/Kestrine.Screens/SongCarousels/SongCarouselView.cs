using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>
/// Changes from song to song automatically, plays the current one, and applies its colours to the background. The behaviour determines how
/// the songs are shown.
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
    /// <summary>The screen that has to be active for the carousel to run. If null, the carousel always runs.</summary>
    [Authored] UIScreen? activeWhenScreenEnabled = null;
    [Authored] bool previewActiveSongs = true;
    /// <summary>
    /// Whether the carousel reports its current song to other components, such as <see cref="SongCarouselMirrorBehaviour"/>, so that they
    /// can show it, too.
    /// </summary>
    [Authored] bool sendSetMusicEvents = false;
    /// <summary>Whether the background has the colours of the first song even before that song is played.</summary>
    [Authored] bool setupViewOnInitialiseBeatmap = true;
    /// <summary>How many seconds it takes the background to change to the next song's colours.</summary>
    [Authored] float animateBackgroundGradientDuration = 0.5f;

    Action<BeatmapTemplate>? onSongChanged;
    bool isPaused, wasStopped, isNextAnnounced;

    /// <summary>Whether the carousel plays its songs. False while other music is played.</summary>
    public bool PreviewActiveSongs { get => previewActiveSongs; set => previewActiveSongs = value; }
    public BeatmapTemplate? CurrentBeatmap => behaviour ? behaviour.CurrentBeatmap : null;

    /// <summary>
    /// Sets whether the carousel plays its songs. For screens with several carousels, only one of which can be heard at a time.
    /// </summary>
    public void SetAudioFocus(bool hasFocus)
    {
        previewActiveSongs = hasFocus;
        if (hasFocus) PlayCurrentBeatmap();
    }

    public void SetActiveWhenScreenEnabled(UIScreen screen) => activeWhenScreenEnabled = screen;
    /// <summary>Applies the colours of the current song to a background outside the carousel.</summary>
    public void SetupAutoGradientLerp(SongBackgroundElement? background, float duration)
    {
        if (!background) return;
        songBackgroundElement = background;
        animateBackgroundGradientDuration = duration;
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

    public void PauseBehaviour(bool pause)
    {
        isPaused = pause;
        wasStopped = wasStopped || pause;
    }

    protected override void OnEnabled() => wasStopped |= behaviour && behaviour.PlaysWhenEnabled;

    protected override void OnUpdate()
    {
        if (!behaviour || isPaused || activeWhenScreenEnabled && activeWhenScreenEnabled.State != ScreenState.Active)
        {
            wasStopped = true;
            return;
        }
        // After a stop, the carousel plays its song again, since other music may have been played.
        if (wasStopped) behaviour.DoReEnable();
        wasStopped = false;
        behaviour.DoUpdate();
        AnnounceNext(behaviour.TimeLeft);
    }

    /// <summary>Plays a transition sound shortly before the next song begins.</summary>
    void AnnounceNext(double timeLeft)
    {
        var wasAnnounced = isNextAnnounced;
        isNextAnnounced = timeLeft < gameConfig.Audio.SongChangeAnticipationTime;
        if (isNextAnnounced && !wasAnnounced && previewActiveSongs && featureFlags.MusicChangeAnticipationEventEnabled)
            eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.SongChangeAnticipationEvent));
    }

    void PlayBeatmap(BeatmapTemplate beatmap, float durationOnSongSecs)
    {
        // Reset for each song, so that a sound announces every change of songs, even if the songs are very short.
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
