namespace Vantor.Sound;

/// <summary>How the music system enters a segment of whatever song is chosen.</summary>
sealed record SegmentEntry(string Segment, string? Cue, int Fade, bool OnBar);

readonly record struct QueuedCallback(SoundCallback Callback, MusicSync Sync);

/// <summary>
/// The one endless piece of music. A switch picks the song, events move it from segment to segment, and it tells its
/// starter of beats, cues and sync points when they are heard. Called under the engine's lock.
/// </summary>
sealed class MusicSystem(ISoundOutput output)
{
    readonly record struct Mark(long Frame, SoundCallbackType Type, string? Cue);

    /// <summary>The time of what will be heard only when a halted song runs again.</summary>
    const long Held = long.MaxValue;

    readonly MusicTimeline _timeline = new();
    readonly List<Mark> _marks = new(32);
    readonly float[] _buffer = new float[2048];

    SegmentEntry? _entry;
    Song? _song;
    SoundCallback? _callback;
    SoundCallbackType _mask;
    /// <summary>A halted song stands at one place, since and until these frames of the output.</summary>
    long _haltedAt, _haltedSince, _haltedUntil;
    int _lastBeat;
    long _lastBeatPassage = -1;

    /// <summary>0 while the music system isn't started.</summary>
    public uint PlayingId { get; private set; }

    /// <summary>Changes within the request that changes it, not when that is heard: the music clock asks at once.</summary>
    public bool IsPlaying => PlayingId != 0 && !IsHalted && _entry != null;

    bool IsHalted => _haltedUntil == Held;

    public void Start(uint playingId, SoundCallbackType callbackMask, SoundCallback? soundCallback)
    {
        (PlayingId, _mask, _callback) = (playingId, callbackMask, soundCallback);
        _marks.Clear();
        if (_entry != null) Begin(_entry, _entry.Cue);
    }

    public void Stop()
    {
        Leave(Passage.ShortFade);
        _marks.Clear();
        PlayingId = 0;
        _callback = null;
    }

    /// <summary>Begins a segment from its start, running, with its cue.</summary>
    public void Enter(SegmentEntry next)
    {
        _entry = next;
        if (PlayingId != 0) Begin(next, next.Cue);
    }

    /// <summary>Silence, until an event asks for a segment.</summary>
    public void Leave(int fade)
    {
        _entry = null;
        if (PlayingId == 0) return;
        var at = output.BeginChange();
        EndHalt(at);
        _timeline.Stop(at, fade, output.Heard);
        EndChange();
    }

    public void ChangeSong(Song? next)
    {
        if (next == _song) return;
        _song = next;
        // Without a song there is silence, in which time goes on.
        if (_entry != null && PlayingId != 0) Begin(_entry, next == null ? null : _entry.Cue);
    }

    public void Halt(int fade)
    {
        if (!IsPlaying) return;
        long at = output.BeginChange(), heard = output.Heard;
        (_haltedSince, _haltedUntil) = (at, Held);
        _haltedAt = _timeline.Last.SourceAt(at);
        _timeline.Stop(at, fade, heard);
        for (var i = 0; i < _marks.Count; i++)
            if (_marks[i].Frame > heard) _marks[i] = _marks[i] with { Frame = Held };
        EndChange();
    }

    public void Resume()
    {
        if (!IsHalted) return;
        var at = output.BeginChange();
        Play(at, _haltedAt, Passage.ShortFade, Passage.ShortFade);
        EndHalt(at);
        EndChange();
    }

    /// <summary>
    /// Every seek is answered by a sync point once its sound is heard; that of a halted song waits until it runs again.
    /// Beyond the song's end there is silence, in which time goes on.
    /// </summary>
    public SoundResult Seek(long frame)
    {
        if (PlayingId == 0 || _entry == null) return SoundResult.NotPlaying;
        if (frame < 0) return SoundResult.Fail;
        // One seek replaces the other, and one sync point answers both.
        _marks.RemoveAll(static mark => mark.Type == SoundCallbackType.SyncPoint);
        if (IsHalted)
        {
            _haltedAt = frame;
            _haltedSince = 0;
            _marks.Add(new Mark(Held, SoundCallbackType.SyncPoint, null));
            return SoundResult.Success;
        }
        var at = output.BeginChange();
        Play(at, frame, Passage.ShortFade, Passage.ShortFade);
        _marks.Add(new Mark(at, SoundCallbackType.SyncPoint, null));
        EndChange();
        return SoundResult.Success;
    }

    public void SetGain(float gain, double seconds)
    {
        var at = output.BeginChange();
        _timeline.SetGain(gain, at, seconds);
        EndChange();
    }

    /// <summary>The song's frame that a listener hears now.</summary>
    public long Position
    {
        get
        {
            var heard = output.Heard;
            return heard >= _haltedSince && heard < _haltedUntil ? _haltedAt : _timeline.At(heard).SourceAt(heard);
        }
    }

    /// <summary>How loud a band of the music is, in dB.</summary>
    public float Level(int band)
    {
        var heard = output.Heard;
        ref readonly var passage = ref _timeline.At(heard);
        return passage.Song == null || heard >= passage.End
            ? BandLevels.Silence
            : passage.Song.Levels.At(band, passage.SourceAt(heard));
    }

    /// <summary>Writes ahead as much as the output wants.</summary>
    public void Fill()
    {
        _timeline.ReleaseSilent(output.Heard);
        for (int wanted; (wanted = output.Update()) > 0;)
        {
            var part = _buffer.AsSpan(0, Math.Min(wanted * 2, _buffer.Length));
            _timeline.Render(output.Next, part);
            output.Write(part);
        }
    }

    /// <summary>Collects what was heard since the last call, in the order of hearing.</summary>
    public void CollectCallbacks(List<QueuedCallback> into)
    {
        if (_callback == null) return;
        var heard = output.Heard;
        for (var i = 0; i < _marks.Count;)
        {
            if (_marks[i].Frame > heard) { i++; continue; }
            Queue(into, _marks[i].Type, _marks[i].Cue);
            _marks.RemoveAt(i);
        }
        if (BeatReached(heard)) Queue(into, SoundCallbackType.Beat, null);
    }

    void Queue(List<QueuedCallback> into, SoundCallbackType type, string? cue)
    {
        if ((_mask & type) != 0) into.Add(new QueuedCallback(_callback!, new MusicSync(PlayingId, type, cue)));
    }

    bool BeatReached(long heard)
    {
        ref readonly var passage = ref _timeline.At(heard);
        if (passage.Song == null || heard < passage.Start || heard >= passage.End) return false;
        var beat = passage.Song.FramesPerBeat;
        var metre = passage.Song.Metre;
        if (passage.Start != _lastBeatPassage)
        {
            // The music came in here, maybe between two beats.
            _lastBeatPassage = passage.Start;
            _lastBeat = metre.PulsesBefore(passage.From / beat);
        }
        var now = metre.PulsesUntil(passage.SourceAt(heard) / beat);
        if (now == _lastBeat) return false;
        _lastBeat = now;
        return true;
    }

    void Begin(SegmentEntry next, string? cue)
    {
        var at = output.BeginChange();
        if (next.OnBar) at = NextBar(at);
        EndHalt(at);
        Play(at, _song?.Segment(next.Segment).From ?? 0, Passage.OnsetFade, next.Fade);
        if (cue != null) _marks.Add(new Mark(at, SoundCallbackType.UserCue, cue));
        EndChange();
    }

    void Play(long at, long from, int fadeIn, int fadeOut) => _timeline.Play(new Passage
    {
        Song = _song,
        Start = at,
        From = from,
        Loop = _song?.Segment(_entry!.Segment) ?? default,
        FadeIn = fadeIn,
    }, fadeOut, output.Heard);

    void EndHalt(long at)
    {
        if (!IsHalted) return;
        _haltedUntil = at;
        for (var i = 0; i < _marks.Count; i++)
            if (_marks[i].Frame == Held) _marks[i] = _marks[i] with { Frame = at };
    }

    long NextBar(long at)
    {
        var last = _timeline.Last;
        if (last.Song == null || at >= last.End) return at;
        var bar = last.Song.FramesPerBeat * last.Song.Metre.BeatsPerBar;
        return at + (long)(bar - last.SourceAt(at) % bar);
    }

    void EndChange()
    {
        Fill();
        output.EndChange();
    }
}
