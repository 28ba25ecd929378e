namespace Vantor.Sound;

/// <summary>
/// Plays the sounds and music of posted events, and reports the music's position. Called on the main thread, but any thread may read
/// parameters. A separate thread supplies the device with music.
/// </summary>
public sealed class SoundEngine : IDisposable
{
    // This isn't a Lock, which allocates memory when a thread first waits for it: that could happen during a song.
    readonly object gate = new();
    readonly List<SoundBank> banks = [];
    readonly HashSet<ulong> objects = [];
    readonly Dictionary<(ulong Object, uint Group), uint> switches = [];
    readonly Dictionary<(ulong Object, uint Parameter), float> parameters = [];
    readonly List<QueuedCallback> callbacks = new(32);
    readonly Thread? feeder;
    volatile bool disposed;
    uint lastPlayingId;
    float masterGain = 1, musicGain = 1, clipGain = 1;
    bool isSilent;

    public SoundEngine(ISoundOutput output)
    {
        Output = output;
        Music = new MusicSystem(output);
        if (!output.IsDevice) return;
        feeder = new Thread(Feed) { Name = "sound", IsBackground = true, Priority = ThreadPriority.Highest };
        feeder.Start();
    }

    internal ISoundOutput Output { get; }
    internal MusicSystem Music { get; }

    /// <summary>Whether the sound is turned off. The music's time then continues in silence, and callbacks are still called.</summary>
    public bool IsSilent
    {
        get => isSilent;
        set
        {
            lock (gate)
            {
                isSilent = value;
                ApplyVolume(0);
            }
        }
    }

    /// <summary>The switch that chooses the song of the music system, and the object to which it belongs.</summary>
    internal (uint Group, ulong Object) SongSwitch { get; set; }

    /// <summary>Registers an object, so that events, switches and parameters can belong to it.</summary>
    public SoundResult RegisterObject(ulong id)
    {
        lock (gate) objects.Add(id);
        return SoundResult.Success;
    }

    /// <summary>Posts an event, and returns its playing id. 0 if the object or the event is unknown.</summary>
    public uint PostEvent(uint eventId, ulong on, SoundCallbackType mask = 0, SoundCallback? callback = null)
    {
        lock (gate)
        {
            if (!objects.Contains(on) || FindEvent(eventId) is not { } actions) return 0;
            var post = new SoundPost { Object = on, PlayingId = ++lastPlayingId, Mask = mask, Callback = callback };
            foreach (var action in actions)
                if (action.Applies(this, on)) action.Run(this, ref post);
            return post.PlayingId;
        }
    }

    public uint PostEvent(string name, ulong on) => PostEvent(SoundId.Of(name), on);

    public void StopAll()
    {
        lock (gate)
        {
            Music.Stop();
            Output.StopClips();
        }
    }

    public SoundResult SetSwitch(uint group, uint state, ulong on)
    {
        lock (gate)
        {
            if (!objects.Contains(on)) return SoundResult.UnknownObject;
            switches[(on, group)] = state;
            if (SongSwitch == (group, on)) Music.ChangeSong(FindSong(state));
            return SoundResult.Success;
        }
    }

    public SoundResult SetParameter(uint id, float value, ulong on)
    {
        lock (gate)
        {
            if (!objects.Contains(on)) return SoundResult.UnknownObject;
            parameters[(on, id)] = value;
            return SoundResult.Success;
        }
    }

    /// <summary>
    /// Gets a parameter that the engine measures, such as the loudness of a frequency band of the music, in dB. Can be called on any
    /// thread.
    /// </summary>
    public SoundResult GetGlobalParameter(uint id, out float value)
    {
        lock (gate)
        {
            foreach (var bank in banks)
                if (bank.Measured.TryGetValue(id, out var band))
                {
                    if (band != SoundBank.MusicPlaying) value = Music.Level(band);
                    else value = Music.IsPlaying ? 1 : 0;
                    return SoundResult.Success;
                }
            value = 0;
            return SoundResult.UnknownParameter;
        }
    }

    /// <summary>
    /// Moves the music to another position in the song. When this position is heard, the music's callback gets a
    /// <see cref="SoundCallbackType.SyncPoint"/>.
    /// </summary>
    public SoundResult Seek(uint playingId, int milliseconds)
    {
        lock (gate)
            return playingId == 0 || playingId != Music.PlayingId
                ? SoundResult.NotPlaying
                : Music.Seek(milliseconds * (long)ISoundOutput.Rate / 1000);
    }

    /// <summary>Gets the position in the song that is heard now.</summary>
    public SoundResult GetSourcePosition(uint playingId, ref int milliseconds)
    {
        lock (gate)
        {
            if (playingId == 0 || playingId != Music.PlayingId) return SoundResult.NotPlaying;
            milliseconds = (int)(Music.Position * 1000 / ISoundOutput.Rate);
            return SoundResult.Success;
        }
    }

    public SoundResult LoadBank(SoundBank bank)
    {
        lock (gate)
        {
            if (banks.Contains(bank)) return SoundResult.BankAlreadyLoaded;
            banks.Add(bank);
            if (bank.Songs.Count > 0) ChooseSong();
            return SoundResult.Success;
        }
    }

    /// <summary>Unloads a bank. If one of its songs is playing, there is silence.</summary>
    public SoundResult UnloadBank(SoundBank bank)
    {
        lock (gate)
        {
            if (!banks.Remove(bank)) return SoundResult.UnknownBank;
            if (bank.Songs.Count > 0) ChooseSong();
            return SoundResult.Success;
        }
    }

    /// <summary>Decodes a whole song in the background, so that playing it leaves no garbage.</summary>
    public void DecodeAhead(uint song)
    {
        if (!Output.IsDevice) return;
        lock (gate)
            if (FindSong(song)?.Music is { } music) _ = Background.Run(music.DecodeAll);
    }

    /// <summary>Frees all decoded music. Songs that are still playing are decoded again.</summary>
    public void ForgetDecoded()
    {
        lock (gate)
            foreach (var bank in banks)
                foreach (var song in bank.Songs) song.Music.Forget();
    }

    /// <summary>
    /// Calls the callbacks for everything in the music that has been heard, such as beats. Called once per frame, after the late updates,
    /// so <see cref="PostEvent"/> and <see cref="Seek"/> never call them before they return.
    /// </summary>
    public void DispatchCallbacks()
    {
        lock (gate)
        {
            Music.Fill();
            Music.CollectCallbacks(callbacks);
        }

        var delivered = 0;
        try
        {
            while (delivered < callbacks.Count)
            {
                var next = callbacks[delivered++];
                next.Callback(next.Sync.SyncType, next.Sync);
            }
        }
        finally
        {
            // After an exception, the remaining callbacks are called in the next frame.
            callbacks.RemoveRange(0, delivered);
        }
    }

    public void Dispose()
    {
        if (disposed) return;
        disposed = true;
        feeder?.Join();
        Output.Dispose();
    }

    internal bool SwitchIs(uint group, uint state, ulong on) =>
        switches.TryGetValue((on, group), out var current) && current == state;

    internal void SetVolume(string? of, float gain, double seconds)
    {
        switch (of)
        {
            case "music": musicGain = gain; break;
            case "sounds": clipGain = gain; break;
            default: masterGain = gain; break;
        }
        ApplyVolume(seconds);
    }

    void ApplyVolume(double seconds)
    {
        var master = isSilent ? 0 : masterGain;
        Music.SetGain(master * musicGain, seconds);
        Output.SetClipGain(master * clipGain);
    }

    void ChooseSong()
    {
        if (switches.TryGetValue((SongSwitch.Object, SongSwitch.Group), out var state)) Music.ChangeSong(FindSong(state));
    }

    SoundAction[]? FindEvent(uint id)
    {
        foreach (var bank in banks)
            if (bank.Events.TryGetValue(id, out var actions)) return actions;
        return null;
    }

    BankSong? FindSong(uint id)
    {
        foreach (var bank in banks)
            foreach (var song in bank.Songs)
                if (song.Id == id) return song;
        return null;
    }

    /// <summary>
    /// Supplies the device with sound. Called often, so that the position is measured exactly: the output notices each fetch of the device
    /// within 4 ms.
    /// </summary>
    void Feed()
    {
        while (!disposed)
        {
            lock (gate) Music.Fill();
            Thread.Sleep(4);
        }
    }
}
