using Composer.Scores;

namespace Composer.Synthesis;

/// <summary>Drums and effects made of noise and falling sines.</summary>
public sealed class Drum : IPlayer
{
    readonly string kind;
    readonly double basePitch, baseDecay, tone, snap;

    public Drum(Instrument instrument)
    {
        var s = instrument.Settings;
        kind = instrument.Kind;
        (double usualPitch, var usualDecay) = kind switch
        {
            "kick" => (48, 0.32),
            "snare" => (185, 0.16),
            "clap" => (1500, 0.16),
            "hat" => (8000, 0.04),
            "tom" => (110, 0.28),
            "rim" => (1700, 0.03),
            "shaker" => (6500, 0.05),
            "snap" => (2300, 0.07),
            "crash" => (5000, 1.1),
            _ => (50, 1.2),
        };

        basePitch = s["pitch", usualPitch];
        baseDecay = s["decay", usualDecay];
        tone = s["tone", 0.5];
        snap = s["snap", 0.5];
    }

    public Stereo Play(IReadOnlyList<Note> notes, double secondsPerBeat, int samples)
    {
        var sound = new Stereo(samples);
        var fill = 0;
        for (var i = 0; i < notes.Count; i++)
        {
            var note = notes[i];
            var start = (int)Math.Round(note.Start * secondsPerBeat * Stereo.Rate);

            // In a fill, each stroke is on a deeper tom.
            fill = kind == "tom" && i > 0 && note.Start - notes[i - 1].Start < 1.01 ? Math.Min(fill + 1, 5) : 0;
            // Strokes after the first vary a little. The kick's don't, since the other instruments rely on them.
            var chance = kind == "kick" || i == 0 ? 0 : new Noise((uint)i + 11).Next();

            Play(
                note.Velocity, basePitch * Math.Pow(0.89, fill) * (1 + 0.02 * chance), baseDecay * (1 + 0.12 * chance),
                note.Length * secondsPerBeat, sound, start, (uint)(i % 5) + 3);
        }
        return sound;
    }

    void Play(float velocity, double pitch, double decay, double held, Stereo sound, int start, uint seed)
    {
        var swells = kind is "riser" or "fall";
        var seconds = swells ? held + 0.05 : decay * 5 + 0.05;
        var length = Math.Min((int)(seconds * Stereo.Rate), sound.Length - start);
        Noise left = new(seed), right = new(seed + 100);
        Filter a = default, b = default, c = default, d = default;
        double level = Math.Pow(velocity, 1.5), phase = 0, second = 0, ring = 0;

        a.Set(pitch, 1.2);
        b.Set(pitch, 1.2);
        switch (kind)
        {
            case "snare": a.Set(1400, 0.7); b.Set(1400, 0.7); break;
            case "hat" or "crash": a.Set(pitch, 0.8); b.Set(pitch, 0.8); break;
            case "impact": a.Set(700, 0.7); b.Set(700, 0.7); break;
        }

        for (var i = 0; i < length; i++)
        {
            double time = (double)i / Stereo.Rate, l, r;
            switch (kind)
            {
                case "kick":
                    // The fast fall of the pitch is the sound of the beater, the slow one that of the skin.
                    phase += (pitch + pitch * 5.5 * snap * Math.Exp(-time * 95) + pitch * 1.6 * Math.Exp(-time * 26)) / Stereo.Rate;
                    l = Math.Tanh(1.7 * Math.Sin(Math.Tau * phase) * Math.Exp(-Math.Pow(time / decay, 1.5) * 1.6)) * 0.95
                        + snap * 0.35 * left.Next() * Math.Exp(-time * 700);
                    l *= Math.Min(1, time * 3000);
                    r = l;
                    break;
                case "snare":
                    phase += pitch * (1 + 0.7 * Math.Exp(-time * 60)) / Stereo.Rate;
                    second += pitch * 1.78 * (1 + 0.4 * Math.Exp(-time * 60)) / Stereo.Rate;
                    var low = Math.Sin(Math.Tau * phase) * Math.Exp(-time * 17);
                    var high = Math.Sin(Math.Tau * second) * Math.Exp(-time * 28);
                    var skin = tone * 1.3 * (low + 0.5 * high);
                    var wires = (0.75 * Math.Exp(-time / decay * 2.2) + snap * Math.Exp(-time * 160)) * 0.75;
                    var shared = left.Next();
                    l = Math.Tanh(skin + wires * a.HighPass(0.75 * shared + 0.25 * right.Next()));
                    r = Math.Tanh(skin + wires * b.HighPass(0.75 * shared - 0.25 * right.Next()));
                    break;
                case "clap" or "snap":
                    var bursts = kind == "snap" ? 0.008 : 0.011;
                    var hands = time < 3 * bursts ? Math.Exp(-(time % bursts) * 260) : Math.Exp(-(time - 3 * bursts) / decay * 3.2);
                    var palm = left.Next();
                    l = 1.9 * hands * a.BandPass(palm + 0.35 * right.Next());
                    r = 1.9 * hands * b.BandPass(palm - 0.35 * right.Next());
                    break;
                case "hat" or "crash":
                    ring += 1.0 / Stereo.Rate;
                    double metal = 0;
                    foreach (var part in (ReadOnlySpan<double>)[205.3, 304.4, 369.6, 522.7, 540.0, 800.0])
                        metal += ring * part * (pitch / 4600) % 1 < 0.5 ? 1 : -1;
                    metal *= 0.2 * tone;
                    var fade = Math.Exp(-time / decay * 2) + (kind == "crash" ? 0.4 * Math.Exp(-time * 30) : 0);
                    l = 0.8 * fade * a.HighPass(metal + 0.6 * left.Next());
                    r = 0.8 * fade * b.HighPass(metal + 0.6 * (kind == "crash" ? right.Next() : left.Next()));
                    break;
                case "tom":
                    phase += pitch * (1 + 0.9 * Math.Exp(-time * 22)) / Stereo.Rate;
                    l = Math.Tanh(1.4 * Math.Sin(Math.Tau * phase) * Math.Exp(-time / decay * 2.4))
                        + 0.15 * left.Next() * Math.Exp(-time * 300);
                    r = l;
                    break;
                case "rim":
                    phase += pitch / Stereo.Rate;
                    second += pitch * 0.31 / Stereo.Rate;
                    l = (Math.Sin(Math.Tau * phase) + 0.8 * Math.Sin(Math.Tau * second)) * Math.Exp(-time / decay * 3)
                        + 0.3 * left.Next() * Math.Exp(-time * 900);
                    r = l;
                    break;
                case "shaker":
                    var sway = Math.Min(1, time / 0.012) * Math.Exp(-Math.Max(0, time - 0.012) / decay * 2);
                    l = 1.2 * sway * a.BandPass(left.Next());
                    r = l;
                    break;
                case "riser" or "fall":
                    double along = Math.Min(1, time / held), up = kind == "riser" ? along : 1 - along;
                    if (i % 32 == 0)
                    {
                        a.Set(250 * Math.Pow(40, up), 1.6);
                        b.Set(270 * Math.Pow(40, up), 1.6);
                        c.Set(200 + 300 * up, 0.7);
                        d.Set(200 + 300 * up, 0.7);
                    }
                    var swell = (kind == "riser" ? Math.Pow(up, 1.8) : Math.Pow(up, 1.3)) * Math.Clamp((held - time) * 200, 0, 1);
                    l = swell * c.HighPass(a.BandPass(left.Next()));
                    r = swell * d.HighPass(b.BandPass(right.Next()));
                    break;
                default: // impact
                    phase += pitch * (1 + 1.2 * Math.Exp(-time * 12)) / Stereo.Rate;
                    var boom = 0.9 * Math.Sin(Math.Tau * phase) * Math.Exp(-time / decay * 2.2);
                    var dust = 0.5 * Math.Exp(-time / decay * 3);
                    l = Math.Tanh(boom + dust * a.LowPass(left.Next()));
                    r = Math.Tanh(boom + dust * b.LowPass(right.Next()));
                    break;
            }

            sound.Left[start + i] += (float)(0.7 * level * l);
            sound.Right[start + i] += (float)(0.7 * level * r);
        }
    }
}
