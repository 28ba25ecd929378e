using System.Diagnostics;
using SDL;
using Vantor.Sound;
using static SDL.SDL3;

namespace Vantor.Desktop.Sound;

/// <summary>
/// The machine's default device. While there is none, or when it stops fetching, time goes on in silence, and the next
/// device that appears is taken up.
/// </summary>
public sealed unsafe class SdlSoundOutput : ISoundOutput
{
    /// <summary>Outlasts a pause of the garbage collector: 170 ms as a rule, 300 at times. It delays nothing, since it can be taken back.</summary>
    const int WriteAhead = ISoundOutput.Rate * 2 / 5;

    /// <summary>What must lie ready before the device may fetch again after a change.</summary>
    const int ChangeAhead = 4096;

    const double RetrySeconds = 2;

    SdlDevice? device;
    bool changing;
    double silentSince, nextTry;
    int devicesTried = -1;
    long silentFrom, lastHeard;

    public SdlSoundOutput()
    {
        // Less than 1024 frames made devices run slow. The hint counts only before the first start of SDL's sound.
        SDL_SetHint("SDL_AUDIO_DEVICE_SAMPLE_FRAMES", "1024");
        SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        silentSince = Now;
        TryOpen();
    }

    public bool IsDevice => true;

    /// <summary>False while time goes on in silence.</summary>
    public bool HasDevice => device != null;

    public long Heard => lastHeard = Math.Max(lastHeard, device?.HeardAt(Now) ?? SilentFrame);

    public long Next => device?.Written ?? Heard;

    public int Update()
    {
        if (device == null && Now >= nextTry) TryOpen();
        if (device == null) return 0;
        device.Measure(Now);
        if (device.HasStopped(Now)) Close();
        return device == null ? 0 : (changing ? ChangeAhead : WriteAhead) - device.Queued;
    }

    public void Write(ReadOnlySpan<float> stereo) => device?.Write(stereo);

    public long BeginChange()
    {
        changing = true;
        return device?.TakeBack() ?? Heard;
    }

    public void EndChange()
    {
        changing = false;
        device?.Release();
    }

    public void Play(SoundClip clip, float gain) => device?.Clips.Play(clip, gain);

    public void SetClipGain(float gain)
    {
        clipGain = gain;
        device?.Clips.SetGain(gain);
    }

    float clipGain = 1;

    public void StopClips() => device?.Clips.Stop();

    public void Dispose()
    {
        device?.Dispose();
        device = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    static double Now => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;

    long SilentFrame => silentFrom + (long)((Now - silentSince) * ISoundOutput.Rate);

    /// <summary>What couldn't be opened once is left alone until devices come or go.</summary>
    void TryOpen()
    {
        nextTry = Now + RetrySeconds;
        int devices;
        SDL_free(SDL_GetAudioPlaybackDevices(&devices));
        if (devices == devicesTried) return;
        devicesTried = devices;
        device = SdlDevice.Open(Heard, Now);
        device?.Clips.SetGain(clipGain);
    }

    void Close()
    {
        silentFrom = Heard;
        silentSince = Now;
        nextTry = Now + RetrySeconds;
        devicesTried = -1;
        device!.Dispose();
        device = null;
    }
}
