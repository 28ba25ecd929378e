using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.SongCarousels;

/// <summary>
/// Goes through songs by itself, plays the one in focus, and gives the background its colours. The behaviour decides how the songs are
/// shown.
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
    /// <summary>The carousel only runs while this screen is active. Null if it always runs.</summary>
    [Authored] UIScreen? activeWhenScreenEnabled = null;
    [Authored] bool previewActiveSongs = true;
    /// <summary>
    /// Whether other components are told of the song in focus, so that they can show it, too: <see cref="SongCarouselMirrorBehaviour"/>.
    /// </summary>
    [Authored] bool sendSetMusicEvents = false;
    /// <summary>Whether the background gets the first song's colours before that song is played.</summary>
    [Authored] bool setupViewOnInitialiseBeatmap = true;
    /// <summary>Seconds in which the background changes to the next song's colours.</summary>
    [Authored] float animateBackgroundGradientDuration = 0.5f;

    Action<BeatmapTemplate>? onSongChanged;
    bool isPaused, wasStopped, isNextAnnounced;

    /// <summary>Off while something else is to be heard.</summary>
    public bool PreviewActiveSongs { get => previewActiveSongs; set => previewActiveSongs = value; }
    public BeatmapTemplate? CurrentBeatmap => behaviour ? behaviour.CurrentBeatmap : null;

    /// <summary>
    /// Makes the carousel play its songs, or stops that. For several carousels on a screen, of which one is heard at a time.
    /// </summary>
    public void SetAudioFocus(bool hasFocus)
    {
        previewActiveSongs = hasFocus;
        if (hasFocus) PlayCurrentBeatmap();
    }

    public void SetActiveWhenScreenEnabled(UIScreen screen) => activeWhenScreenEnabled = screen;
    /// <summary>Makes a background outside the carousel take on the colours of the song in focus.</summary>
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
        // Something else may have been heard meanwhile.
        if (wasStopped) behaviour.DoReEnable();
        wasStopped = false;
        behaviour.DoUpdate();
        AnnounceNext(behaviour.TimeLeft);
    }

    /// <summary>Plays a sound that leads over to the next song, shortly before that begins.</summary>
    void AnnounceNext(double timeLeft)
    {
        var wasAnnounced = isNextAnnounced;
        isNextAnnounced = timeLeft < gameConfig.Audio.SongChangeAnticipationTime;
        if (isNextAnnounced && !wasAnnounced && previewActiveSongs && featureFlags.MusicChangeAnticipationEventEnabled)
            eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.SongChangeAnticipationEvent));
    }

    void PlayBeatmap(BeatmapTemplate beatmap, float durationOnSongSecs)
    {
        // Each song is announced, even if songs are shorter than the time of the announcement.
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
