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
    /// <summary>
    /// Frames written ahead, to outlast a pause of the garbage collector: 170 ms as a rule, 300 at times. They delay nothing, since they
    /// can be taken back.
    /// </summary>
    const int WriteAhead = ISoundOutput.Rate * 2 / 5;

    /// <summary>What must lie ready before the device may fetch again after a change.</summary>
    const int ChangeAhead = 4096;

    const double RetrySeconds = 2;

    /// <summary>
    /// Runs an action on the thread that polls the window's events. Starting and ending SDL's audio must be done there: polling uses a lock
    /// that is destroyed when audio ends or fails to start.
    /// </summary>
    readonly Action<Action> onEventThread;
    /// <summary>
    /// The device that is being opened. No picture should wait for it, so it is taken up as soon as it answers. A server that has just come
    /// back may need two seconds to refuse.
    /// </summary>
    Task<SDL_AudioDeviceID>? opening;
    readonly TaskCompletionSource ending = new();
    SdlDevice? device;
    bool changing, hasLostDevice, saysSilent;
    double nextLook;
    int devicesTried = -1;
    long lastHeard;
    SilentClock silence = new(static () => Now);
    float clipGain = 1;

    /// <param name="onEventThread">
    /// Runs an action on the thread that polls events, and waits for its end. Null if that is the current thread.
    /// </param>
    /// <param name="picture">
    /// Completed when the window has shown its first picture. The device is opened only then, since both would slow each other down.
    /// </param>
    public SdlSoundOutput(Action<Action>? onEventThread = null, Task? picture = null)
    {
        this.onEventThread = onEventThread ?? (static call => call());
        // Less than 1024 frames made devices run slow. The hint counts only before the first start of SDL's sound.
        SDL_SetHint("SDL_AUDIO_DEVICE_SAMPLE_FRAMES", "1024");
        if (onEventThread is null) StartSound();
        opening = Task.WhenAny(picture ?? Task.CompletedTask, ending.Task).ContinueWith(_ =>
        {
            onEventThread?.Invoke(StartSound);
            return SdlDevice.OpenDefault();
        });
    }

    public bool IsDevice => true;

    /// <summary>False while time goes on in silence.</summary>
    public bool HasDevice => device != null;

    public long Heard => lastHeard = Math.Max(lastHeard, device?.HeardAt(Now) ?? silence.Frame);

    public long Next => device?.Written ?? Heard;

    public int Update()
    {
        // Devices are only opened and closed between changes. During a change, the device may be waiting for its lock, and closing it would
        // wait for the device: a deadlock.
        if (!changing) LookAfterDevice();
        if (device == null) return 0;
        return (changing ? ChangeAhead : WriteAhead) - device.Queued;
    }

    void LookAfterDevice()
    {
        if (opening is { IsCompleted: false }) return;
        if (opening != null) TakeOpened(opening.Result);
        if (Now >= nextLook) LookForDevices();
        if (device == null) return;
        device.Measure(Now);
        if (device.HasStopped(Now)) Close();
    }

    public void Write(ReadOnlySpan<float> stereo) => device?.Write(stereo);

    public long BeginChange()
    {
        changing = true;
        return device?.TakeBack(Now) ?? Heard;
    }

    public void EndChange()
    {
        changing = false;
        device?.Release(Now);
    }

    public void Play(SoundClip clip, float gain) => device?.Clips.Play(clip, gain);

    public void SetClipGain(float gain)
    {
        clipGain = gain;
        device?.Clips.SetGain(gain);
    }

    public void StopClips() => device?.Clips.Stop();

    public void Dispose()
    {
        ending.TrySetResult();
        opening?.Wait();
        device?.Dispose();
        device = null;
        onEventThread(EndSound);
    }

    static void StartSound() => SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);

    static void EndSound() => SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);

    static double Now => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;

    static int CountDevices()
    {
        int devices;
        SDL_free(SDL_GetAudioPlaybackDevices(&devices));
        return devices;
    }

    /// <summary>
    /// When a sound server goes away, some of SDL's drivers stop fetching, others go on, unheard. Either may still list devices, of which
    /// none can be opened. Only a new connection finds the server that comes back.
    /// </summary>
    void LookForDevices()
    {
        nextLook = Now + RetrySeconds;
        if (device?.CheckForLostOutput() == true) Close();
        if (hasLostDevice) Reconnect();
        if (device == null) TryOpen();
    }

    void Reconnect()
    {
        // Keeps the same driver: others are of no use now, and some print errors.
        if (SDL_GetCurrentAudioDriver() is { } driver) SDL_SetHint(SDL_HINT_AUDIO_DRIVER, driver);
        onEventThread(EndSound);
        onEventThread(StartSound);
        devicesTried = -1;
    }

    void TakeOpened(SDL_AudioDeviceID id)
    {
        opening = null;
        devicesTried = CountDevices();
        nextLook = Now + RetrySeconds;
        SaySilent(id == 0);
        if (id == 0) return;
        hasLostDevice = false;
        device = new(id, Heard, Now);
        device.Clips.SetGain(clipGain);
    }

    /// <summary>Opens the default device, unless no device has come or gone since the last attempt.</summary>
    void TryOpen()
    {
        if (CountDevices() != devicesTried) opening = Task.Run(SdlDevice.OpenDefault);
    }

    void Close()
    {
        silence = new(static () => Now, Heard);
        nextLook = Now + RetrySeconds;
        hasLostDevice = true;
        device!.Dispose();
        device = null;
        SaySilent(true);
    }

    /// <summary>Logs whether there is a device, to explain missing sound. Not as a warning, since the game works without.</summary>
    void SaySilent(bool silent)
    {
        if (silent == saysSilent) return;
        saysSilent = silent;
        EngineLog.Info(silent ? "No sound: there is no device for it, or none that opens." : "Sound has a device now.");
    }
}
