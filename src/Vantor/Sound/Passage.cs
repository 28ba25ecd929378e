namespace Vantor.Sound;

/// <summary>One uninterrupted stretch of a song on the output's timeline. Without a song it is silence that counts time.</summary>
struct Passage
{
    /// <summary>Long enough that a cut doesn't click, too short to hear.</summary>
    public const int ShortFade = 240;

    /// <summary>Where a segment begins with a stroke, even the short fade would take its edge.</summary>
    public const int OnsetFade = 24;

    public Song? Song;
    public long Start;
    public long End;
    public long From;
    public SongSegment Loop;
    public int FadeIn;
    public int FadeOut;

    public readonly long Silent => End == long.MaxValue ? End : End + FadeOut;

    /// <summary>The song's frame at a frame of the timeline; it stands still where the passage ended.</summary>
    public readonly long SourceAt(long frame) => Wrap(From + Math.Clamp(frame, Start, End) - Start);

    readonly long Wrap(long at) =>
        Loop.To <= Loop.From || at < Loop.To ? at : Loop.From + (at - Loop.From) % (Loop.To - Loop.From);

    public readonly void Mix(long first, Span<float> stereo)
    {
        if (Song == null) return;
        short[] samples = Song.Clip.Samples;
        long frame = Math.Max(first, Start), end = Math.Min(first + stereo.Length / 2, Silent);
        for (int i = (int)(frame - first) * 2; frame < end; frame++, i += 2)
        {
            long at = Wrap(From + frame - Start) * 2;
            if (at < 0 || at >= samples.Length) continue;
            float gain = 1f / 32768;
            if (frame - Start < FadeIn) gain *= (float)(frame - Start) / FadeIn;
            if (frame >= End) gain *= (float)(Silent - frame) / FadeOut;
            stereo[i] += samples[at] * gain;
            stereo[i + 1] += samples[at + 1] * gain;
        }
    }
}
