using System.Runtime.InteropServices;

namespace Vantor.Sound;

/// <summary>
/// Calculates the music for any sound frame, as often as needed. So music that was written to the output in advance can be removed, changed
/// and written again without an audible break.
/// </summary>
sealed class MusicTimeline
{
    readonly List<Passage> passages = new(64);
    GainRamp gain = GainRamp.Full;

    public void Render(long first, Span<float> stereo)
    {
        stereo.Clear();
        foreach (ref var passage in CollectionsMarshal.AsSpan(passages)) passage.Mix(first, stereo);
        if (gain.At(first) == 1 && gain.To == 1) return;
        for (var i = 0; i < stereo.Length; i++) stereo[i] *= gain.At(first + i / 2);
    }

    public void Play(Passage next, int fadeOut, long heard)
    {
        Stop(next.Start, fadeOut, heard);
        next.End = long.MaxValue;
        passages.Add(next);
    }

    public void Stop(long at, int fadeOut, long heard)
    {
        // Passages that haven't been heard or faded out yet must stay. The last one that was heard must stay, too, since it determines the
        // position.
        var gone = 0;
        while (gone < passages.Count - 1 && passages[gone].Silent < heard && passages[gone + 1].Start <= heard) gone++;
        passages.RemoveRange(0, gone);
        // Passages that would begin at this frame or later are removed, since they won't be heard.
        while (passages.Count > 0 && passages[^1].Start >= at) passages.RemoveAt(passages.Count - 1);
        if (passages.Count == 0) return;
        ref var last = ref CollectionsMarshal.AsSpan(passages)[^1];
        if (last.End <= at) return;
        last.End = at;
        last.FadeOut = fadeOut;
    }

    /// <summary>
    /// Releases songs that have faded out, since each takes up to 30 MB. Their passages are kept, since they determine the position.
    /// </summary>
    public void ReleaseSilent(long heard)
    {
        foreach (ref var passage in CollectionsMarshal.AsSpan(passages))
            if (passage.Silent < heard) passage.Song = null;
    }

    public void SetGain(float to, long at, double seconds) => gain = gain.Towards(to, at, seconds);

    /// <summary>The newest passage, which may not have begun yet.</summary>
    public Passage Last => passages.Count == 0 ? default : passages[^1];

    /// <summary>Returns the passage that is heard at a frame: the last one that has begun.</summary>
    public ref readonly Passage At(long frame)
    {
        var all = CollectionsMarshal.AsSpan(passages);
        var i = all.Length - 1;
        while (i > 0 && all[i].Start > frame) i--;
        return ref i < 0 ? ref Nothing[0] : ref all[i];
    }

    static readonly Passage[] Nothing = [default];
}
