using Composer.Charts;
using Composer.Scores;
using Composer.Synthesis;

namespace Composer.Mixing;

/// <summary>Renders the part of every instrument, and mixes them.</summary>
public sealed class Mixer(Score score)
{
    sealed record Channel(Stereo Sound, double Reverb, double Echo);

    public Stereo Mix()
    {
        var mix = Sum();
        Grow(mix);
        return Mastering.Finish(
            mix, score.Colour, Master("tone", 0.75), Master("air", 0), Master("width", -7.5), Master("loudness", Mastering.Target));
    }

    /// <summary>Mixes a short effect: as loud as the other effects, and without silence at its end.</summary>
    public Stereo MixEffect() => Mastering.FinishEffect(Sum(), Master("air", 0));

    Stereo Sum()
    {
        var samples = (int)(score.Seconds * Stereo.Rate);
        var pump = Pump(samples);
        var mix = new Stereo(samples);
        Stereo toReverb = new(samples), toEcho = new(samples);

        // Adds up the channels in the score's order: otherwise, rounding would make each rendering a little different.
        var channels = score.Instruments.Where(i => score.Notes[i.Name].Count > 0)
            .AsParallel().AsOrdered().WithDegreeOfParallelism(3).WithMergeOptions(ParallelMergeOptions.NotBuffered)
            .Select(instrument => Play(instrument, samples, pump));
        foreach (var channel in channels)
        {
            mix.Add(channel.Sound, 1);
            if (channel.Reverb > 0) toReverb.Add(channel.Sound, (float)channel.Reverb);
            if (channel.Echo > 0) toEcho.Add(channel.Sound, (float)channel.Echo);
        }

        var echoes = new Echo(Master("echo", 0.75) * score.SecondsPerBeat, Master("feedback", 0.42)).Play(toEcho);
        mix.Add(echoes, 1);
        toReverb.Add(echoes, 0.3f);

        var hall = new Reverb(Master("reverb", 1.9), Master("darkness", 0.35)).Play(toReverb);
        Thin(hall, 220);
        mix.Add(hall, 1);
        return mix;
    }

    /// <summary>
    /// Makes the song louder with each chorus, so that the last one is its peak. "master climb" is the whole difference in decibels: 0 for
    /// dance music, and more for a song that grows slowly. The compressor reduces it a little.
    /// </summary>
    void Grow(Stereo mix)
    {
        var climb = -Master("climb", 2.6);
        Section[] peaks = [.. score.Sections.Where(ImpactRule.IsPeak)];
        double from = 0;
        for (var i = 0; i + 1 < peaks.Length; i++)
        {
            var gain = climb * (peaks.Length - 1 - i) / (peaks.Length - 1);
            Follow(new Ramp("all", "gain", from, peaks[i].EndBeat, gain, gain), mix);
            from = peaks[i].EndBeat;
        }
    }

    /// <summary>
    /// The settings of the whole mix that a score may change, with their limits. An echo that feeds more back than it gets would never end,
    /// for example.
    /// </summary>
    public static readonly IReadOnlyDictionary<string, (double Least, double Most)> MasterLimits = new Dictionary<string, (double, double)>
    {
        ["climb"] = (0, 12), ["tone"] = (0, 1), ["air"] = (-12, 12), ["width"] = (-20, -6), ["loudness"] = (-30, -8), ["echo"] = (0.1, 8),
        ["feedback"] = (0, 0.9), ["reverb"] = (0.1, 10), ["darkness"] = (0, 1),
    };

    public static readonly (double Least, double Most) LimitsOfNotes = (0, 127);

    /// <summary>Limits of the instruments' settings, which reveal mistakes: level=20 should be -20, and gate=85 should be 0.85.</summary>
    static readonly Dictionary<string, (double Least, double Most)> limits = new()
    {
        ["level"] = (-60, 0), ["pan"] = (-1, 1), ["duck"] = (0, 1), ["drive"] = (0, 5), ["chorus"] = (0, 1), ["reverb"] = (0, 1),
        ["echo"] = (0, 1), ["gate"] = (0.05, 1), ["program"] = (0, 127), ["key"] = (0, 127), ["octave"] = (-4, 4), ["late"] = (-100, 100),
        // These are divisors: at 0 there would be no sound, and no number for its loudness.
        ["decay"] = (0.001, 60), ["fdecay"] = (0.001, 60), ["fmdecay"] = (0.001, 60), ["wobblebeats"] = (0.01, 64), ["glide"] = (0.001, 60),
        ["voices"] = (1, 32), ["centre"] = LimitsOfNotes, ["low"] = LimitsOfNotes,
    };

    double Master(string name, double otherwise) => score.Master.GetValueOrDefault(name, otherwise);

    /// <summary>All kinds of instruments that there are.</summary>
    public static IEnumerable<string> Kinds => [.. Synth.Kinds, "sung", "gm", .. BarReader.DrumKinds.Split(' ')];

    /// <summary>Checks that all settings of an instrument are known, and have valid values.</summary>
    public static void Check(Instrument instrument)
    {
        CreatePlayer(instrument);
        var s = instrument.Settings;
        foreach (var name in (string[])["level", "pan", "duck", "drive", "chorus", "thin", "dull", "reverb", "echo", "centre", "low",
            "octave", "late", "key"]) _ = s[name, 0];
        if (s.Text("accent", "9") is not { Length: > 0 } accent || !accent.All(char.IsAsciiDigit))
            throw new FormatException($"{instrument.Name}'s accent is a row of digits, as in accent=9474");
        s.RejectUnknown(instrument.Name);
        foreach (var (name, range) in limits) ScoreReader.Within($"{instrument.Name}'s {name}", s[name, range.Least], range);
    }

    public static IPlayer CreatePlayer(Instrument instrument) => instrument.Kind switch
    {
        "gm" or "drum" => new LatencyCompensated(new Sampled(instrument)),
        "sung" => new LatencyCompensated(new Singer(instrument)),
        _ when BarReader.DrumKinds.Split(' ').Contains(instrument.Kind) => new Drum(instrument),
        _ => new Synth(instrument),
    };

    Channel Play(Instrument instrument, int samples, float[] pump)
    {
        var player = CreatePlayer(instrument);
        var s = instrument.Settings;
        double level = s["level", -24], pan = s["pan", 0], duck = s["duck", 0], drive = s["drive", 0], chorus = s["chorus", 0];
        double thin = s["thin", 25], dull = s["dull", 20000];
        var channel = new Channel(player.Play(Groove.Play(score, instrument), score.SecondsPerBeat, samples), s["reverb", 0], s["echo", 0]);

        var sound = channel.Sound;
        if (drive > 0) Drive(sound, drive);
        if (thin > 25) Thin(sound, thin);
        if (dull < 20000) Dull(sound, dull);
        if (chorus > 0) Chorus.Apply(sound, chorus);
        // An instrument's level sets its loudness, so the balance stays the same when the instrument's sound is changed.
        var gain = Math.Pow(10, (level - Loudness.Measure(sound)) / 20);
        FollowRamps(instrument.Name, sound);
        double left = Math.Min(1, 1 - pan) * gain, right = Math.Min(1, 1 + pan) * gain;
        for (var i = 0; i < samples; i++)
        {
            var room = 1 - duck * pump[i];
            sound.Left[i] *= (float)(left * room);
            sound.Right[i] *= (float)(right * room);
        }
        return channel;
    }

    /// <summary>
    /// Returns how strongly other instruments are turned down for the kick drum at each moment: fully at each stroke, and not at all just
    /// before the next.
    /// </summary>
    float[] Pump(int samples)
    {
        var pump = new float[samples];
        var seconds = Math.Min(0.34, score.SecondsPerBeat * 0.72);
        foreach (var kick in score.Notes.GetValueOrDefault("kick") ?? [])
        {
            var start = score.SampleAt(kick.Start);
            for (var i = 0; i < seconds * Stereo.Rate && start + i < samples; i++)
            {
                var along = i / (seconds * Stereo.Rate);
                var shape = Math.Min(1, i / 120.0) * (0.5 + 0.5 * Math.Cos(Math.PI * Math.Pow(along, 0.8)));
                pump[start + i] = Math.Max(pump[start + i], (float)shape);
            }
        }
        return pump;
    }

    void FollowRamps(string track, Stereo sound)
    {
        foreach (var ramp in score.Ramps.Where(r => r.Track == track || r.Track == "all" && track is not "riser" and not "impact"))
            Follow(ramp, sound);
    }

    void Follow(Ramp ramp, Stereo sound)
    {
        const double Edge = 0.01 * Stereo.Rate; // fades in and out within 10 ms, to avoid clicks
        int start = score.SampleAt(ramp.StartBeat), end = Math.Min(score.SampleAt(ramp.EndBeat), sound.Length);
        Filter left = default, right = default;

        for (var i = start; i < end; i++)
        {
            double along = (double)(i - start) / (end - start), part = Math.Min(1, Math.Min(i - start, end - i) / Edge);
            double l = sound.Left[i], r = sound.Right[i], gain = 1;
            if (ramp.What == "gain") gain = Math.Pow(10, (ramp.From + along * (ramp.To - ramp.From)) / 20);
            else if ((i - start) % 16 == 0)
            {
                var edge = ramp.From * Math.Pow(ramp.To / ramp.From, along);
                left.Set(edge, 0.9);
                right.Set(edge, 0.9);
            }

            (var newLeft, var newRight) = ramp.What switch
            {
                "gain" => (l * gain, r * gain),
                "thin" => (left.HighPass(l), right.HighPass(r)),
                "filter" => (left.LowPass(l), right.LowPass(r)),
                _ => throw new FormatException($"Nothing can fade its {ramp.What}"),
            };

            sound.Left[i] = (float)(l + part * (newLeft - l));
            sound.Right[i] = (float)(r + part * (newRight - r));
        }
    }

    static void Drive(Stereo sound, double amount)
    {
        double push = 1 + 9 * amount, keep = 1 / Math.Pow(push, 0.7);
        for (var i = 0; i < sound.Length; i++)
        {
            sound.Left[i] = (float)(Math.Tanh(sound.Left[i] * push) * keep);
            sound.Right[i] = (float)(Math.Tanh(sound.Right[i] * push) * keep);
        }
    }

    static void Thin(Stereo sound, double from) => Pass(sound, from, high: true);
    static void Dull(Stereo sound, double from) => Pass(sound, from, high: false);

    static void Pass(Stereo sound, double edge, bool high)
    {
        Filter left = default, right = default;
        left.Set(edge, 0.7);
        right.Set(edge, 0.7);
        for (var i = 0; i < sound.Length; i++)
        {
            sound.Left[i] = (float)(high ? left.HighPass(sound.Left[i]) : left.LowPass(sound.Left[i]));
            sound.Right[i] = (float)(high ? right.HighPass(sound.Right[i]) : right.LowPass(sound.Right[i]));
        }
    }
}
