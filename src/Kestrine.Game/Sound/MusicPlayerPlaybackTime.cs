namespace Kestrine.Game.Sound;

/// <summary>
/// The game's music clock. It advances evenly with each frame, and is adjusted to the position that the sound engine reports, which only
/// changes in steps.
/// </summary>
public sealed class MusicPlayerPlaybackTime : IUpdatableBehaviour, IDiDestroyedHandler
{
    /// <summary>
    /// The longest time in seconds for which the clock advances without a new position from the sound engine. Without this limit, the clock
    /// would run on while the sound stalls.
    /// </summary>
    const float LongestExtrapolation = 0.25f;

    /// <summary>
    /// The longest time in seconds for which a seek stops the clock. Without a limit, a seek that is never answered would stop it for good.
    /// </summary>
    const float LongestSeek = 2;

    const float DesyncSeconds = 0.06f;
    const float DesyncEpisodeSeconds = 1;

    readonly QuillAudio quillAudio;
    readonly PlaybackSpeed playbackSpeed;
    readonly IDiUpdater updater;
    readonly ConfigHandle<GameConfig> gameConfigHandle;

    uint musicPlaybackID;
    bool isPlaying, syncNextUpdate, waitsForMusic;
    int lastMusicPositionFromAudioSystemMS;
    float positionFromAudioSystemSecs, musicPlaybackTimeSecs, extrapolatedSecs;
    float seekExpTime, desyncExpTime;

    public MusicPlayerPlaybackTime(
        QuillAudio quillAudio, PlaybackSpeed playbackSpeed, ConfigHandle<GameConfig> gameConfigHandle, IDiUpdater updater)
    {
        this.quillAudio = quillAudio;
        this.playbackSpeed = playbackSpeed;
        this.gameConfigHandle = gameConfigHandle;
        this.updater = updater;
        updater.AddUpdatable(this);
    }

    public float MusicSystemPlaybackTimeSeconds => musicPlaybackTimeSecs;
    public int MusicSystemPlaybackTimeMS => (int)MathF.Floor(musicPlaybackTimeSecs * 1000);
    public float RealTimeAtUpdate { get; set; }
    /// <summary>Whether a seek still waits for its sync point. The music clock stops meanwhile.</summary>
    public bool IsSeeking { get; private set; }
    /// <summary>Whether a connected authoring tool has paused the music clock.</summary>
    public bool IsPausedExternally { get; set; }
    public uint CurrentPlayingMusicFileSourceID { get; set; }
    /// <summary>How often the music clock has differed from the music since the game's start.</summary>
    public int DesyncedCount { get; private set; }

    public void OnDiDestroyed() => updater.RemoveUpdatable(this);

    /// <summary>Sets the playing id of the music that the clock follows. 0 for none.</summary>
    public void SetMusicPlaybackID(uint playingId)
    {
        musicPlaybackID = playingId;
        IsSeeking = false;
        SyncToAudioEngine();
    }

    /// <summary>Sets the music clock to the music's position: at once, and again at the next update instead of advancing it.</summary>
    public void SyncToAudioEngine()
    {
        syncNextUpdate = true;
        SyncAudioEngineTimeInternal();
    }

    public void SeekToTime(int milliseconds)
    {
        IsSeeking = true;
        seekExpTime = (float)Time.Unscaled + LongestSeek;
        musicPlaybackTimeSecs = milliseconds / 1000f;
        positionFromAudioSystemSecs = musicPlaybackTimeSecs;
        lastMusicPositionFromAudioSystemMS = milliseconds;
    }

    public void SeekComplete()
    {
        IsSeeking = false;
        SyncToAudioEngine();
    }

    public bool IsAudioEngineMusicPlaying() =>
        gameConfigHandle.Data.Audio.IsMusicPlayingRtpc is { } rtpc && quillAudio.QueryRTPC(rtpc.rtpcId, out var playing) && playing == 1;

    /// <summary>Synchronises the music clock when the music has begun to play. Called in every frame.</summary>
    public void CheckForPlayChange()
    {
        var plays = IsAudioEngineMusicPlaying();
        if (plays && !isPlaying) SyncToAudioEngine();
        isPlaying = plays;
    }

    public void Update()
    {
        RealTimeAtUpdate = (float)Time.Unscaled;
        UpdateDesyncTracking(Advance());
    }

    /// <summary>Advances the music clock by a frame, and returns how many seconds the music is ahead of it.</summary>
    float Advance()
    {
        if (IsSeeking && RealTimeAtUpdate > seekExpTime) SeekComplete();
        if (IsSeeking || IsPausedExternally) return 0;
        CheckForPlayChange();
        if (syncNextUpdate)
        {
            SyncAudioEngineTimeInternal();
            syncNextUpdate = false;
            return 0;
        }
        if (!isPlaying) return 0;

        var tuning = gameConfigHandle.Data.Gameplay;
        var step = tuning.timeSyncUseSmoothDeltaTime ? Time.SmoothDelta : Time.Delta;
        if (MathF.Abs(playbackSpeed.playbackSpeed - 1) > 0.01f) step *= playbackSpeed.playbackSpeed;
        var position = lastMusicPositionFromAudioSystemMS;
        var isNew = quillAudio.GetSourcePlayPosition(musicPlaybackID, ref position) && position != lastMusicPositionFromAudioSystemMS;
        extrapolatedSecs = isNew ? 0 : extrapolatedSecs + step;
        if (extrapolatedSecs > LongestExtrapolation) return 0;

        positionFromAudioSystemSecs = isNew ? position / 1000f : positionFromAudioSystemSecs + step;
        lastMusicPositionFromAudioSystemMS = position;
        return Align(step, tuning);
    }

    float Align(float step, Gameplay tuning)
    {
        float next = musicPlaybackTimeSecs + step, difference = positionFromAudioSystemSecs - next;
        var tolerated = tuning.timeSyncForceSecAtOffsetSeconds;
        // After the sound device has stuttered, the music is a little behind. The clock then waits, rather than run backwards. If the
        // difference is larger, the music itself has jumped.
        waitsForMusic = difference < 0 && (waitsForMusic || -difference > tolerated) && -difference < tolerated + LongestExtrapolation;
        if (waitsForMusic) return difference;

        var catchUpSpeed = difference < 0 ? tuning.timeSyncAheadCatchUpSpeed : tuning.timeSyncBehindCatchUpSpeed;
        musicPlaybackTimeSecs = MathF.Abs(difference) > tolerated
            ? positionFromAudioSystemSecs
            : next + step * difference * catchUpSpeed;
        return difference;
    }

    void SyncAudioEngineTimeInternal()
    {
        var position = lastMusicPositionFromAudioSystemMS;
        if (!quillAudio.GetSourcePlayPosition(musicPlaybackID, ref position)) return;
        lastMusicPositionFromAudioSystemMS = position;
        musicPlaybackTimeSecs = position / 1000f;
        positionFromAudioSystemSecs = musicPlaybackTimeSecs;
        extrapolatedSecs = 0;
        waitsForMusic = false;
    }

    /// <summary>
    /// Counts how often the clock and the music differ. Differences that follow each other within a second are counted as one.
    /// </summary>
    void UpdateDesyncTracking(float difference)
    {
        if (MathF.Abs(difference) <= DesyncSeconds) return;
        if (RealTimeAtUpdate > desyncExpTime) DesyncedCount++;
        desyncExpTime = RealTimeAtUpdate + DesyncEpisodeSeconds;
    }
}
