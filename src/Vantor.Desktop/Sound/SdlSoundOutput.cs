using System.Diagnostics;
using SDL;
using Vantor.Sound;
using static SDL.SDL3;

namespace Vantor.Desktop.Sound;

/// <summary>
/// Plays sound on the machine's default device. If there is none, or if it stops fetching, time continues in silence until another device
/// can be opened.
/// </summary>
public sealed unsafe class SdlSoundOutput : ISoundOutput
{
    /// <summary>
    /// The number of frames that are written in advance. They must last through a pause of the garbage collector: usually 170 ms, sometimes
    /// 300. Changes of the music aren't delayed, since these frames can be removed again.
    /// </summary>
    const int WriteAhead = ISoundOutput.Rate * 2 / 5;

    /// <summary>The number of frames that must be written after a change before the device may fetch again.</summary>
    const int ChangeAhead = 4096;

    const double RetrySeconds = 2;

    /// <summary>
    /// Runs an action on the thread that polls the window's events. Starting and ending SDL's audio must be done there: polling uses a lock
    /// that is destroyed when audio ends or fails to start.
    /// </summary>
    readonly Action<Action> onEventThread;
    /// <summary>
    /// The device that is being opened in the background, so that no picture has to wait. A sound server that was just restarted may take
    /// two seconds to refuse the connection.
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
    /// Completed when the window has shown its first picture. The device is opened only afterwards, since that would delay the picture.
    /// </param>
    public SdlSoundOutput(Action<Action>? onEventThread = null, Task? picture = null)
    {
        this.onEventThread = onEventThread ?? (static call => call());
        // With a buffer of less than 1024 frames, some devices played too slowly. The hint only has an effect before SDL's sound is started
        // for the first time.
        SDL_SetHint("SDL_AUDIO_DEVICE_SAMPLE_FRAMES", "1024");
        if (onEventThread is null) StartSound();
        opening = Task.WhenAny(picture ?? Task.CompletedTask, ending.Task).ContinueWith(_ =>
        {
            onEventThread?.Invoke(StartSound);
            return SdlDevice.OpenDefault();
        });
    }

    public bool IsDevice => true;

    /// <summary>Whether there is a sound device. Without one, time continues in silence.</summary>
    public bool HasDevice => device != null;

    public long Heard => lastHeard = Math.Max(lastHeard, device?.HeardAt(Now) ?? silence.Frame);

    public long Next => device?.Written ?? Heard;

    public int Update()
    {
        // Devices are never opened or closed while the music is being changed. The device's thread may then be waiting for the stream's
        // lock, and closing the device would wait for that thread: a deadlock.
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
    /// Closes the device if it was unplugged, and opens one if there is none. If a device was lost, SDL's sound is restarted first, since
    /// only a new connection finds a restarted sound server.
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
        // The same driver is used again: other drivers wouldn't help, and some print errors.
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

    /// <summary>
    /// Opens the default device in the background. Does nothing if the number of devices hasn't changed since the last attempt.
    /// </summary>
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

    /// <summary>
    /// Logs whether there is a device, to explain missing sound. This isn't a warning, since the game works without sound.
    /// </summary>
    void SaySilent(bool silent)
    {
        if (silent == saysSilent) return;
        saysSilent = silent;
        EngineLog.Info(silent ? "No sound: there is no device for it, or none that opens." : "Sound has a device now.");
    }
}
