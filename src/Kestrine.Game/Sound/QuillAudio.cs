using Vantor.Sound;

namespace Kestrine.Game.Sound;

/// <summary>
/// The game's access to the sound engine. Without a source, sounds are played on the default emitter. Null and unset sounds are ignored.
/// Only <see cref="QueryRTPC"/> may be called on other threads than the main one.
/// </summary>
public sealed class QuillAudio : Component
{
    public const string WwiseEnabledKey = "WwiseEnabled";
    public const string VerboseLoggingKey = "DebugSettings_VerboseAudioLogging";

    const string Channel = "Audio";

    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly AudioBankLoader audioBankLoader = null!;
    [Inject] readonly IPrefsStorage prefsStorage = null!;
    [Inject] readonly ConfigHandle<AudioConfig> audioConfigHandle = null!;

    [Authored] SceneObject? emitter = null;
    SoundEngine sound = null!;
    bool isMuted, isInBackground;

    /// <summary>The current instance, for components that aren't injected.</summary>
    public static QuillAudio? Instance { get; set; }

    public SceneObject Emitter => emitter!;

    /// <summary>
    /// Whether the game can be heard. If not, the sound engine still gets all requests, since a play's clock follows the music. Changes
    /// take effect at the next start.
    /// </summary>
    public bool WwiseEnabled
    {
        get => prefsStorage.GetInt(WwiseEnabledKey, 1) != 0;
        set => prefsStorage.SetInt(WwiseEnabledKey, value ? 1 : 0);
    }

    public bool VerboseLogging
    {
        get => prefsStorage.GetInt(VerboseLoggingKey, 0) != 0;
        set => prefsStorage.SetInt(VerboseLoggingKey, value ? 1 : 0);
    }

    protected override void OnCreated()
    {
        Instance = this;
        sound = Engine.Sound;
        if (!emitter) emitter = Object;
    }

    [Inject]
    void Listen()
    {
        Engine.Sound.IsSilent = !WwiseEnabled;
        eventBus.AddListener<PostAudioTrigger>(OnPostAudioTriggerEvent, Object);
        eventBus.AddListener<PostAudioEvent>(OnPostAudioEvent, Object);
        eventBus.AddListener<PostAudioSwitch>(OnPostAudioSwitch, Object);
        eventBus.AddListener<PostAudioRTPC>(OnPostAudioRTPC, Object);
    }

    protected override void OnDestroyed() => sound.StopAll();

    /// <summary>
    /// Loads the bank that every sound needs. The callback is called even if sound is disabled, since the game's start waits for it.
    /// </summary>
    public void Setup(SoundBank? initBank, Action? callback = null)
    {
        if (WwiseEnabled && initBank) audioBankLoader.LoadBankImmediately("initBank", initBank);
        callback?.Invoke();
    }

    public void SetEmitter(SceneObject newEmitter) => emitter = newEmitter;

    /// <summary>Posts the trigger's event, then sets its parameter, then its switch. Returns the event's playing id, or 0.</summary>
    public uint PostEvent(AudioTrigger? trigger, SoundCallbackType flags = 0, SoundCallback? callback = null, SceneObject? source = null)
    {
        Verbose("PostEvent(AudioTrigger):", Label(trigger));
        if (trigger == null) return 0;
        var playingId = trigger.audioEvent?.wwiseEvent is { } wwiseEvent ? PostEvent(wwiseEvent.eventId, flags, callback, source) : 0;
        if (trigger.wwiseRtpc is { } rtpc) PostRtpc(rtpc.rtpcId, rtpc.rtpcValue, source);
        if (trigger.wwiseSwitch is { } change) SetSwitch(change.switchId, change.switchState, source);
        return playingId;
    }

    public uint PostAudioEvent(
        AudioEvent? audioEvent, SoundCallbackType flags = 0, SoundCallback? callback = null, SceneObject? source = null)
    {
        Verbose("PostAudioEvent:", Label(audioEvent));
        return audioEvent?.wwiseEvent is { } wwiseEvent ? PostEvent(wwiseEvent.eventId, flags, callback, source) : 0;
    }

    public uint PostEvent(uint eventId, SoundCallbackType flags = 0, SoundCallback? callback = null, SceneObject? source = null)
    {
        Verbose("PostEvent(uint):", eventId);
        return sound.PostEvent(eventId, IdOf(source), flags, callback);
    }

    public void PostEvent(string name, SceneObject? source = null)
    {
        Verbose("PostEvent(string):", name);
        sound.PostEvent(name, IdOf(source));
    }

    public void PostSwitch(WwiseSwitch? change, SceneObject? source = null)
    {
        if (change == null) Verbose("PostSwitch:", "NULL");
        else
        {
            Verbose("PostSwitch:", change.switchId);
            SetSwitch(change.switchId, change.switchState, source);
        }
    }

    public void SetSwitch(uint group, uint state, SceneObject? source = null)
    {
        Verbose("SetSwitch:", group);
        sound.SetSwitch(group, state, IdOf(source));
    }

    public void PostRtpc(uint id, float value, SceneObject? source = null)
    {
        if (VerboseLogging) Logger.Log(Logger.Start.Write("PostRtpc:").WriteRaw(id).Write(" Value:").Write(value), Channel);
        sound.SetParameter(id, value, IdOf(source));
    }

    /// <summary>
    /// Reads a value that the sound engine measures, such as the loudness of a frequency band. Can be called on any thread. Unknown values
    /// are 0.
    /// </summary>
    public bool QueryRTPC(uint id, out float value) => sound.GetGlobalParameter(id, out value) == SoundResult.Success;

    /// <summary>
    /// Reads a measured value, and returns the sound engine's own result. Measured values are the same for all objects and sounds.
    /// </summary>
    public static SoundResult GetRTPCValue(uint id, out float value) => Engine.Sound.GetGlobalParameter(id, out value);

    /// <summary>Moves playing music to another position. Returns false if the sound engine refuses.</summary>
    public bool Seek(uint playingId, int milliseconds) => sound.Seek(playingId, milliseconds) == SoundResult.Success;

    /// <summary>Reads the position in the song that is being heard. If that fails, the value isn't changed.</summary>
    public bool GetSourcePlayPosition(uint playingId, ref int milliseconds) =>
        sound.GetSourcePosition(playingId, ref milliseconds) == SoundResult.Success;

    public void SetMuted(bool muted)
    {
        isMuted = muted;
        PostMuting();
    }

    /// <summary>
    /// Mutes the game while it is in the background. Afterwards it stays muted if <see cref="SetMuted"/> was called, for example for an ad
    /// that is still running.
    /// </summary>
    public void SetInBackground(bool inBackground)
    {
        isInBackground = inBackground;
        PostMuting();
    }

    void PostMuting()
    {
        var settings = audioConfigHandle.Data.Settings;
        PostAudioEvent(isMuted || isInBackground ? settings?.MuteTrigger : settings?.UnmuteTrigger);
    }

    public void EnsureAudioIsNotMuted()
    {
        Logger.LogCh(Channel, "Ensuring QuillAudio is un-muted.");
        SetMuted(false);
    }

    public void OnSessionStarted() => EnsureAudioIsNotMuted();

    void OnPostAudioTriggerEvent(PostAudioTrigger request)
    {
        Verbose("OnPostAudioTriggerEvent evt trigger:", Label(request.AudioTrigger));
        PostEvent(request.AudioTrigger);
    }

    void OnPostAudioEvent(PostAudioEvent request)
    {
        Verbose("OnPostAudioEvent evt:", Label(request.AudioEvent));
        PostAudioEvent(request.AudioEvent);
    }

    void OnPostAudioSwitch(PostAudioSwitch request)
    {
        if (request.AudioSwitch == null) Verbose("OnPostAudioSwitch switch:", "NULL");
        else Verbose("OnPostAudioSwitch switch:", request.AudioSwitch.switchId);
        PostSwitch(request.AudioSwitch);
    }

    void OnPostAudioRTPC(PostAudioRTPC request)
    {
        if (request.AudioRTPC == null)
        {
            Verbose("OnPostAudioRTPC rtpc:", "NULL");
            return;
        }
        Verbose("OnPostAudioRTPC rtpc:", request.AudioRTPC.rtpcId);
        PostRtpc(request.AudioRTPC.rtpcId, request.Value, request.Source);
    }

    ulong IdOf(SceneObject? source)
    {
        var id = (ulong)(source ? source : Emitter).InstanceId;
        sound.RegisterObject(id);
        return id;
    }

    static string Label(AudioTrigger? trigger) => trigger?.idLabel ?? "NULL";
    static string Label(AudioEvent? audioEvent) => audioEvent?.idLabel ?? "NULL";

    void Verbose(string what, string label)
    {
        if (VerboseLogging) Logger.Log(Logger.Start.Write(what).Write(label), Channel);
    }

    void Verbose(string what, uint id)
    {
        if (VerboseLogging) Logger.Log(Logger.Start.Write(what).WriteRaw(id), Channel);
    }
}
