namespace Vantor.Sound;

/// <summary>
/// Posts events, plays the music system, and answers where the music is. Requests come from the main thread;
/// parameters may be read from any. A device is kept supplied by a thread of its own.
/// </summary>
public sealed class SoundEngine : IDisposable
{
    // Not a Lock, which allocates when somebody first waits for it: that may be in the middle of a play.
    readonly object _gate = new();
    readonly List<SoundBank> _banks = [];
    readonly HashSet<ulong> _objects = [];
    readonly Dictionary<(ulong Object, uint Group), uint> _switches = [];
    readonly Dictionary<(ulong Object, uint Parameter), float> _parameters = [];
    readonly List<QueuedCallback> _callbacks = new(32);
    readonly Thread? _feeder;
    volatile bool _disposed;
    uint _lastPlayingId;
    float _masterGain = 1, _musicGain = 1, _clipGain = 1;
    bool _isSilent;

    public SoundEngine(ISoundOutput output)
    {
        Output = output;
        Music = new MusicSystem(output);
        if (!output.IsDevice) return;
        _feeder = new Thread(Feed) { Name = "sound", IsBackground = true, Priority = ThreadPriority.Highest };
        _feeder.Start();
    }

    internal ISoundOutput Output { get; }
    internal MusicSystem Music { get; }

    /// <summary>While it is set nothing is heard, but time goes on and every request is carried out.</summary>
    public bool IsSilent
    {
        get => _isSilent;
        set
        {
            lock (_gate)
            {
                _isSilent = value;
                ApplyVolume(0);
            }
        }
    }

    /// <summary>The switch, on one object, that picks the music system's song.</summary>
    internal (uint Group, ulong Object) SongSwitch { get; set; }

    /// <summary>Events, switches and parameters belong to objects; an object must be known before it is used.</summary>
    public SoundResult RegisterObject(ulong id)
    {
        lock (_gate) _objects.Add(id);
        return SoundResult.Success;
    }

    /// <summary>Returns the playing id, or 0 when the object or the event is unknown.</summary>
    public uint PostEvent(uint eventId, ulong on, SoundCallbackType mask = 0, SoundCallback? callback = null)
    {
        lock (_gate)
        {
            if (!_objects.Contains(on) || FindEvent(eventId) is not { } actions) return 0;
            var post = new SoundPost { Object = on, PlayingId = ++_lastPlayingId, Mask = mask, Callback = callback };
            foreach (var action in actions)
                if (action.Applies(this, on)) action.Run(this, ref post);
            return post.PlayingId;
        }
    }

    public uint PostEvent(string name, ulong on) => PostEvent(SoundId.Of(name), on);

    public void StopAll()
    {
        lock (_gate)
        {
            Music.Stop();
            Output.StopClips();
        }
    }

    public SoundResult SetSwitch(uint group, uint state, ulong on)
    {
        lock (_gate)
        {
            if (!_objects.Contains(on)) return SoundResult.UnknownObject;
            _switches[(on, group)] = state;
            if (SongSwitch == (group, on)) Music.ChangeSong(FindSong(state));
            return SoundResult.Success;
        }
    }

    public SoundResult SetParameter(uint id, float value, ulong on)
    {
        lock (_gate)
        {
            if (!_objects.Contains(on)) return SoundResult.UnknownObject;
            _parameters[(on, id)] = value;
            return SoundResult.Success;
        }
    }

    /// <summary>A parameter that the engine measures, such as the level of a band of the music in dB. Any thread may ask.</summary>
    public SoundResult GetGlobalParameter(uint id, out float value)
    {
        lock (_gate)
        {
            foreach (var bank in _banks)
                if (bank.Measured.TryGetValue(id, out var band))
                {
                    value = band == SoundBank.MusicPlaying ? Music.IsPlaying ? 1 : 0 : Music.Level(band);
                    return SoundResult.Success;
                }
            value = 0;
            return SoundResult.UnknownParameter;
        }
    }

    /// <summary>Moves the music. A sync point answers once the new place is heard.</summary>
    public SoundResult Seek(uint playingId, int milliseconds)
    {
        lock (_gate)
            return playingId == 0 || playingId != Music.PlayingId
                ? SoundResult.NotPlaying
                : Music.Seek(milliseconds * (long)ISoundOutput.Rate / 1000);
    }

    /// <summary>The place in the song that a listener hears now.</summary>
    public SoundResult GetSourcePosition(uint playingId, ref int milliseconds)
    {
        lock (_gate)
        {
            if (playingId == 0 || playingId != Music.PlayingId) return SoundResult.NotPlaying;
            milliseconds = (int)(Music.Position * 1000 / ISoundOutput.Rate);
            return SoundResult.Success;
        }
    }

    public SoundResult LoadBank(SoundBank bank)
    {
        lock (_gate)
        {
            if (_banks.Contains(bank)) return SoundResult.BankAlreadyLoaded;
            _banks.Add(bank);
            if (bank.Songs.Count > 0) ChooseSong();
            return SoundResult.Success;
        }
    }

    /// <summary>A song that is playing falls silent with its bank.</summary>
    public SoundResult UnloadBank(SoundBank bank)
    {
        lock (_gate)
        {
            if (!_banks.Remove(bank)) return SoundResult.UnknownBank;
            if (bank.Songs.Count > 0) ChooseSong();
            return SoundResult.Success;
        }
    }

    /// <summary>Decodes a whole song in the background, so that a play of it leaves no garbage.</summary>
    public void DecodeAhead(uint song)
    {
        if (!Output.IsDevice) return;
        lock (_gate)
            if (FindSong(song)?.Music is { } music) _ = Background.Run(music.DecodeAll);
    }

    /// <summary>Lets go of all music that was decoded. What is still heard is decoded again.</summary>
    public void ForgetDecoded()
    {
        lock (_gate)
            foreach (var bank in _banks)
                foreach (var song in bank.Songs) song.Music.Forget();
    }

    /// <summary>
    /// Delivers what the music has to tell. The frame loop calls this once, after its late updates, so that a callback
    /// never arrives inside a request, and who makes a request first and listens afterwards misses nothing.
    /// </summary>
    public void DispatchCallbacks()
    {
        lock (_gate)
        {
            Music.Fill();
            Music.CollectCallbacks(_callbacks);
        }
        var delivered = 0;
        try
        {
            while (delivered < _callbacks.Count)
            {
                var next = _callbacks[delivered++];
                next.Callback(next.Sync.SyncType, next.Sync);
            }
        }
        finally
        {
            // After an exception the others arrive with the next frame.
            _callbacks.RemoveRange(0, delivered);
        }
    }

    public void Dispose()
    {
        if (_disposed) return;
        _disposed = true;
        _feeder?.Join();
        Output.Dispose();
    }

    internal bool SwitchIs(uint group, uint state, ulong on) =>
        _switches.TryGetValue((on, group), out var current) && current == state;

    internal void SetVolume(string? of, float gain, double seconds)
    {
        switch (of)
        {
            case "music": _musicGain = gain; break;
            case "sounds": _clipGain = gain; break;
            default: _masterGain = gain; break;
        }
        ApplyVolume(seconds);
    }

    void ApplyVolume(double seconds)
    {
        var master = _isSilent ? 0 : _masterGain;
        Music.SetGain(master * _musicGain, seconds);
        Output.SetClipGain(master * _clipGain);
    }

    void ChooseSong()
    {
        if (_switches.TryGetValue((SongSwitch.Object, SongSwitch.Group), out var state)) Music.ChangeSong(FindSong(state));
    }

    SoundAction[]? FindEvent(uint id)
    {
        foreach (var bank in _banks)
            if (bank.Events.TryGetValue(id, out var actions)) return actions;
        return null;
    }

    Song? FindSong(uint id)
    {
        foreach (var bank in _banks)
            foreach (var song in bank.Songs)
                if (song.Id == id) return song;
        return null;
    }

    /// <summary>Often enough that the position is measured well: the output sees each fetch of the device within 4 ms.</summary>
    void Feed()
    {
        while (!_disposed)
        {
            lock (_gate) Music.Fill();
            Thread.Sleep(4);
        }
    }
}
