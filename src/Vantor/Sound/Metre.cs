using System.Globalization;

namespace Vantor.Sound;

/// <summary>
/// How a song's bars are counted: "3/4", "6/8", "7/8". A beat is always a quarter, so a bar of seven eighths has three and a half. Its
/// pulses are the beats to which listeners nod.
/// </summary>
public sealed class Metre
{
    public static readonly Metre Common = new(4, 4);

    readonly double[] pulses;

    Metre(int count, int unit)
    {
        BeatsPerBar = count * 4.0 / unit;
        // Eighths go in threes where they can; else in twos, with a three at the end if one is left over.
        var group = unit == 4 ? 1
            : count % 3 == 0 ? 3
            : 2;
        pulses = [.. Enumerable.Range(0, count / group).Select(pulse => pulse * group * 4.0 / unit)];
    }

    public double BeatsPerBar { get; }

    /// <summary>The beats of a bar to which listeners nod, from 0.</summary>
    public IReadOnlyList<double> Pulses => pulses;

    /// <summary>The fewest whole beats that end with a bar: two bars of seven eighths make seven.</summary>
    public int WholeBeats => (int)(BeatsPerBar % 1 == 0 ? BeatsPerBar : 2 * BeatsPerBar);

    /// <summary>Reads a metre such as 7/8; null is 4/4.</summary>
    public static Metre Read(string? text)
    {
        if (text == null) return Common;
        if (text.Split('/') is [var count, "4" or "8"]
            && int.TryParse(count, NumberStyles.None, CultureInfo.InvariantCulture, out var number) && number is >= 2 and <= 15)
            return new(number, text[^1] - '0');
        throw new FormatException($"A metre is written as 3/4 or 7/8, not '{text}'");
    }

    /// <summary>How many pulses the song has had before this beat.</summary>
    public int PulsesBefore(double beat) => CountPulses(beat, false);

    /// <summary>How many pulses the song has had up to this beat, including one on the beat itself.</summary>
    public int PulsesUntil(double beat) => CountPulses(beat, true);

    int CountPulses(double beat, bool inclusive)
    {
        var bar = Math.Floor(beat / BeatsPerBar);
        var within = beat - bar * BeatsPerBar;
        var count = (int)bar * pulses.Length;
        foreach (var pulse in pulses)
            if (pulse < within || inclusive && pulse == within) count++;
        return count;
    }
}
