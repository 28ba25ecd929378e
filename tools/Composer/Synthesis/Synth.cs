/*
 * Renders each note on its own and adds it to a shared sound, so notes may overlap freely. The
 * constructor reads the settings once, and nothing in a note's state outlives the note. Within a
 * note, pitch and filters are set every ControlRate samples; each sample then passes from the
 * oscillators through additions such as sub and breath, two low-pass filters in a row and the
 * optional mouth to the loudness envelope.
 */
using Composer.Scores;

namespace Composer.Synthesis;

/// <summary>
/// A synthesiser for melodies. It has several detuned oscillators, or a pair for frequency modulation, and a filter with its own envelope.
/// The resonances of a singing mouth can be added.
/// </summary>
public sealed class Synth : IPlayer
{
    const int ControlRate = 16; // samples between two settings of the filter

    public static readonly string[] Kinds = ["saw", "pulse", "tri", "sine", "organ", "fm"];

    /// <summary>
    /// In that case voices, detune, spread and width have no effect on the tone.
    /// </summary>
    readonly Wave? wave; // null for frequency modulation
    readonly int voices;
    readonly double detune, spread, width, sub, breath, fifth;
    readonly double ratio, index, indexDecay, indexSustain, tine;
    readonly Envelope loudness, brightness;
    readonly double cutoff, sweep, resonance, tracking, touch;
    readonly double vibrato, vibratoRate, vibratoDelay, glide, wobble, wobbleBeats, gate;
    /// <summary>
    /// Empty without a known vowel, which skips the mouth stage altogether.
    /// </summary>
    readonly (double Frequency, double Level)[] mouth;

    public Synth(Instrument instrument)
    {
        var s = instrument.Settings;
        wave = instrument.Kind switch
        {
            "saw" => Wave.Saw,
            "pulse" => Wave.Pulse,
            "tri" => Wave.Triangle,
            "sine" => Wave.Sine,
            "organ" => Wave.Organ,
            "fm" => null,
            _ => throw new FormatException($"No such instrument: {instrument.Kind}"),
        };

        voices = (int)s["voices", 1];
        detune = s["detune", 14];
        spread = s["spread", 0.7];
        width = s["width", 0.5];
        sub = s["sub", 0];
        fifth = s["fifth", 0];
        breath = s["breath", 0];
        ratio = s["ratio", 1];
        index = s["index", 2];
        indexDecay = s["fmdecay", 0.4];
        indexSustain = s["fmsustain", 0.2];
        tine = s["tine", 0];
        loudness = new Envelope(s["attack", 0.004], s["decay", 0.3], s["sustain", 0.7], s["release", 0.12]);
        brightness = new Envelope(s["fattack", 0.002], s["fdecay", 0.25], s["fsustain", 0], Math.Max(0.05, s["release", 0.12]));
        cutoff = s["cutoff", 18000];
        sweep = s["sweep", 0];
        resonance = s["resonance", 0.8];
        tracking = s["tracking", 0.3];
        touch = s["touch", 0.5];
        vibrato = s["vibrato", 0];
        vibratoRate = s["vibratorate", 5.4];
        vibratoDelay = s["vibratodelay", 0.25];
        glide = s["glide", 0.06];
        wobble = s["wobble", 0];
        wobbleBeats = s["wobblebeats", 0.5];
        gate = s["gate", 0.95];

        mouth = s.Text("vowel", "") switch
        {
            "a" => [(760, 0.9), (1250, 0.7), (2800, 0.9), (3700, 0.5)],
            "e" => [(430, 1), (1800, 0.8), (2600, 0.7), (3600, 0.4)],
            "o" => [(450, 1), (820, 0.7), (2700, 0.4), (3500, 0.2)],
            "u" => [(330, 1), (700, 0.3), (2500, 0.07), (3500, 0.04)],
            _ => [],
        };
    }

    public Stereo Play(IReadOnlyList<Note> notes, double secondsPerBeat, int samples)
    {
        var sound = new Stereo(samples);
        // The position in the list is the seed, so a note sounds the same at every rendering but
        // unlike its neighbours.
        for (var i = 0; i < notes.Count; i++) Play(notes[i], secondsPerBeat, sound, (uint)i + 1);
        return sound;
    }

    void Play(Note note, double secondsPerBeat, Stereo sound, uint seed)
    {
        var start = (int)Math.Round(note.Start * secondsPerBeat * Stereo.Rate);
        var held = note.Length * secondsPerBeat * gate;
        // The envelope's tail is rendered after the held part, but not past the end of the sound.
        // A note that starts beyond that end gets a negative length, so its loop doesn't run.
        var length = Math.Min((int)((held + loudness.Tail) * Stereo.Rate), sound.Length - start);
        var random = new Noise(seed * 7919);
        Span<Oscillator> oscillators = stackalloc Oscillator[voices];
        Span<double> tune = stackalloc double[voices], left = stackalloc double[voices], right = stackalloc double[voices];
        for (var v = 0; v < voices; v++)
        {
            var place = voices == 1 ? 0 : 2.0 * v / (voices - 1) - 1;
            // Several voices start at random phases, so that they don't add up to one sharp peak;
            // a single one starts at 0.
            oscillators[v] = new Oscillator(voices == 1 ? 0 : random.Next() * 0.5 + 0.5);
            // Squaring the place but keeping its sign crowds the voices around the centre: five
            // voices with a detune of 14 are off by -14, -3.5, 0, 3.5 and 14 hundredths of a
            // semitone.
            tune[v] = Math.Pow(2, place * Math.Abs(place) * detune / 1200);
            var angle = (1 + place * spread * (v % 2 == 0 ? 1 : -1)) * Math.PI / 4;
            // Squares of cosine and sine add up to 1, so panning keeps a voice's power, and the
            // root makes up for the number of voices. A single centred voice gets 1 in both
            // channels.
            left[v] = Math.Cos(angle) * Math.Sqrt(2.0 / voices);
            right[v] = Math.Sin(angle) * Math.Sqrt(2.0 / voices);
        }
        var below = new Oscillator(0);
        var above = new Oscillator(0.3);
        var formants = new Filter[mouth.Length * 2];
        // Two filters for each resonance, the even one for the left channel and the odd one for
        // the right.
        for (var f = 0; f < formants.Length; f++) formants[f].Set(mouth[f / 2].Frequency, 5);
        Filter filterLeft = default, filterRight = default, secondLeft = default, secondRight = default;
        double frequency = Pitch.Frequency(note.Pitch), step = frequency / Stereo.Rate;
        // Touch sets how much the velocity affects the timbre: with 0.5, a velocity of 0.6 gives a
        // hardness of 0.8, and with 0 it is always 1.
        double level = Math.Pow(note.Velocity, 1.3) * 0.3, hardness = 1 - touch + touch * note.Velocity;
        double carrier = 0, modulator = 0, bell = 0;

        for (var i = 0; i < length; i++)
        {
            var time = (double)i / Stereo.Rate;
            // This also runs for the first sample, which needs the filters set.
            if (i % ControlRate == 0)
            {
                var bend = vibrato * Math.Sin(Math.Tau * vibratoRate * time) * Math.Clamp((time - vibratoDelay) * 4, 0, 1);
                // The slide starts at the old pitch and shrinks exponentially: after the glide
                // time, about 2 % of the distance is left.
                if (note.SlideFrom > 0) bend += 100 * (note.SlideFrom - note.Pitch) * Math.Exp(-4 * time / glide);
                step = frequency * Math.Pow(2, bend / 1200) / Stereo.Rate;
                // Follows the beats of the song and not the age of the note, so all notes wobble
                // together. With 0.5 beats, the filter is fully open on each half beat and lowered
                // by the whole wobble, in octaves, midway between.
                var turn = wobble * 0.5 * (1 - Math.Cos(Math.Tau * (note.Start + time / secondsPerBeat) / wobbleBeats));
                var octaves = sweep * hardness * brightness.At(time, held) - turn;
                // Higher notes get a brighter filter: with a tracking of 0.3, an octave above 261
                // Hz multiplies the cutoff by about 1.23. Sweep and wobble then shift it by
                // octaves.
                var edge = cutoff * Math.Pow(frequency / 261, tracking) * Math.Pow(2, octaves);
                filterLeft.Set(edge, resonance);
                filterRight.Set(edge, resonance);
                secondLeft.Set(edge * 1.4, 0.7);
                secondRight.Set(edge * 1.4, 0.7);
            }

            double l = 0, r = 0;
            if (wave is { } shape)
            {
                for (var v = 0; v < voices; v++)
                {
                    var sample = oscillators[v].Next(shape, step * tune[v], width);
                    l += sample * left[v];
                    r += sample * right[v];
                }
            }
            else
            {
                // Phases count periods and are summed up step by step, so that a bend changes the
                // pitch without a jump in the wave.
                carrier += step;
                modulator += step * ratio;
                bell += step * 14;
                // The modulation falls from its full index towards the sustained share: with an
                // index of 2, a hardness of 1 and a sustain of 0.2, from 2 to 0.4.
                var depth = index * hardness * (indexSustain + (1 - indexSustain) * Math.Exp(-3 * time / indexDecay));
                // The tine is a partial at 14 times the pitch that fades to a quarter within 0.1
                // seconds, so it colours only the attack.
                l = Math.Sin(Math.Tau * carrier + depth * Math.Sin(Math.Tau * modulator))
                    + tine * hardness * Math.Exp(-14 * time) * Math.Sin(Math.Tau * bell);
                r = l;
            }
            if (sub > 0)
            {
                var deep = sub * below.Next(Wave.Sine, note.Pitch > 52 ? step / 2 : step); // an octave lower, except for low notes
                l += deep;
                r += deep;
            }
            if (fifth > 0)
            {
                var tone = fifth * above.Next(Wave.Sine, step * 1.5);
                l += tone;
                r += tone;
            }
            if (breath > 0)
            {
                var air = breath * random.Next();
                l += air;
                r += air;
            }
            l = secondLeft.LowPass(filterLeft.LowPass(l));
            r = secondRight.LowPass(filterRight.LowPass(r));
            if (mouth.Length > 0)
            {
                double sungLeft = 0, sungRight = 0;
                for (var f = 0; f < mouth.Length; f++)
                {
                    sungLeft += formants[2 * f].BandPass(l) * mouth[f].Level;
                    sungRight += formants[2 * f + 1].BandPass(r) * mouth[f].Level;
                }
                // Some of the sound bypasses the mouth, so what lies between the resonances isn't
                // lost.
                l = 2.2 * sungLeft + 0.35 * l;
                r = 2.2 * sungRight + 0.35 * r;
            }
            // Unlike the filters, the loudness is computed for each sample, so a short attack
            // doesn't move in steps.
            var gain = level * loudness.At(time, held);
            sound.Left[start + i] += (float)(l * gain);
            sound.Right[start + i] += (float)(r * gain);
        }
    }
}
