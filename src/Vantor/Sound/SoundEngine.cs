namespace Vantor.Sound;

/// <summary>
/// Posts events, plays the music system, and answers where the music is. Requests come from the main thread;
/// parameters may be read from any. A device is kept supplied by a thread of its own.
/// </summary>
public sealed class SoundEngine : IDisposable
{
    // Not a Lock, which allocates when a thread first waits for it: that may be in the middle of a play.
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

    /// <summary>While it is set nothing is heard, but time goes on and every request is carried out.</summary>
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

    /// <summary>The switch, on one object, that picks the music system's song.</summary>
    internal (uint Group, ulong Object) SongSwitch { get; set; }

    /// <summary>Makes an object known, before it is used: events, switches and parameters belong to objects.</summary>
    public SoundResult RegisterObject(ulong id)
    {
        lock (gate) objects.Add(id);
        return SoundResult.Success;
    }

    /// <summary>Returns the playing id, or 0 when the object or the event is unknown.</summary>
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

    /// <summary>A parameter that the engine measures, such as the level of a band of the music in dB. Any thread may ask.</summary>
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

    /// <summary>Moves the music to another position in the song. The sync point's callback comes once that is heard.</summary>
    public SoundResult Seek(uint playingId, int milliseconds)
    {
        lock (gate)
            return playingId == 0 || playingId != Music.PlayingId
                ? SoundResult.NotPlaying
                : Music.Seek(milliseconds * (long)ISoundOutput.Rate / 1000);
    }

    /// <summary>The place in the song that a listener hears now.</summary>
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

    /// <summary>A song that is playing falls silent with its bank.</summary>
    public SoundResult UnloadBank(SoundBank bank)
    {
        lock (gate)
        {
            if (!banks.Remove(bank)) return SoundResult.UnknownBank;
            if (bank.Songs.Count > 0) ChooseSong();
            return SoundResult.Success;
        }
    }

    /// <summary>Decodes a whole song in the background, so that a play of it leaves no garbage.</summary>
    public void DecodeAhead(uint song)
    {
        if (!Output.IsDevice) return;
        lock (gate)
            if (FindSong(song)?.Music is { } music) _ = Background.Run(music.DecodeAll);
    }

    /// <summary>Frees all decoded music. What is still playing is decoded again.</summary>
    public void ForgetDecoded()
    {
        lock (gate)
            foreach (var bank in banks)
                foreach (var song in bank.Songs) song.Music.Forget();
    }

    /// <summary>
    /// Runs the callbacks for what was heard of the music. Called once per frame, after the late updates, so that a callback never arrives
    /// inside a request, and a caller that starts to listen only after its request misses nothing.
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
    /// Keeps the device supplied. Runs often, so that the position is measured well: the output sees each fetch of the device within 4 ms.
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
