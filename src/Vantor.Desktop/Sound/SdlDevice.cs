using System.Runtime.InteropServices;
using SDL;
using Vantor.Sound;
using static SDL.SDL3;

namespace Vantor.Desktop.Sound;

/// <summary>
/// An opened sound device and the stream from which it fetches the music. It fetches in blocks, so the audible position comes from a clock
/// that is corrected by these fetches.
/// </summary>
sealed unsafe class SdlDevice : IDisposable
{
    const int FrameBytes = 2 * sizeof(float);

    /// <summary>
    /// A device counts as stopped after this many seconds without a fetch. The first value is for devices that have started, the second for
    /// those that were just opened.
    /// </summary>
    const double StoppedSeconds = 1, NotStartedSeconds = 3;

    /// <summary>
    /// Some devices fetch one block immediately, and then nothing for two seconds. A device only counts as started if the next fetch
    /// follows within this time.
    /// </summary>
    const double SteadySeconds = 0.2;

    readonly SDL_AudioDeviceID id;
    readonly SDL_AudioStream* music;
    readonly int blockFrames;
    long lastFetched;
    double lastFetch, takenBack, offset;
    bool hasFetched, started;
    int namesakes = 1;

    public SdlDevice(SDL_AudioDeviceID id, long heard, double now)
    {
        this.id = id;
        SDL_AudioSpec spec;
        int frames;
        SDL_GetAudioDeviceFormat(id, &spec, &frames);
        blockFrames = (int)((long)frames * ISoundOutput.Rate / Math.Max(1, spec.freq));
        Written = heard;
        lastFetched = heard;
        lastFetch = now;
        offset = (double)heard / ISoundOutput.Rate - now;
        music = CreateStream(id, SDL_AUDIO_F32);
        Clips = new SdlClips(id);
    }

    public SdlClips Clips { get; }
    public long Written { get; private set; }
    public int Queued => SDL_GetAudioStreamQueued(music) / FrameBytes;

    /// <returns>The device's id; 0 if there is none.</returns>
    public static SDL_AudioDeviceID OpenDefault()
    {
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = ISoundOutput.Rate };
        return SDL_OpenAudioDevice(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec);
    }

    /// <summary>
    /// Corrects the clock of the audible position if the device has fetched music since the last call. Called every few milliseconds. A
    /// fetch may be noticed too late, but never too early. So a fetch that seems late corrects the clock only a little.
    /// </summary>
    public void Measure(double now)
    {
        var fetched = Written - Queued;
        if (fetched == lastFetched) return;
        if (started) Adjust(fetched, now);
        else if (hasFetched && now - lastFetch < SteadySeconds) Start(now);
        else lastFetched = fetched;
        hasFetched = true;
        lastFetch = now;
    }

    /// <summary>
    /// Called when the device has really started. The music continues one block after the clock's current position, since a frame is heard
    /// one block after it was fetched.
    /// </summary>
    void Start(double now)
    {
        started = true;
        SDL_ClearAudioStream(music);
        lastFetched = (long)((now + offset) * ISoundOutput.Rate) + blockFrames;
        Written = lastFetched;
    }

    void Adjust(long fetched, double now)
    {
        var measured = (double)(fetched - blockFrames) / ISoundOutput.Rate - now;
        var error = measured - offset;
        if (Math.Abs(error) > 0.1) offset += error;
        else offset += error * (error > 0 ? 0.3 : 0.03);
        lastFetched = fetched;
    }

    /// <summary>
    /// Returns whether the device's output has been removed since the last call. SDL only provides its name, which two headsets of the same
    /// model share: so the outputs with this name are counted.
    /// </summary>
    public bool CheckForLostOutput()
    {
        var before = namesakes;
        namesakes = 0;
        var name = NameOf(id);
        int count;
        var outputs = SDL_GetAudioPlaybackDevices(&count);
        for (var i = 0; i < count; i++)
            if (NameOf(outputs[i]).SequenceEqual(name)) namesakes++;
        SDL_free(outputs);
        return namesakes < before;
    }

    /// <summary>Returns the name as bytes, since a string would be allocated while a song plays.</summary>
    static ReadOnlySpan<byte> NameOf(SDL_AudioDeviceID id) =>
        MemoryMarshal.CreateReadOnlySpanFromNullTerminated(Unsafe_SDL_GetAudioDeviceName(id));

    /// <summary>
    /// Returns the sound frame that is heard at this time. After the device has started, this is at most the last frame that it has
    /// fetched.
    /// </summary>
    public long HeardAt(double now)
    {
        var frame = (long)((now + offset) * ISoundOutput.Rate);
        return started ? Math.Min(frame, lastFetched) : frame;
    }

    public bool HasStopped(double now) => now - lastFetch > (started ? StoppedSeconds : NotStartedSeconds) && Queued > 0;

    public void Write(ReadOnlySpan<float> stereo)
    {
        fixed (float* samples = stereo) SDL_PutAudioStreamData(music, (nint)samples, stereo.Length * sizeof(float));
        Written += stereo.Length / 2;
    }

    /// <summary>
    /// Removes the music that the device hasn't fetched yet, and returns the frame from which it must be written again. The device can't
    /// fetch until <see cref="Release"/> is called.
    /// </summary>
    public long TakeBack(double now)
    {
        takenBack = now;
        SDL_LockAudioStream(music);
        Written -= Queued;
        SDL_ClearAudioStream(music);
        return Written;
    }

    /// <summary>Lets the device fetch again. The time since <see cref="TakeBack"/> isn't counted as time without a fetch.</summary>
    public void Release(double now)
    {
        lastFetch += now - takenBack;
        SDL_UnlockAudioStream(music);
    }

    /// <summary>
    /// Closes the stream, but leaves the device open until SDL's audio is shut down. The device's thread may be waiting for a sound server
    /// that has ended: closing only the device would then hang, while the shutdown wakes the thread.
    /// </summary>
    public void Dispose()
    {
        Clips.Dispose();
        SDL_DestroyAudioStream(music);
    }

    public static SDL_AudioStream* CreateStream(SDL_AudioDeviceID device, SDL_AudioFormat format)
    {
        var spec = new SDL_AudioSpec { format = format, channels = 2, freq = ISoundOutput.Rate };
        var stream = SDL_CreateAudioStream(&spec, &spec);
        SDL_BindAudioStream(device, stream);
        return stream;
    }
}
