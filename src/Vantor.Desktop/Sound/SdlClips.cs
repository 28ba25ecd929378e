using SDL;
using Vantor.Sound;
using static SDL.SDL3;

namespace Vantor.Desktop.Sound;

/// <summary>Short sounds, each handed whole to a stream of its own, which the device mixes natively.</summary>
sealed unsafe class SdlClips : IDisposable
{
    readonly SDL_AudioStream*[] _streams = new SDL_AudioStream*[24];
    readonly float[] _gains = new float[24];
    float _masterGain = 1;
    int _oldest;

    public SdlClips(SDL_AudioDeviceID device)
    {
        for (var i = 0; i < _streams.Length; i++) _streams[i] = SdlDevice.CreateStream(device, SDL_AUDIO_S16);
    }

    public void Play(SoundClip clip, float gain)
    {
        var voice = FindVoice();
        _gains[voice] = gain;
        SDL_SetAudioStreamGain(_streams[voice], gain * _masterGain);
        fixed (short* samples = clip.Samples)
            SDL_PutAudioStreamData(_streams[voice], (nint)samples, clip.Samples.Length * sizeof(short));
    }

    public void SetGain(float gain)
    {
        _masterGain = gain;
        for (var i = 0; i < _streams.Length; i++) SDL_SetAudioStreamGain(_streams[i], _gains[i] * gain);
    }

    public void Stop()
    {
        foreach (SDL_AudioStream* stream in _streams) SDL_ClearAudioStream(stream);
    }

    public void Dispose()
    {
        foreach (SDL_AudioStream* stream in _streams) SDL_DestroyAudioStream(stream);
    }

    /// <summary>A free voice, or else the one that began longest ago.</summary>
    int FindVoice()
    {
        for (var i = 0; i < _streams.Length; i++)
        {
            var voice = (_oldest + i) % _streams.Length;
            if (SDL_GetAudioStreamQueued(_streams[voice]) > 0) continue;
            _oldest = (voice + 1) % _streams.Length;
            return voice;
        }
        var cut = _oldest;
        SDL_ClearAudioStream(_streams[cut]);
        _oldest = (cut + 1) % _streams.Length;
        return cut;
    }
}
