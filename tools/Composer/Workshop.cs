using System.Diagnostics;
using Composer.Charts;
using Composer.Mixing;
using Composer.Pictures;
using Composer.Scores;
using Composer.Synthesis;
using Kestrine.Rules.Authoring;

namespace Composer;

/// <summary>What the commands do. Each works on one song's folder.</summary>
public static class Workshop
{
    public static void Render(string folder)
    {
        Score score = Read(folder);
        Stereo master = new Mixer(score).Mix();
        Directory.CreateDirectory("out");
        string wave = Path.Combine("out", score.Name + ".wav");
        WaveFile.Write(wave, master);
        Encode(wave, Path.Combine(folder, "song.ogg"));
        Console.WriteLine($"{score.Name}: {master.Length / (double)Stereo.Rate:0.0} s, {Loudness.Measure(master):0.0} LUFS");
    }

    /// <summary>Every section of the score of sounds becomes a file.</summary>
    public static void Sounds()
    {
        string folder = Path.Combine("content", "sounds");
        Directory.CreateDirectory("out");
        foreach (Score piece in ScoreReader.ReadPieces(Path.Combine(folder, "score.txt")))
        {
            Stereo effect = new Mixer(piece).MixEffect();
            string wave = Path.Combine("out", "sound-" + piece.Name + ".wav");
            WaveFile.Write(wave, effect);
            Encode(wave, Path.Combine(folder, piece.Name + ".ogg"));
            Console.WriteLine($"{piece.Name}: {effect.Length / (double)Stereo.Rate:0.00} s");
        }
    }

    public static void Chart(string folder)
    {
        Score score = Read(folder);
        foreach (Difficulty difficulty in Difficulty.All)
        {
            List<ChartNote> chart = new ChartRule(score, difficulty).Write();
            string track = NoteTrack.Write(score, difficulty, chart);
            File.WriteAllText(Path.Combine(folder, difficulty.Name + ".chart"), track);
            var result = new MidiBuildResult();
            BeatmapBuilderData built = new CreateBeatmapFromMidi().Create(track, result);
            foreach (string fault in (result.Errors ?? []).Concat(PlayableChart.GetFaults(built.Interactions, built.Tempo)))
                Console.WriteLine($"{score.Name} {difficulty.Name}: {fault}");
            Console.WriteLine($"{score.Name} {difficulty.Name}: {chart.Count} notes, {chart.Count(n => n.IsHold)} held, {chart.Count(n => n.Flick != Flick.None)} swiped");
        }
    }

    public static void Picture(string folder)
    {
        Score score = Read(folder);
        Stereo sound = WaveFile.Read(Path.Combine("out", score.Name + ".wav"));
        SongPicture.Draw(score, sound, [.. Difficulty.All.Select(d => (d.Name, new ChartRule(score, d).Write()))], Path.Combine("out", score.Name + ".png"));
    }

    /// <summary>What a listener would notice, in numbers: wrong notes, dynamics, the balance of low and high, and what one speaker loses.</summary>
    public static void Proofread(string folder)
    {
        Score score = Read(folder);
        foreach (string doubt in Proofreader.Read(score)) Console.WriteLine(doubt);
        Stereo sound = WaveFile.Read(Path.Combine("out", score.Name + ".wav"));
        foreach (Section section in score.Sections)
        {
            int start = (int)(section.StartBar * 4 * score.SecondsPerBeat * Stereo.Rate), end = (int)((section.StartBar + section.Bars) * 4 * score.SecondsPerBeat * Stereo.Rate);
            Stereo part = new(end - start), mono = new(end - start);
            for (int i = 0; i < part.Length; i++)
            {
                part.Left[i] = sound.Left[start + i];
                part.Right[i] = sound.Right[start + i];
                mono.Left[i] = mono.Right[i] = 0.5f * (part.Left[i] + part.Right[i]);
            }
            double[] bands = Octaves(part);
            Console.WriteLine($"{section.Name,-9} {Loudness.Measure(part),6:0.0} LUFS, mono {Loudness.Measure(mono) - Loudness.Measure(part),5:0.0}, octaves from 45 Hz: {string.Join(' ', bands.Select(b => $"{b - bands[4],4:0}"))}");
        }
    }

    private static double[] Octaves(Stereo sound)
    {
        double[] edges = [.. Enumerable.Range(0, 10).Select(i => 44.2 * Math.Pow(2, i))], power = new double[9];
        for (int at = 2048; at < sound.Length; at += 4096)
        {
            double[] bands = Spectrum.Bands(sound, at, edges);
            for (int b = 0; b < 9; b++) power[b] += Math.Pow(10, bands[b] / 10);
        }
        return [.. power.Select(p => 10 * Math.Log10(p))];
    }

    private static Score Read(string folder) => ScoreReader.Read(Path.Combine(folder, "score.txt"));

    /// <summary>A fixed serial number keeps the file the same at every rendering.</summary>
    private static void Encode(string wave, string ogg)
    {
        using Process process = Process.Start("oggenc", ["-Q", "-q", "5", "--serial", "1", "-o", ogg, wave]);
        process.WaitForExit();
        if (process.ExitCode != 0) throw new InvalidOperationException($"oggenc failed for {wave}");
    }
}
