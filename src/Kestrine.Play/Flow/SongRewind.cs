using System.Collections;
using Vantor.Sound;

namespace Kestrine.Play.Flow;

/// <summary>Rewinds the track to an earlier time, and resumes the music from there. All waits have a timeout.</summary>
public sealed class SongRewind(
    BeatmapPlayer beatmapPlayer, MusicPlayer musicPlayer, MusicPlayerPlaybackTime musicPlayerPlaybackTime, GameConfig gameConfig,
    EventBus eventBus)
{
    const float LongestWaitForSyncPoint = 3;

    public float UsualDuration => gameConfig.Audio.MusicRewindTime > 0 ? gameConfig.Audio.MusicRewindTime : 1;

    /// <summary>Rewinds the track with its sound effect, and sets the music to the same time.</summary>
    public IEnumerator Rewind(float to, float duration)
    {
        Log(to, duration, "");
        Post(gameConfig.Audio.GameplayMusicRewindStart);
        yield return MoveTrack(to, duration);
        beatmapPlayer.SkipToTime(to);
        Post(gameConfig.Audio.GameplayMusicRewindEnd);
    }

    public IEnumerator MoveTrack(double to, float duration)
    {
        var isThere = false;
        beatmapPlayer.RewindToTime((float)to, duration, () => isThere = true);
        yield return Routine.WaitUntil(() => isThere, duration + 1);
    }

    /// <summary>Resumes the music, and waits until it is heard.</summary>
    public IEnumerator PlayOn(float from)
    {
        Post(gameConfig.Audio.GameplayUnpause);
        var isHeard = false;
        void OnSyncPoint(SoundCallbackType _) => isHeard = true;
        musicPlayer.ListenForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, OnSyncPoint);
        yield return Routine.WaitUntil(() => isHeard, LongestWaitForSyncPoint);
        if (!isHeard) musicPlayer.StopListeningForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, OnSyncPoint);
        Log(from, UsualDuration, " Rewind complete, musicPlayer time:" + musicPlayerPlaybackTime.MusicSystemPlaybackTimeMS);
    }

    void Post(AudioTrigger? trigger) => eventBus.Fire(new PostAudioTrigger(trigger));

    static void Log(float to, float duration, string outcome) => Logger.Log(Logger.Start.Write("GameController::RewindAndResumeAtTime(")
        .Write(to, 2, 2).Write(", ").Write(duration, 2, 2).Write(')').Write(outcome), "Audio");
}
