using Vantor.Animation;

namespace Kestrine.Play.Notes;

public interface iBeatmapPlayer
{
    double SongTime { get; }
}

public delegate void OnBeatCallback(BeatEvent beat);

/// <summary>Sent when a new beat has begun. If several beats began in one frame, only the last beat is reported.</summary>
public readonly record struct BeatEvent(int BeatIndex, float BeatIndexFloat, float TimeUntilNextBeat, float BPM);

/// <summary>Sent in every frame while the song plays.</summary>
public readonly record struct BeatManagerSongUpdateEvent(float BeatIndexFloat, double SongTime);

/// <summary>The clock of a play. Its time is that of the music as the player hears it.</summary>
public sealed class BeatmapPlayer : IUpdatableBehaviour, iBeatmapPlayer
{
    const double DEFAULT_SONG_TIME = 150;

    [Inject] readonly DeviceProfile deviceProfile = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly MusicPlayerPlaybackTime musicPlayerPlaybackTime = null!;

    BeatmapInstance beatmapInstance = null!;
    Tween? rewind;

    event OnBeatCallback OnBeatEvent = static _ => { };

    public BeatVisualImpactWatcher VisualImpactWatcher { get; private set; } = null!;
    public double SongTime { get; private set; }
    /// <summary>The music's time without the device's sound calibration.</summary>
    public double UnadjustedSongTime { get; private set; }
    public int BeatIndex { get; private set; } = -1;
    public float BeatIndexFloat { get; private set; } = -1;
    public bool Playing { get; set; }
    public double InteractionsStartTime { get; private set; }
    public double InteractionsEndTime { get; private set; }

    public float BeatIndexToSeconds => beatmapInstance.BeatIndexToSeconds;
    public float SecondsToBeatIndex => beatmapInstance.SecondsToBeatIndex;
    public BeatmapTemplate? BeatmapTemplate => beatmapInstance?.BeatmapTemplate;
    public SongTemplate? SongTemplate => BeatmapTemplate?.Song;

    [Inject]
    void Initialise(IDiUpdater updater, DiInjector injector)
    {
        VisualImpactWatcher = injector.CreateInstance<BeatVisualImpactWatcher>();
        updater.AddUpdatable(this);
    }

    public void Setup(BeatmapInstance beatmapInstance)
    {
        this.beatmapInstance = beatmapInstance;
        Reset();
        var hasNotes = beatmapInstance.InteractionData.Count > 0;
        InteractionsStartTime = hasNotes ? beatmapInstance.InteractionData.GetFirstInteractionOffset() * BeatIndexToSeconds : 0;
        InteractionsEndTime = hasNotes && !deviceSettings.Developer.DebugSettings_BeatmappingMode.Value
            ? beatmapInstance.InteractionData.GetLastInteractionOffset() * BeatIndexToSeconds
            : DEFAULT_SONG_TIME;
        VisualImpactWatcher.Setup(beatmapInstance);
    }

    public void Reset()
    {
        // A rewind that is still running would change the next play's time.
        rewind?.Kill();
        Playing = false;
        SongTime = 0;
        BeatIndex = -1;
        BeatIndexFloat = -1;
        VisualImpactWatcher.Reset();
    }

    public void SetPlaying(bool playing) => Playing = playing;

    /// <summary>Sets the song's time while the song is stopped. The music's position doesn't change.</summary>
    public void HoldAt(double songTime) => SongTime = songTime;

    public void Update()
    {
        if (!Playing) return;
        var previous = BeatIndex;
        UnadjustedSongTime = musicPlayerPlaybackTime.MusicSystemPlaybackTimeSeconds;
        SongTime = UnadjustedSongTime + deviceProfile.AudioCalibration;
        BeatIndex = GetBeatSetIndex(SongTime, 1);
        BeatIndexFloat = TimeAsFraction(SongTime);
        eventBus.Fire(new BeatManagerSongUpdateEvent(BeatIndexFloat, SongTime));

        if (BeatIndex > previous)
        {
            var untilNext = (MathF.Floor(BeatIndexFloat) - BeatIndexFloat + 1) * BeatIndexToSeconds;
            BeatEvent beat = new(BeatIndex, BeatIndexFloat, untilNext, SongTemplate!.BPM);
            eventBus.Fire(beat);
            OnBeatEvent(beat);
        }
        VisualImpactWatcher.Update(BeatIndexFloat);
    }

    public void SkipToTime(float timeInSeconds) => Seek(timeInSeconds, timeInSeconds);

    public void SkipAhead(float amountInSeconds) => Seek(SongTime + amountInSeconds, SongTime + amountInSeconds);

    public void SkipToEnd(double offsetSeconds) => Seek(InteractionsEndTime + offsetSeconds, InteractionsEndTime);

    /// <summary>Moves the song's time back gradually, but never forwards. The music's position doesn't change.</summary>
    public void RewindToTime(float newTime, float timeToRewindIn, Action? onComplete = null)
    {
        rewind?.Kill();
        var target = Math.Max(0, Math.Min(SongTime, newTime));
        rewind = Tweens.To(() => SongTime, time => SongTime = time, target, timeToRewindIn).SetEase(Ease.InOutBack);
        if (onComplete != null) rewind.OnComplete(onComplete);
    }

    /// <summary>
    /// Divides the song into sets of <paramref name="beatsPerSet"/> beats. Returns the index of the set at a song time, or -1 before the
    /// song begins.
    /// </summary>
    public int GetBeatSetIndex(double time, int beatsPerSet) =>
        time < 0 || beatsPerSet == 0 ? -1 : (int)MathF.Floor(TimeAsFraction(time)) / beatsPerSet;

    /// <summary>Converts a song time to beats.</summary>
    public float TimeAsFraction(double time) => (float)(time / BeatIndexToSeconds);

    /// <summary>Returns the song time at which the next whole beat begins.</summary>
    public double TimeToNextBeat(double time) => MathF.Ceiling(TimeAsFraction(time)) * BeatIndexToSeconds;

    public double SongTimeInBeats() => SongTime / BeatIndexToSeconds;

    public float FractionThroughBeat(double time)
    {
        var beats = TimeAsFraction(time);
        return beats - MathF.Floor(beats);
    }

    public float FractionThroughCurrentBeat() => FractionThroughBeat(SongTime);

    public void AddOnBeat(OnBeatCallback callback) => OnBeatEvent += callback;

    public void RemoveOnBeat(OnBeatCallback callback) => OnBeatEvent -= callback;

    void Seek(double songTime, double impactTime)
    {
        musicPlayer.SetMusicToTime((int)((float)(songTime - deviceProfile.AudioCalibration) * 1000));
        VisualImpactWatcher.SkipTo(GetBeatSetIndex(impactTime, 1));
    }
}
