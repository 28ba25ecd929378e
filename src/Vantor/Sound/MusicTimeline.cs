using System.Runtime.InteropServices;

namespace Vantor.Sound;

/// <summary>
/// What the music is at every frame of the output's timeline. Since it can be asked for any frame at any time, music
/// that was written ahead can be taken back, changed and written again without a seam.
/// </summary>
sealed class MusicTimeline
{
    readonly List<Passage> _passages = new(64);
    Ramp _gain = Ramp.Full;

    public void Render(long first, Span<float> stereo)
    {
        stereo.Clear();
        foreach (ref var passage in CollectionsMarshal.AsSpan(_passages)) passage.Mix(first, stereo);
        if (_gain.At(first) == 1 && _gain.To == 1) return;
        for (var i = 0; i < stereo.Length; i++) stereo[i] *= _gain.At(first + i / 2);
    }

    public void Play(Passage next, int fadeOut, long heard)
    {
        Stop(next.Start, fadeOut, heard);
        next.End = long.MaxValue;
        _passages.Add(next);
    }

    public void Stop(long at, int fadeOut, long heard)
    {
        // What is neither heard nor faded out yet must stay; the last one stays because it answers for the position.
        var gone = 0;
        while (gone < _passages.Count - 1 && _passages[gone].Silent < heard && _passages[gone + 1].Start <= heard) gone++;
        _passages.RemoveRange(0, gone);
        // What would begin only now, or later, is replaced before it is heard.
        while (_passages.Count > 0 && _passages[^1].Start >= at) _passages.RemoveAt(_passages.Count - 1);
        if (_passages.Count == 0) return;
        ref var last = ref CollectionsMarshal.AsSpan(_passages)[^1];
        if (last.End <= at) return;
        last.End = at;
        last.FadeOut = fadeOut;
    }

    /// <summary>Lets go of songs that have faded away: each holds up to 30 MB. What they answered for the position stays.</summary>
    public void ReleaseSilent(long heard)
    {
        foreach (ref var passage in CollectionsMarshal.AsSpan(_passages))
            if (passage.Silent < heard) passage.Song = null;
    }

    public void SetGain(float to, long at, double seconds) => _gain = _gain.Towards(to, at, seconds);

    /// <summary>The newest passage; it may not have begun yet.</summary>
    public Passage Last => _passages.Count == 0 ? default : _passages[^1];

    /// <summary>The passage that is heard at a frame: the last one that has begun.</summary>
    public ref readonly Passage At(long frame)
    {
        var all = CollectionsMarshal.AsSpan(_passages);
        var i = all.Length - 1;
        while (i > 0 && all[i].Start > frame) i--;
        return ref i < 0 ? ref Nothing[0] : ref all[i];
    }

    static readonly Passage[] Nothing = [default];
}
