using SDL;
using Vantor.Sound;
using static SDL.SDL3;

namespace Vantor.Desktop.Sound;

/// <summary>Plays short sounds. Each sound has a stream of its own, to which it is written as a whole. SDL mixes the streams.</summary>
sealed unsafe class SdlClips : IDisposable
{
    readonly SDL_AudioStream*[] streams = new SDL_AudioStream*[24];
    readonly float[] gains = new float[24];
    float masterGain = 1;
    int oldest;

    public SdlClips(SDL_AudioDeviceID device)
    {
        for (var i = 0; i < streams.Length; i++) streams[i] = SdlDevice.CreateStream(device, SDL_AUDIO_S16);
    }

    public void Play(SoundClip clip, float gain)
    {
        var voice = FindVoice();
        gains[voice] = gain;
        SDL_SetAudioStreamGain(streams[voice], gain * masterGain);
        fixed (short* samples = clip.Samples)
            SDL_PutAudioStreamData(streams[voice], (nint)samples, clip.Samples.Length * sizeof(short));
    }

    public void SetGain(float gain)
    {
        masterGain = gain;
        for (var i = 0; i < streams.Length; i++) SDL_SetAudioStreamGain(streams[i], gains[i] * gain);
    }

    public void Stop()
    {
        foreach (SDL_AudioStream* stream in streams) SDL_ClearAudioStream(stream);
    }

    public void Dispose()
    {
        foreach (SDL_AudioStream* stream in streams) SDL_DestroyAudioStream(stream);
    }

    /// <summary>Returns a free voice, or the one that has played longest if none is free.</summary>
    int FindVoice()
    {
        for (var i = 0; i < streams.Length; i++)
        {
            var voice = (oldest + i) % streams.Length;
            if (SDL_GetAudioStreamQueued(streams[voice]) > 0) continue;
            oldest = (voice + 1) % streams.Length;
            return voice;
        }
        var cut = oldest;
        SDL_ClearAudioStream(streams[cut]);
        oldest = (cut + 1) % streams.Length;
        return cut;
    }
}
