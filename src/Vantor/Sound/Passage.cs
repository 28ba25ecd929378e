namespace Vantor.Sound;

/// <summary>One uninterrupted stretch of a song on the output's timeline. Without a song it is silence that counts time.</summary>
struct Passage
{
    /// <summary>Long enough that a cut doesn't click, too short to hear.</summary>
    public const int ShortFade = 240;

    /// <summary>Used where a segment begins: even the short fade would take the edge off a first stroke.</summary>
    public const int OnsetFade = 24;

    public BankSong? Song;
    public long Start;
    public long End;
    public long From;
    public SongSegment Loop;
    public int FadeIn;
    public int FadeOut;

    public readonly long Silent => End == long.MaxValue ? End : End + FadeOut;

    /// <summary>The song's frame at a frame of the timeline; it stands still where the passage ended.</summary>
    public readonly long SourceAt(long frame) => Wrap(From + Math.Clamp(frame, Start, End) - Start);

    readonly bool Loops => Loop.To > Loop.From;

    readonly long Wrap(long at) => !Loops || at < Loop.To ? at : Loop.From + (at - Loop.From) % (Loop.To - Loop.From);

    /// <summary>Adds the passage to a part of the timeline.</summary>
    public readonly void Mix(long first, Span<float> stereo)
    {
        if (Song == null) return;

        var music = Song.Music;
        long frame = Math.Max(first, Start), end = Math.Min(first + stereo.Length / 2, Silent);
        for (var i = (int)(frame - first) * 2; frame < end; frame++, i += 2)
        {
            long run = From + frame - Start, at = Wrap(run), sinceSeam = at - Loop.From;
            var gain = 1f / 32768;
            if (frame - Start < FadeIn) gain *= (float)(frame - Start) / FadeIn;
            if (frame >= End) gain *= (float)(Silent - frame) / FadeOut;

            if (Loops && run >= Loop.To && sinceSeam < ShortFade)
            {
                // What sounded before the jump rings out, or the loop would click.
                Add(music, Loop.To + sinceSeam, gain * (ShortFade - sinceSeam) / ShortFade, stereo[i..]);
                gain *= Math.Min(1, (float)sinceSeam / OnsetFade);
            }
            Add(music, at, gain, stereo[i..]);
        }
    }

    static void Add(Music music, long frame, float gain, Span<float> stereo)
    {
        if (frame < 0 || frame >= music.Frames) return;
        var (left, right) = music[frame];
        stereo[0] += left * gain;
        stereo[1] += right * gain;
    }
}
