namespace Composer.Scores;

/// <summary>One sounding note. Times are in beats, the pitch is a MIDI number and may be fractional.</summary>
public readonly record struct Note(double Start, double Length, double Pitch, float Velocity, double SlideFrom = 0)
{
    /// <summary>
    /// The syllables to sing in this note's section, such as "up,li,to". Null if the singer's usual syllables are sung there.
    /// </summary>
    public string? Words { get; init; }

    public double End => Start + Length;

    public Note Up(double semitones) =>
        this with { Pitch = Pitch + semitones, SlideFrom = SlideFrom > 0 ? SlideFrom + semitones : 0 };
}
