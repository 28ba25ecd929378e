using System.Globalization;

namespace Vantor.Sound;

/// <summary>
/// A song's metre: "3/4", "6/8" or "7/8", for example. A beat is always a quarter note, so a bar of 7/8 has three and a half beats. The
/// pulses are the moments at which listeners would nod.
/// </summary>
public sealed class Metre
{
    public static readonly Metre Common = new(4, 4);

    readonly double[] pulses;

    Metre(int count, int unit)
    {
        BeatsPerBar = count * 4.0 / unit;
        // Eighths are grouped in threes if possible. Otherwise, they are grouped in twos, with a group of three at the end if the number is
        // odd.
        var group = unit == 4 ? 1
            : count % 3 == 0 ? 3
            : 2;
        pulses = [.. Enumerable.Range(0, count / group).Select(pulse => pulse * group * 4.0 / unit)];
    }

    public double BeatsPerBar { get; }

    /// <summary>The pulses of a bar, in beats from the bar's start.</summary>
    public IReadOnlyList<double> Pulses => pulses;

    /// <summary>The smallest number of whole beats that fills whole bars: 7 for 7/8, which is two bars.</summary>
    public int WholeBeats => (int)(BeatsPerBar % 1 == 0 ? BeatsPerBar : 2 * BeatsPerBar);

    /// <summary>Reads a metre such as "7/8". If the text is null, the metre is 4/4.</summary>
    public static Metre Read(string? text)
    {
        if (text == null) return Common;
        if (text.Split('/') is [var count, "4" or "8"]
            && int.TryParse(count, NumberStyles.None, CultureInfo.InvariantCulture, out var number) && number is >= 2 and <= 15)
            return new(number, text[^1] - '0');
        throw new FormatException($"A metre is written as 3/4 or 7/8, not '{text}'");
    }

    /// <summary>Returns the number of pulses from the song's start up to this beat, without a pulse on the beat itself.</summary>
    public int PulsesBefore(double beat) => CountPulses(beat, false);

    /// <summary>Returns the number of pulses from the song's start up to this beat, including a pulse on the beat itself.</summary>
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
