using System.Collections;
using Vantor.Sound;

namespace Kestrine.Game.Sound;

/// <summary>
/// Plays the songs' music. One sound event, the music system, runs for the whole session: a song is played by loading its bank, and setting
/// its switch and tempo. Listeners get the sound engine's callbacks once per frame, after the frame's updates.
/// </summary>
public sealed class MusicPlayer(QuillAudio quillAudio, AudioBankLoader audioBankLoader, ICoroutineRunner routineRunner,
    PlaybackSpeed playbackSpeed, MusicPlayerPlaybackTime musicPlayerPlaybackTime, Signal<MusicStarted> musicStartedDispatcher,
    ConfigHandle<GameConfig> gameConfigHandle)
{
    const string Channel = "Audio";

    readonly StateChangeListeners<eMusicState> musicPlayerStateChangeListeners = new();
    readonly StateChangeListeners<SoundCallbackType> wwiseMusicCallbackListeners = new();
    readonly List<Action> beatListeners = [];

    MusicPlayerData? currentPlayingMusic, nextPlayingMusic;
    uint musicSystemPlayingId;
    eMusicState musicState;
    bool started, nextPlaysWhenLoaded;

    AudioTemplate Audio => gameConfigHandle.Data.Audio;

    public void StartMusicSystem()
    {
        if (started) return;
        musicSystemPlayingId = quillAudio.PostEvent(Audio.MusicSystemStart,
            SoundCallbackType.Beat | SoundCallbackType.UserCue | SoundCallbackType.SyncPoint, MusicSystemCallback);
        // If the sound engine has refused, the next call tries again: the bank may be loaded by then.
        started = musicSystemPlayingId != 0;
        musicPlayerPlaybackTime.SetMusicPlaybackID(musicSystemPlayingId);
    }

    public void StopMusicSystem()
    {
        if (!started) return;
        started = false;
        UnloadCurrent();
        if (Audio.ResetMusicSwitch is { } reset) quillAudio.PostSwitch(reset);
        quillAudio.PostEvent("GLOBAL_SYSTEM_KILL");
        musicPlayerPlaybackTime.SetMusicPlaybackID(0);
    }

    public void PrepareNextMusic(SongTemplate? songTemplate, bool playImmediately, Action<MusicPlayerDataLoadResult>? completion = null)
    {
        if (songTemplate == null) return;
        Logger.Log(Logger.Start.Write("MusicPlayer::PrepareNextMusic songTemplate:").Write(songTemplate.idLabel)
            .Write(" playImmediately:").Write(playImmediately ? "True" : "False"), Channel);
        routineRunner.StartCoroutine(PrepareNextMusicCoroutine(songTemplate, playImmediately, completion));
    }

    /// <summary>Loads a song's music, which replaces any that was prepared before. The callback is always called.</summary>
    public IEnumerator PrepareNextMusicCoroutine(
        SongTemplate songTemplate, bool playImmediately, Action<MusicPlayerDataLoadResult>? completion = null)
    {
        Logger.Log(Logger.Start.Write("MusicPlayer::PrepareNextMusicCoroutine songTemplate:").Write(songTemplate.idLabel)
            .Write(" playImmediately:").Write(playImmediately ? "True" : "False"), Channel);
        var data = new MusicPlayerData(songTemplate, quillAudio, audioBankLoader, routineRunner, musicStartedDispatcher);
        var replaced = nextPlayingMusic;
        nextPlayingMusic = data;
        nextPlaysWhenLoaded = playImmediately;

        MusicPlayerDataLoadResult? result = null;
        data.Load(loaded => result = loaded);
        while (result == null) yield return null;
        // The replaced song is unloaded only now. If both songs use the same bank, the bank needn't be loaded again.
        replaced?.Unload();

        if (playImmediately) PlayPrepared(data, result.Value);
        else if (result.Value.Success && songTemplate.WwiseSwitch is { } song) Engine.Sound.DecodeAhead(song.switchState);
        if (data != currentPlayingMusic && data != nextPlayingMusic) data.Unload();
        completion?.Invoke(result.Value);
    }

    void PlayPrepared(MusicPlayerData data, MusicPlayerDataLoadResult result)
    {
        var song = data.songTemplate;
        // The next song is null if this song, or one that was requested later, has begun to play meanwhile.
        var requested = (nextPlayingMusic ?? currentPlayingMusic)?.songTemplate;

        if (!result.Success)
        {
            Logger.WarnCh(Channel, "PrepareNextMusicCoroutine not playingImmediately because of load error:" + (result.Error ?? "UNKNOWN"));
            if (nextPlayingMusic == data) nextPlayingMusic = null;
        }
        else if (requested != song)
            Logger.WarnCh(
                Channel, "PrepareNextMusicCoroutine not playing because another song has been requested to play. Unloading:", song.idLabel);
        // Another caller has prepared the same song again, and will start it: a play may begin while the menu's preview is still loading.
        else if (nextPlayingMusic != null && nextPlayingMusic != data && !nextPlaysWhenLoaded) return;
        else if (currentPlayingMusic?.songTemplate == song)
        {
            Logger.WarnCh(Channel, "PrepareNextMusicCoroutine not playingImmediately because we're already playing this song");
            if (nextPlayingMusic == data) nextPlayingMusic = null;
        }
        else PlayNextMusic();
    }

    /// <summary>Replaces the current music with the prepared one. If none is prepared, the music stops.</summary>
    public void PlayNextMusic()
    {
        var line = Logger.Start.Write("MusicPlayer::PlayNextMusic");
        if (currentPlayingMusic == null) line.Write(" No currentPlayingMusic");
        else line.Write(" Stopping Song ").Write(currentPlayingMusic.songTemplate.idLabel);
        if (nextPlayingMusic == null) line.Write(" No nextPlayingMusic");
        else line.Write(" Starting Song ").Write(nextPlayingMusic.songTemplate.idLabel);
        Logger.Log(line, Channel);

        UnloadCurrent();
        currentPlayingMusic = nextPlayingMusic;
        nextPlayingMusic = null;
        if (currentPlayingMusic == null) return;
        currentPlayingMusic.Play(Audio);
        musicPlayerPlaybackTime.CurrentPlayingMusicFileSourceID = currentPlayingMusic.songTemplate.MusicFileSourceID;
    }

    /// <summary>Stops the music. A song that is still loading won't start by itself.</summary>
    public void StopCurrentMusic()
    {
        if (nextPlaysWhenLoaded) nextPlayingMusic = null;
        quillAudio.PostEvent(Audio.MainMenuSongChangeSilence);
        if (Audio.ResetMusicSwitch is { } reset) quillAudio.PostSwitch(reset);
        UnloadCurrent();
    }

    public void SetMusicPreviewEnabled(bool enabled) =>
        quillAudio.PostEvent(enabled ? Audio.MusicPreviewEnabled : Audio.MusicPreviewDisabled);

    public bool IsMusicPlaying(SongTemplate song) => currentPlayingMusic?.songTemplate.id == song.id;

    /// <summary>
    /// Moves the music to another position. The music clock changes at once. When the new position is heard, the sound engine reports a
    /// sync point.
    /// </summary>
    public void SetMusicToTime(int timeMs)
    {
        Logger.Log(Logger.Start.Write("SetMusicToTime: ").Write(timeMs), Channel);
        timeMs = Math.Max(0, timeMs);
        if (quillAudio.Seek(musicSystemPlayingId, timeMs)) musicPlayerPlaybackTime.SeekToTime(timeMs);
    }

    public void CheckForMusicPlaybackStateChange() => musicPlayerPlaybackTime.CheckForPlayChange();

    public float GetPlaybackSpeed() => playbackSpeed.GetPlaybackSpeed();
    public void IncreasePlaybackSpeed() => quillAudio.PostEvent(Audio.PlaybackSpeedIncrease);
    public void DecreasePlaybackSpeed() => quillAudio.PostEvent(Audio.PlaybackSpeedDecrease);

    public void ListenForWWiseCallback(SoundCallbackType type, eStateListenerType listenerType, Action<SoundCallbackType> callback) =>
        wwiseMusicCallbackListeners.Add(type, listenerType, callback);

    public void StopListeningForWWiseCallback(
        SoundCallbackType type, eStateListenerType listenerType, Action<SoundCallbackType> callback) =>
        wwiseMusicCallbackListeners.RemoveLast(type, listenerType, callback);

    public void ListenForMusicPlayerStateChange(eMusicState state, eStateListenerType listenerType, Action<eMusicState> callback) =>
        musicPlayerStateChangeListeners.Add(state, listenerType, callback);

    public void StopListeningForMusicPlayerStateChange(eMusicState state, eStateListenerType listenerType, Action<eMusicState> callback) =>
        musicPlayerStateChangeListeners.RemoveLast(state, listenerType, callback);

    public void ListenForBeat(Action callback) => beatListeners.Add(callback);

    public void StopListeningForBeat(Action callback) => beatListeners.Remove(callback);

    /// <summary>Removes all listeners except those for beats.</summary>
    public void ClearAllListeners()
    {
        wwiseMusicCallbackListeners.Clear();
        musicPlayerStateChangeListeners.Clear();
    }

    void UnloadCurrent()
    {
        currentPlayingMusic?.Unload();
        currentPlayingMusic = null;
    }

    void MusicSystemCallback(SoundCallbackType type, in MusicSync sync)
    {
        wwiseMusicCallbackListeners.Fire(type);
        switch (type)
        {
            case SoundCallbackType.Beat:
                FireBeat();
                break;
            case SoundCallbackType.UserCue:
                musicPlayerPlaybackTime.SyncToAudioEngine();
                musicState = StateOf(sync.CueName) ?? musicState;
                musicPlayerStateChangeListeners.Fire(musicState);
                break;
            case SoundCallbackType.SyncPoint when musicPlayerPlaybackTime.IsSeeking:
                musicPlayerPlaybackTime.SeekComplete();
                break;
        }
    }

    void FireBeat()
    {
        for (var i = 0; i < beatListeners.Count;)
        {
            var listener = beatListeners[i];
            listener();
            // If the listener has removed itself, the next one is at its index now.
            if (i < beatListeners.Count && beatListeners[i] == listener) i++;
        }
    }

    static eMusicState? StateOf(string? cue) => cue switch
    {
        "GAME_START" => eMusicState.Game,
        "GACH_START" => eMusicState.Gacha,
        "PREV_START" => eMusicState.Preview,
        "RESU_START" => eMusicState.Results,
        "GLUE_START" => eMusicState.Glue,
        _ => null,
    };
}
