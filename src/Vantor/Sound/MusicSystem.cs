namespace Vantor.Sound;

/// <summary>Determines how the music system begins a segment of the chosen song.</summary>
sealed record SegmentEntry(string Segment, string? Cue, int Fade, bool OnBar);

readonly record struct QueuedCallback(SoundCallback Callback, MusicSync Sync);

/// <summary>
/// Plays the music, one song at a time. A switch chooses the song, and events move it from segment to segment. Beats, cues and sync points
/// are reported when they are heard. All calls are made while the engine's lock is held.
/// </summary>
sealed class MusicSystem(ISoundOutput output)
{
    readonly record struct Mark(long Frame, SoundCallbackType Type, string? Cue);

    /// <summary>Used as the end of a halt while it is unknown when the song will continue.</summary>
    const long Held = long.MaxValue;

    readonly MusicTimeline timeline = new();
    readonly List<Mark> marks = new(32);
    readonly float[] buffer = new float[2048];

    SegmentEntry? entry;
    BankSong? song;
    SoundCallback? callback;
    SoundCallbackType mask;
    /// <summary>The song's frame at which it is halted, and the frames of the output at which the halt begins and ends.</summary>
    long haltedAt, haltedSince, haltedUntil;
    int lastBeat;
    long lastBeatPassage = -1;

    /// <summary>The id of the current playback. 0 if the music system hasn't been started.</summary>
    public uint PlayingId { get; private set; }

    /// <summary>
    /// Whether music should be playing. This changes as soon as the music is started or halted, even before that is heard.
    /// </summary>
    public bool IsPlaying => PlayingId != 0 && !IsHalted && entry != null;

    bool IsHalted => haltedUntil == Held;

    public void Start(uint playingId, SoundCallbackType callbackMask, SoundCallback? soundCallback)
    {
        PlayingId = playingId;
        mask = callbackMask;
        callback = soundCallback;
        marks.Clear();
        if (entry != null) Begin(entry, entry.Cue);
    }

    public void Stop()
    {
        Leave(Passage.ShortFade);
        marks.Clear();
        PlayingId = 0;
        callback = null;
    }

    /// <summary>Starts a segment from its beginning, and reports its cue when it is heard. This also ends a halt.</summary>
    public void Enter(SegmentEntry next)
    {
        entry = next;
        if (PlayingId != 0) Begin(next, next.Cue);
    }

    /// <summary>Fades out the music. There is silence until an event starts a segment.</summary>
    public void Leave(int fade)
    {
        entry = null;
        if (PlayingId == 0) return;
        var at = output.BeginChange();
        EndHalt(at);
        timeline.Stop(at, fade, output.Heard);
        EndChange();
    }

    public void ChangeSong(BankSong? next)
    {
        if (next == song) return;
        song = next;
        // If there is no song, silence is played, and time continues.
        if (entry != null && PlayingId != 0) Begin(entry, next == null ? null : entry.Cue);
    }

    public void Halt(int fade)
    {
        if (!IsPlaying) return;
        long at = output.BeginChange(), heard = output.Heard;
        haltedSince = at;
        haltedUntil = Held;
        haltedAt = timeline.Last.SourceAt(at);
        timeline.Stop(at, fade, heard);
        for (var i = 0; i < marks.Count; i++)
            if (marks[i].Frame > heard) marks[i] = marks[i] with { Frame = Held };
        EndChange();
    }

    public void Resume()
    {
        if (!IsHalted) return;
        var at = output.BeginChange();
        Play(at, haltedAt, Passage.ShortFade, Passage.ShortFade);
        EndHalt(at);
        EndChange();
    }

    /// <summary>
    /// Jumps to a frame of the song. A sync point is reported when the new position is heard; if the song is halted, only after it
    /// continues. After the song's end there is silence, in which time continues.
    /// </summary>
    public SoundResult Seek(long frame)
    {
        if (PlayingId == 0 || entry == null) return SoundResult.NotPlaying;
        if (frame < 0) return SoundResult.Fail;

        // If the previous seek hasn't been heard yet, the new one replaces it, and only one sync point is reported.
        marks.RemoveAll(static mark => mark.Type == SoundCallbackType.SyncPoint);
        if (IsHalted)
        {
            haltedAt = frame;
            haltedSince = 0;
            marks.Add(new Mark(Held, SoundCallbackType.SyncPoint, null));
            return SoundResult.Success;
        }

        var at = output.BeginChange();
        Play(at, frame, Passage.ShortFade, Passage.ShortFade);
        marks.Add(new Mark(at, SoundCallbackType.SyncPoint, null));
        EndChange();
        return SoundResult.Success;
    }

    public void SetGain(float gain, double seconds)
    {
        var at = output.BeginChange();
        timeline.SetGain(gain, at, seconds);
        EndChange();
    }

    /// <summary>The song's frame that is heard now.</summary>
    public long Position
    {
        get
        {
            var heard = output.Heard;
            return heard >= haltedSince && heard < haltedUntil ? haltedAt : timeline.At(heard).SourceAt(heard);
        }
    }

    /// <summary>Returns the loudness of a frequency band of the music, in dB.</summary>
    public float Level(int band)
    {
        var heard = output.Heard;
        ref readonly var passage = ref timeline.At(heard);
        return passage.Song == null || heard >= passage.End
            ? BandLevels.Silence
            : passage.Song.Levels.At(band, passage.SourceAt(heard));
    }

    /// <summary>Writes as much music in advance as the output can take.</summary>
    public void Fill()
    {
        timeline.ReleaseSilent(output.Heard);
        for (int wanted; (wanted = output.Update()) > 0;)
        {
            var part = buffer.AsSpan(0, Math.Min(wanted * 2, buffer.Length));
            timeline.Render(output.Next, part);
            output.Write(part);
        }
    }

    /// <summary>Collects the callbacks for everything that was heard since the last call.</summary>
    public void CollectCallbacks(List<QueuedCallback> into)
    {
        if (callback == null) return;
        var heard = output.Heard;
        for (var i = 0; i < marks.Count;)
        {
            if (marks[i].Frame > heard) { i++; continue; }
            Queue(into, marks[i].Type, marks[i].Cue);
            marks.RemoveAt(i);
        }
        if (BeatReached(heard)) Queue(into, SoundCallbackType.Beat, null);
    }

    void Queue(List<QueuedCallback> into, SoundCallbackType type, string? cue)
    {
        if ((mask & type) != 0) into.Add(new QueuedCallback(callback!, new MusicSync(PlayingId, type, cue)));
    }

    bool BeatReached(long heard)
    {
        ref readonly var passage = ref timeline.At(heard);
        if (passage.Song == null || heard < passage.Start || heard >= passage.End) return false;
        var beat = passage.Song.FramesPerBeat;
        var metre = passage.Song.Metre;
        if (passage.Start != lastBeatPassage)
        {
            // A new passage may begin between two beats, so beats are counted from its start.
            lastBeatPassage = passage.Start;
            lastBeat = metre.PulsesBefore(passage.From / beat);
        }
        var now = metre.PulsesUntil(passage.SourceAt(heard) / beat);
        if (now == lastBeat) return false;
        lastBeat = now;
        return true;
    }

    void Begin(SegmentEntry next, string? cue)
    {
        var at = output.BeginChange();
        if (next.OnBar) at = NextBar(at);
        EndHalt(at);
        Play(at, song?.Segment(next.Segment).From ?? 0, Passage.OnsetFade, next.Fade);
        if (cue != null) marks.Add(new Mark(at, SoundCallbackType.UserCue, cue));
        EndChange();
    }

    void Play(long at, long from, int fadeIn, int fadeOut) => timeline.Play(new Passage
    {
        Song = song,
        Start = at,
        From = from,
        Loop = song?.Segment(entry!.Segment) ?? default,
        FadeIn = fadeIn,
    }, fadeOut, output.Heard);

    void EndHalt(long at)
    {
        if (!IsHalted) return;
        haltedUntil = at;
        for (var i = 0; i < marks.Count; i++)
            if (marks[i].Frame == Held) marks[i] = marks[i] with { Frame = at };
    }

    long NextBar(long at)
    {
        var last = timeline.Last;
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
