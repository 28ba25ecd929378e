/*
 * Polls the audio engine for one gain per band on a background thread, and shares the levels among
 * groups of listeners that want the same number of bars. The thread passes each measurement to the
 * groups through Thread_DataTick, and Update passes the latest results on again through Tick.
 * SetEQShouldBeActive records whether measuring is wanted, and that wish outlasts a pause, so
 * resuming can start a new thread. Stopping only sets a flag, which the thread checks once per
 * round.
 */
using Vantor.Animation;

namespace Kestrine.Play.Stage;

/// <summary>
/// Measures the levels of the music's frequency bands about thirty times per second. Its thread runs only while the equaliser is enabled
/// and the game isn't suspended.
/// </summary>
public sealed class MusicEQController : IMusicEQController, IUpdatableBehaviour, IDiDestroyedHandler
{
    /// <summary>Tells a thread when to stop. Each thread has its own instance.</summary>
    sealed class EqThreadInstance
    {
        /// <summary>
        /// Volatile, so that the loop on the other thread sees the change.
        /// </summary>
        public volatile bool Stopped;
        public volatile Exception? Exception;
    }

    const float QuietestGain = -48;
    const int MillisecondsBetweenMeasurements = 33;

    readonly QuillAudio quillAudio;
    readonly EQTemplate[] bands;
    readonly float[] levels, bandWidths;
    readonly Curve? gainToEQMap;
    readonly Dictionary<int, EQListenerData> eqListenerDataByNumBars = [];
    /// <summary>This array is replaced instead of changed, since the thread reads it without a lock.</summary>
    volatile EQListenerData[] thread_eqListeners = [];
    EqThreadInstance? currentEqInstance;
    bool shouldBeActive;

    public MusicEQController(QuillAudio quillAudio, ConfigHandle<AudioConfig> audioConfig, GameConfig gameConfig,
        Signal<PauseResumeOrRestartEvent> resumeOrRestartSignal, IDiUpdater updater, IDiDestroyer destroyer)
    {
        this.quillAudio = quillAudio;
        bands = [.. audioConfig.Data.EQEntries.OrderBy(band => band.order)];
        levels = new float[bands.Length];
        bandWidths = [.. bands.Select(band => band.amountOfEQ)];
        gainToEQMap = gameConfig.Audio.GainToEQMap?.ToCurve();
        updater.AddUpdatable(this);
        destroyer.AddDestroyable(this);
        resumeOrRestartSignal.Add(OnAppPauseOrResume);
    }

    public void OnDiDestroyed() => StopCurrentEqThread();

    public void Update()
    {
        foreach (var data in thread_eqListeners) data.Tick();
    }

    public void AddListener(int numBars, IMusicEQChangeListener listener)
    {
        // Without bands there is nothing to interpolate, and the search for a bar's bands would
        // end at index -1.
        if (bands.Length == 0) return;
        if (!eqListenerDataByNumBars.TryGetValue(numBars, out var data))
        {
            data = new(numBars, bandWidths, gainToEQMap);
            eqListenerDataByNumBars[numBars] = data;
            thread_eqListeners = [.. eqListenerDataByNumBars.Values];
        }
        data.AddListener(listener);
    }

    public void RemoveListener(int numBars, IMusicEQChangeListener listener)
    {
        if (!eqListenerDataByNumBars.TryGetValue(numBars, out var data)) return;
        data.RemoveListener(listener);
        if (data.HasListeners) return;
        // A group without listeners is dropped, so the thread no longer calculates its bars. The
        // new array takes effect when the thread next reads the field.
        eqListenerDataByNumBars.Remove(numBars);
        thread_eqListeners = [.. eqListenerDataByNumBars.Values];
    }

    public void GenerateFakeData()
    {
        // Random levels from 0 up to 1 go through the same steps as a real measurement, but all on
        // the caller's thread.
        for (var i = 0; i < levels.Length; i++) levels[i] = Random.Shared.NextSingle();
        foreach (var data in thread_eqListeners) data.Thread_DataTick(levels);
        Update();
    }

    public void SetEQShouldBeActive(bool shouldBeActive)
    {
        this.shouldBeActive = shouldBeActive;
        Logger.InfoCh("Audio", "SetEQShouldBeActive ", shouldBeActive);
        // Enabling twice keeps the running thread, since a new one starts only if there is no
        // current instance.
        if (!shouldBeActive) StopCurrentEqThread();
        else if (currentEqInstance == null) StartNewEqThread();
    }

    void OnAppPauseOrResume(PauseResumeOrRestartEvent evt)
    {
        if (evt.Action == PauseResumeOrRestart.Paused) StopCurrentEqThread();
        else if (shouldBeActive) StartNewEqThread();
    }

    void StartNewEqThread()
    {
        // The old thread isn't awaited and may still be sleeping. As it has its own flag, starting
        // a new thread can't revive it.
        StopCurrentEqThread();
        EqThreadInstance instance = new();
        currentEqInstance = instance;
        new Thread(() => Thread_UpdateEqValues(instance)) { Name = "musicEqThread", IsBackground = true }.Start();
    }

    void StopCurrentEqThread()
    {
        if (currentEqInstance == null) return;
        // This is logged as a warning. An error would end the session, although only the equaliser's bars have stopped.
        if (currentEqInstance.Exception is { } exception)
            Logger.WarnWithCode("Audio", ErrorCodes.EqualizerException, "Exception in thread: ", exception);
        currentEqInstance.Stopped = true;
        currentEqInstance = null;
    }

    void Thread_UpdateEqValues(EqThreadInstance instance)
    {
        try
        {
            Logger.Info("Starting Eq update thread id ", Environment.CurrentManagedThreadId);
            while (!instance.Stopped)
            {
                // Maps a gain of -48 to 0, -24 to 0.5 and 0 to 1, without clamping. A band that
                // has no parameter, or whose query fails, keeps its previous level.
                for (var i = 0; i < bands.Length; i++)
                    if (bands[i].rtpc is { } rtpc && quillAudio.QueryRTPC(rtpc.rtpcId, out var gain))
                        levels[i] = (gain - QuietestGain) / -QuietestGain;
                foreach (var data in thread_eqListeners) data.Thread_DataTick(levels);
                Thread.Sleep(MillisecondsBetweenMeasurements);
            }
            Logger.Info("Ended Eq update thread id ", Environment.CurrentManagedThreadId);
        }
        catch (Exception exception)
        {
            // An exception that left the thread's method would end the whole process, so it is
            // kept for StopCurrentEqThread.
            instance.Exception = exception;
        }
    }
}
