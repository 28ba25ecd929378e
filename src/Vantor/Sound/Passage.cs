namespace Vantor.Sound;

/// <summary>
/// A part of a song that is played without interruption, with its position on the output's timeline. Without a song, it is silence.
/// </summary>
struct Passage
{
    /// <summary>The length of a fade at a cut, in frames. It prevents a click, and is too short to be heard itself.</summary>
    public const int ShortFade = 240;

    /// <summary>
    /// The length of the fade at the start of a segment, in frames. Even <see cref="ShortFade"/> would soften a drum beat there.
    /// </summary>
    public const int OnsetFade = 24;

    public BankSong? Song;
    public long Start;
    public long End;
    public long From;
    public SongSegment Loop;
    public int FadeIn;
    public int FadeOut;

    public readonly long Silent => End == long.MaxValue ? End : End + FadeOut;

    /// <summary>
    /// Returns the frame of the song that is heard at a frame of the timeline. After the passage's end, the result doesn't change.
    /// </summary>
    public readonly long SourceAt(long frame) => Wrap(From + Math.Clamp(frame, Start, End) - Start);

    readonly bool Loops => Loop.To > Loop.From;

    readonly long Wrap(long at) => !Loops || at < Loop.To ? at : Loop.From + (at - Loop.From) % (Loop.To - Loop.From);

    /// <summary>Adds the passage's sound to a part of the output, which begins at the frame <paramref name="first"/>.</summary>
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
                // The sound from before the jump is faded out: otherwise, the loop would click.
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
