using Composer.Charts;
using Composer.Mixing;
using Composer.Pictures;
using Composer.Scores;
using Composer.Synthesis;
using Kestrine.Rules.Authoring;

namespace Composer;

/// <summary>The program's commands. Most of them work on one song's folder.</summary>
public static class ComposerCommands
{
    const double HighestPeak = -0.7; // decibels
    // The quality levels of oggenc. Songs are long, so a low level saves much; sounds are short, and a low level would blur their sharp
    // edges.
    const int SongQuality = 3, SoundQuality = 5;

    static readonly SongSimilarity similarity = new();

    public static void Render(string folder)
    {
        var score = Read(folder);
        SongSheet.Check(folder, score);
        var master = new Mixer(score).Mix();
        Directory.CreateDirectory("out");
        string wave = Path.Combine("out", score.Name + ".wav"), song = Path.Combine(folder, "song.ogg");

        for (var ceiling = Mastering.Ceiling; ; )
        {
            WaveFile.Write(wave, master);
            Encode(wave, song, SongQuality);
            // Encoding makes peaks higher, in some songs above the limit.
            var over = 20 * Math.Log10(Limiter.Peak(Hear(folder))) - HighestPeak;
            if (over <= 0) break;
            ceiling *= Math.Pow(10, -(over + 0.2) / 20);
            Limiter.Apply(master, ceiling);
        }

        Console.WriteLine($"{score.Name}: {master.Length / (double)Stereo.Rate:0.0} s, {Loudness.Measure(master):0.0} LUFS");
    }

    /// <summary>
    /// Renders the game's short sounds: each section of their score becomes a file. If names are given, renders only these.
    /// </summary>
    public static void Sounds(string[] names)
    {
        var folder = Path.Combine("content", "sounds");
        Directory.CreateDirectory("out");
        foreach (var piece in ScoreReader.ReadPieces(Path.Combine(folder, "score.txt"), names))
        {
            var effect = new Mixer(piece).MixEffect();
            var wave = Path.Combine("out", "sound-" + piece.Name + ".wav");
            WaveFile.Write(wave, effect);
            Encode(wave, Path.Combine(folder, piece.Name + ".ogg"), SoundQuality);
            Console.WriteLine($"{piece.Name}: {effect.Length / (double)Stereo.Rate:0.00} s");
        }
    }

    public static void Chart(string folder)
    {
        var score = Read(folder);
        SongSheet.Check(folder, score);
        foreach (var gap in Proofreader.FindGaps(score)) Console.WriteLine($"{Path.Combine(folder, "score.txt")}: {gap}");

        foreach ((var difficulty, var chart) in Charts(folder, score))
        {
            var track = NoteTrack.Write(score, difficulty, chart);
            File.WriteAllText(Path.Combine(folder, difficulty.Name + ".chart"), track);

            var result = new MidiBuildResult();
            var built = new CreateBeatmapFromMidi(ImpactRule.Stage).Create(track, result);
            foreach (var fault in (result.Errors ?? []).Concat(PlayableChart.GetFaults(built.Interactions, built.Tempo)))
                Console.WriteLine($"{score.Name} {difficulty.Name}: {fault}");

            int held = chart.Count(n => n.IsHold), swiped = chart.Count(n => n.Flick != Flick.None),
                turning = chart.Count(n => n.Path != null);
            Console.WriteLine(
                $"{score.Name} {difficulty.Name}: {chart.Count} notes, {held} held, {turning} of them across lanes, {swiped} swiped");
        }
    }

    public static void Picture(string folder)
    {
        var score = Read(folder);
        var sound = Hear(folder);
        SongPicture.Draw(score, sound, [.. Charts(folder, score).Select(chart => chart.Notes)], Path.Combine("out", score.Name + ".png"));
        FormPicture.Draw(score, SoundProfile.OfBars(score, sound), Path.Combine("out", score.Name + "-form.png"));
    }

    /// <summary>Prints the table of figures that stands in the songs' README.</summary>
    public static void Criticise(string folder)
    {
        var song = SongSheet.Read(folder);
        // Only the calibration's metronome has this attribute. Its figures would mean nothing.
        if (song.Attribute("availability") != null) return;
        var score = Read(folder);
        Console.WriteLine(new Critic(score, Hear(folder), song, [.. Charts(folder, score)]).Review());
    }

    /// <summary>Prints a line of figures by which songs can be compared.</summary>
    public static void Compare(string folder)
    {
        if (SongSheet.Read(folder).Attribute("availability") != null) return;
        var score = Read(folder);
        var comparison = new Comparison(score, Hear(folder), [.. Charts(folder, score)]);
        Console.WriteLine(comparison.Line);
        similarity.Add(score, comparison.Octaves, comparison.Sixths);
    }

    /// <summary>Prints the figures that need several songs: how alike they are.</summary>
    public static void CompareAll()
    {
        const int Closest = 6;
        var pairs = similarity.Measure();
        if (pairs.Count == 0) return;
        Console.WriteLine(
            FormattableString.Invariant($"\nThe same sixth differs by {similarity.MeasureClimbs():0.0} dB from song to song. Closest:"));
        foreach (var (a, b, distance) in pairs.Take(Closest))
            Console.WriteLine(FormattableString.Invariant($"- {a} and {b}, {distance:0.00}"));
        var beat = similarity.FindCommonestBeat();
        Console.WriteLine($"\n{beat.Count} choruses have the same kick and snare, and 7 are enough: {string.Join(", ", beat)}");
    }

    /// <summary>Returns the charts that song.xml names.</summary>
    static IEnumerable<(Difficulty Difficulty, List<ChartNote> Notes)> Charts(string folder, Score score)
    {
        string[] wanted = [.. SongSheet.Read(folder).Elements("Chart")
            .Select(c => Path.GetFileNameWithoutExtension((string)c.Attribute("file")!))];
        return Difficulty.All.Where(d => wanted.Contains(d.Name)).Select(d => (d, new ChartRule(score, d).Write()));
    }

    /// <summary>
    /// Prints what a listener would notice: wrong notes, and for each section its loudness, its tone colour, and how much quieter it is on
    /// a single speaker.
    /// </summary>
    public static void Proofread(string folder)
    {
        var score = Read(folder);
        foreach (var doubt in Proofreader.Read(score)) Console.WriteLine(doubt);
        var sound = Hear(folder);
        foreach (var section in score.Sections)
        {
            var part = sound.Cut(score.SampleAt(section.StartBeat), score.SampleAt(section.EndBeat));
            double loudness = Loudness.Measure(part), lost = loudness - Loudness.Measure(part.Mono());
            var octaves = Spectrum.Octaves(part);
            var balance = string.Join(' ', octaves.Select(level => $"{level - octaves[4],4:0}"));
            Console.WriteLine($"{section.Name,-9} {loudness,6:0.0} LUFS, {lost:0.0} less in mono, octaves from 22 Hz: {balance}");
        }
    }

    public static void Time(string folder)
    {
        foreach (var line in Timing.Measure(Read(folder))) Console.WriteLine(line);
    }

    /// <summary>
    /// Reads the encoded song, since that is what players hear. Encoding changes the sound a little: peaks, for example.
    /// </summary>
    static Stereo Hear(string folder)
    {
        Directory.CreateDirectory("out");
        var decoded = Path.Combine("out", $"{Path.GetFileName(folder)}-{Environment.ProcessId}.wav");
        SoundTool.Decode(Path.Combine(folder, "song.ogg"), decoded);
        var sound = WaveFile.Read(decoded);
        File.Delete(decoded);
        return sound;
    }

    static Score Read(string folder) => ScoreReader.Read(Path.Combine(folder, "score.txt"));

    static void Encode(string wave, string ogg, int quality)
    {
        // Encodes to another file first, so that a build at this moment finds the old file or the new one, but never half a file.
        var whole = Path.ChangeExtension(wave, ".ogg");
        SoundTool.Encode(wave, whole, quality);
        File.Move(whole, ogg, overwrite: true);
    }
}
