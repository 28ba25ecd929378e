using SDL;
using Vantor.Sound;
using static SDL.SDL3;

namespace Vantor.Desktop.Sound;

/// <summary>
/// One opened device and the stream of music that it fetches from. It fetches in blocks, so the position that is heard
/// is a clock of our own which those fetches keep right.
/// </summary>
sealed unsafe class SdlDevice : IDisposable
{
    const int FrameBytes = 2 * sizeof(float);

    /// <summary>A device that has started fetches at least this often; one that was just opened may take its time.</summary>
    const double StoppedSeconds = 1, NotStartedSeconds = 3;

    /// <summary>Some take a first bite at once and then nothing for two seconds: only a second one that soon is a start.</summary>
    const double SteadySeconds = 0.2;

    readonly SDL_AudioDeviceID _id;
    readonly SDL_AudioStream* _music;
    readonly int _blockFrames;
    long _lastFetched;
    double _lastFetch, _takenBack, _offset;
    bool _hasFetched, _started;

    public SdlDevice(SDL_AudioDeviceID id, long heard, double now)
    {
        _id = id;
        SDL_AudioSpec spec;
        int frames;
        SDL_GetAudioDeviceFormat(id, &spec, &frames);
        _blockFrames = (int)((long)frames * ISoundOutput.Rate / Math.Max(1, spec.freq));
        Written = _lastFetched = heard;
        _lastFetch = now;
        _offset = (double)heard / ISoundOutput.Rate - now;
        _music = CreateStream(id, SDL_AUDIO_F32);
        Clips = new SdlClips(id);
    }

    public SdlClips Clips { get; }
    public long Written { get; private set; }
    public int Queued => SDL_GetAudioStreamQueued(_music) / FrameBytes;

    /// <returns>0 where there is none.</returns>
    public static SDL_AudioDeviceID OpenDefault()
    {
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = ISoundOutput.Rate };
        return SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec);
    }

    /// <summary>
    /// Called every few milliseconds. A fetch can be seen late but never early, so an early one counts for more.
    /// </summary>
    public void Measure(double now)
    {
        var fetched = Written - Queued;
        if (fetched == _lastFetched) return;
        if (_started) Adjust(fetched, now);
        else if (_hasFetched && now - _lastFetch < SteadySeconds) Start(now);
        else _lastFetched = fetched;
        _hasFetched = true;
        _lastFetch = now;
    }

    /// <summary>
    /// Until now time went on alone. The music goes on from there, not from where it was when the device was opened: a frame is
    /// heard one block after it is fetched.
    /// </summary>
    void Start(double now)
    {
        _started = true;
        SDL_ClearAudioStream(_music);
        Written = _lastFetched = (long)((now + _offset) * ISoundOutput.Rate) + _blockFrames;
    }

    void Adjust(long fetched, double now)
    {
        var measured = (double)(fetched - _blockFrames) / ISoundOutput.Rate - now;
        var error = measured - _offset;
        _offset += Math.Abs(error) > 0.1 ? error : error * (error > 0 ? 0.3 : 0.03);
        _lastFetched = fetched;
    }

    /// <summary>What hasn't been fetched can't be heard, however long ago the last fetch was.</summary>
    public long HeardAt(double now)
    {
        var frame = (long)((now + _offset) * ISoundOutput.Rate);
        return _started ? Math.Min(frame, _lastFetched) : frame;
    }

    public bool HasStopped(double now) => now - _lastFetch > (_started ? StoppedSeconds : NotStartedSeconds) && Queued > 0;

    public void Write(ReadOnlySpan<float> stereo)
    {
        fixed (float* samples = stereo) SDL_PutAudioStreamData(_music, (nint)samples, stereo.Length * sizeof(float));
        Written += stereo.Length / 2;
    }

    /// <summary>The device can't fetch between this and <see cref="Release"/>; it finds the changed music afterwards.</summary>
    public long TakeBack(double now)
    {
        _takenBack = now;
        SDL_LockAudioStream(_music);
        Written -= Queued;
        SDL_ClearAudioStream(_music);
        return Written;
    }

    /// <summary>While it couldn't fetch, it hadn't stopped.</summary>
    public void Release(double now)
    {
        _lastFetch += now - _takenBack;
        SDL_UnlockAudioStream(_music);
    }

    public void Dispose()
    {
        Clips.Dispose();
        SDL_DestroyAudioStream(_music);
        SDL_CloseAudioDevice(_id);
    }

    public static SDL_AudioStream* CreateStream(SDL_AudioDeviceID device, SDL_AudioFormat format)
    {
        var spec = new SDL_AudioSpec { format = format, channels = 2, freq = ISoundOutput.Rate };
        var stream = SDL_CreateAudioStream(&spec, &spec);
        SDL_BindAudioStream(device, stream);
        return stream;
    }
}
