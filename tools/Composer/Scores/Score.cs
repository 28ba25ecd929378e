using Vantor.Sound;

namespace Composer.Scores;

public sealed record Instrument(string Name, string Kind, InstrumentSettings Settings);

/// <summary>A change of one track's loudness or filter across a section, from one value to another.</summary>
public sealed record Ramp(string Track, string What, double StartBeat, double EndBeat, double From, double To);

public sealed record Section(string Name, int StartBar, int Bars, Metre Metre, IReadOnlyList<string> Directives)
{
    public double StartBeat => StartBar * Metre.BeatsPerBar;
    public double EndBeat => StartBeat + Bars * Metre.BeatsPerBar;

    public bool Holds(Note note) => note.Start >= StartBeat - 0.01 && note.Start < EndBeat - 0.01;

    /// <summary>Returns the beat at which a bar of the section begins. Bars are counted from 0.</summary>
    public double BeatAt(int bar) => StartBeat + bar * Metre.BeatsPerBar;

    /// <summary>"up 2": this section sounds two semitones higher than written.</summary>
    public int Lift => Ask("up").LastOrDefault() is [var lift] ? ScoreReader.Whole(lift) : 0;

    /// <summary>The section's name without its number: "chorus" for "chorus2".</summary>
    public string Kind => Name.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9');

    /// <summary>Returns the words that follow each directive of that name: "fade lead gain -3 0" has four.</summary>
    public IEnumerable<string[]> Ask(string name) =>
        from line in Directives
        let words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries)
        where words[0] == name
        select words[1..];
}

/// <summary>A song as read from its score: its sections and instruments, and the notes of each.</summary>
public sealed class Score
{
    public required string Name { get; init; }
    public required double Tempo { get; init; }
    public required Metre Metre { get; init; }

    /// <summary>The song's level, from 1 for beginners to 5 for songs that hardly any player masters.</summary>
    public required int Level { get; init; }
    public required IReadOnlyList<Instrument> Instruments { get; init; }
    public required IReadOnlyDictionary<string, IReadOnlyList<Note>> Notes { get; init; }
    public required IReadOnlyList<(double Beat, Chord Chord)> Chords { get; init; }
    public required IReadOnlyList<Ramp> Ramps { get; init; }
    public required IReadOnlyList<Section> Sections { get; init; }
    public required Colour Colour { get; init; }
    public required IReadOnlyDictionary<string, double> Master { get; init; }

    /// <summary>The bars of charts that were written by hand, by difficulty. They replace the generated bars.</summary>
    public required IReadOnlyDictionary<string, string[]> HandCharts { get; init; }

    public double BeatsPerBar => Metre.BeatsPerBar;
    public int Bars => Sections[^1].StartBar + Sections[^1].Bars;
    public double SecondsPerBeat => 60 / Tempo;
    public int SampleAt(double beat) => (int)(beat * SecondsPerBeat * Synthesis.Stereo.Rate);

    /// <summary>
    /// Returns how full a section is arranged, from 0 for the song's calmest sections to 1 for its loudest: by the number of instruments,
    /// their loudness, and how much of the time they play.
    /// </summary>
    public double Energy(Section section)
    {
        const double SmallestRange = 4; // decibels
        double[] powers = [.. Sections.Select(Power)];
        return Math.Clamp(1 + (Power(section) - powers.Max()) / Math.Max(SmallestRange, powers.Max() - powers.Min()), 0, 1);
    }

    /// <summary>
    /// Returns the instrument that leads a section: the first one that charts follow, drums aside. Null if there is none.
    /// </summary>
    public string? GetLeader(Section section) => (section.Ask("play").LastOrDefault() ?? []).FirstOrDefault(
        name => name != "/" && !BarReader.DrumKinds.Split(' ').Contains(Instruments.Single(i => i.Name == name).Kind));

    public Note[] GetTune(Section section) => GetLeader(section) is { } name ? [.. Notes[name].Where(section.Holds)] : [];

    double Power(Section section)
    {
        var power = Instruments.Where(i => i.Kind is not "riser" and not "fall" and not "impact").Sum(instrument =>
        {
            var halves = Notes[instrument.Name].Where(section.Holds).SelectMany(
                n => Enumerable.Range((int)(n.Start / 2 + 0.01), 1 + (int)(n.Length / 2.01))).Distinct().Count();
            return Math.Pow(10, instrument.Settings["level", -24] / 10) * Math.Min(1, halves / ((section.EndBeat - section.StartBeat) / 2));
        });
        var faded = Ramps.Where(r => r is { Track: "all", What: "gain" } && r.StartBeat == section.StartBeat).Sum(r => (r.From + r.To) / 2);
        return 10 * Math.Log10(power + 1e-9) + faded;
    }

    /// <summary>The song's length, with time for the last bar to ring out.</summary>
    public double Seconds => Bars * BeatsPerBar * SecondsPerBeat + 2.5;
}
