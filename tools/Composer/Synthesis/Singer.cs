/*
 * Sings by sending saw waves and noise through filters that imitate a mouth. Play splits the notes
 * into lines, one for each note of a chord, gives each note a syllable, and cuts each line into
 * phrases at its rests. Sing then adds one phrase at a time to the shared sound. Within it, pitch,
 * vowel, loudness and noise are moved towards their targets every ControlRate samples, while
 * oscillators and filters run at each sample. Because this state lives for a whole phrase,
 * neighbouring notes blend instead of starting afresh.
 */
using Composer.Scores;

namespace Composer.Synthesis;

/// <summary>
/// A voice that sings syllables. "words=la,na,oh" gives the notes of each phrase these syllables in turn, so a tune that returns has the
/// same words again; a section may have words of its own. Vowels flow into each other, consonants come just before the beat, long notes
/// swell and get vibrato, and a breath is heard before each phrase.
/// </summary>
public sealed class Singer : IPlayer
{
    const int ControlRate = 16; // samples after which the voice is adjusted to the notes
    const int Resonances = 4;
    const double Sharpness = 7;
    const double Closing = 0.045; // seconds that the mouth takes for a consonant
    const double Pause = 0.12; // seconds without a note that end a phrase

    /// <summary>
    /// Tones are frequencies in hertz, and Levels their strengths at the same positions; both need
    /// Resonances entries.
    /// </summary>
    sealed record Vowel(double[] Tones, double[] Levels);
    sealed record Syllable(char Consonant, Vowel From, Vowel To);
    /// <summary>
    /// Times are in seconds, and End already contains the gate.
    /// </summary>
    sealed record Sung(double Start, double End, double Pitch, float Velocity, bool Slides, Syllable Syllable);

    static readonly Dictionary<char, Vowel> Vowels = new()
    {
        ['a'] = new([800, 1250, 2850, 3800], [1, 0.75, 0.6, 0.35]),
        ['e'] = new([500, 1950, 2750, 3800], [1, 0.6, 0.55, 0.3]),
        ['i'] = new([350, 2450, 3100, 3900], [1, 0.5, 0.5, 0.3]),
        ['o'] = new([480, 850, 2750, 3700], [1, 0.8, 0.35, 0.2]),
        ['u'] = new([370, 750, 2600, 3600], [1, 0.45, 0.2, 0.12]),
    };

    readonly Syllable[] words;
    /// <summary>
    /// Keeps one array for each text. Play compares arrays by reference, so reading the same words
    /// anew for each note would restart them at every note.
    /// </summary>
    readonly Dictionary<string, Syllable[]> sectionWords = [];
    readonly int voices;
    readonly double detune, spread, vibrato, sway, air, brightness, gate, glide, throat;

    public Singer(Instrument instrument)
    {
        var s = instrument.Settings;
        words = Read(s.Text("words", "la,na,oh,da"));
        voices = (int)s["voices", 3];
        detune = s["detune", 9];
        spread = s["spread", 0.35];
        vibrato = s["vibrato", 26];
        sway = s["sway", 5.3];
        throat = s["throat", 1]; // a child's small one lifts all resonances, a man's long one lowers them
        air = s["breath", 0.03];
        brightness = s["cutoff", 5200];
        gate = s["gate", 0.96];
        glide = s["glide", 0.045];
    }

    /// <summary>Checks that these words can be sung.</summary>
    public static void Check(string words) => Read(words);

    static Syllable[] Read(string words) => [.. words.Split(',').Select(Spell)];

    Syllable[] WordsOf(Note note)
    {
        if (note.Words == null) return words;
        if (sectionWords.TryGetValue(note.Words, out var known)) return known;
        return sectionWords[note.Words] = Read(note.Words);
    }

    /// <summary>
    /// Only the first letter, the first vowel and the last vowel count: "dai" is 'd' gliding from a
    /// to i, while "oh" has no consonant, stored as a space, and stays on o. An empty word has no
    /// vowel and so throws before its first letter is read.
    /// </summary>
    static Syllable Spell(string word)
    {
        char[] vowels = [.. word.Where(Vowels.ContainsKey)];
        if (vowels.Length == 0) throw new FormatException($"'{word}' has no vowel to sing");
        return new Syllable(Vowels.ContainsKey(word[0]) ? ' ' : word[0], Vowels[vowels[0]], Vowels[vowels[^1]]);
    }

    public Stereo Play(IReadOnlyList<Note> notes, double secondsPerBeat, int samples)
    {
        var sound = new Stereo(samples);

        // Chords are sung by one singer for each note.
        var lines = notes.GroupBy(n => Math.Round(n.Start, 3)).OrderBy(g => g.Key)
            .SelectMany(g => g.OrderByDescending(n => n.Pitch).Select((note, line) => (note, line))).GroupBy(n => n.line);
        foreach (var line in lines)
        {
            List<Sung> phrase = [];
            // Counts syllables within this line alone, so all notes of a chord get the same
            // syllable as long as the lines move together.
            var word = 0;
            var sung = words;

            foreach ((var note, _) in line)
            {
                var own = WordsOf(note);
                if (own != sung)
                {
                    sung = own;
                    word = 0;
                }
                double start = note.Start * secondsPerBeat, end = start + note.Length * secondsPerBeat * gate;
                // The gap counts from the gated end. With 0.5 seconds per beat and a gate of 0.96,
                // a note of one beat ends at 0.48. A next note at 0.5 continues the phrase, one at
                // 0.75 begins a new phrase but goes on with the words, and one at 1.0 also starts
                // the words again.
                if (phrase.Count > 0 && start - phrase[^1].End > Pause)
                {
                    Sing(phrase, sound);
                    if (start - phrase[^1].End > 0.45) word = 0;
                    phrase = [];
                }
                phrase.Add(new Sung(start, end, note.Pitch, note.Velocity, note.SlideFrom > 0, sung[word++ % sung.Length]));
            }

            if (phrase.Count > 0) Sing(phrase, sound);
        }
        return sound;
    }

    void Sing(List<Sung> phrase, Stereo sound)
    {
        const double Before = 0.3, After = 0.25;
        // The seed depends only on the start of the phrase, so each rendering gives the same
        // sound.
        var random = new Noise((uint)(phrase[0].Start * 1000) + 17);
        Span<Oscillator> cords = stackalloc Oscillator[voices];
        Span<double> tune = stackalloc double[voices], phase = stackalloc double[voices], left = stackalloc double[voices],
            right = stackalloc double[voices];
        for (var v = 0; v < voices; v++)
        {
            // Spreads the voices evenly from -1 to 1, for both tuning and panning: three voices
            // get -1, 0 and 1. A single voice stays in the middle, which also avoids a division by
            // zero.
            var place = voices == 1 ? 0 : 2.0 * v / (voices - 1) - 1;
            cords[v] = new Oscillator(random.Next() * 0.5 + 0.5);
            phase[v] = Math.Tau * random.Next();
            tune[v] = place * detune;
            var angle = (1 + place * spread) * Math.PI / 4;
            // One voice is the loudest, since equally loud ones would beat against each other.
            var weight = voices < 4 && place != 0 ? 0.35 : Math.Sqrt(2.0 / voices);
            left[v] = Math.Cos(angle) * weight;
            right[v] = Math.Sin(angle) * weight;
        }

        // Filters remember past samples, so each channel and each stage needs its own. For
        // resonance f, 4f and 4f + 1 serve the left channel and the next two the right; the lowest
        // resonance uses only one per channel.
        var mouth = new Filter[4 * Resonances];
        Filter darkL = default, darkR = default, hiss = default;
        // Both are new arrays, because they are changed in place below and the vowel table must
        // stay as it is.
        double[] tones = [.. phrase[0].Syllable.From.Tones.Select(tone => throat * tone)], levels = [.. phrase[0].Syllable.From.Levels];
        // Starting 0.7 semitones too low makes the voice slide up into the first note.
        double pitch = phrase[0].Pitch - 0.7, loudness = 0, noise = 0, inhale = 0;
        var steps = new double[voices];
        // Begins early enough for the breath, which starts 0.28 seconds before the first note, and
        // runs on after the last one so that it can fade.
        int at = 0, first = Math.Max(0, (int)((phrase[0].Start - Before) * Stereo.Rate));
        var last = Math.Min(sound.Length, (int)((phrase[^1].End + After) * Stereo.Rate));
        const double Tick = (double)ControlRate / Stereo.Rate;
        for (var i = first; i < last; i++)
        {
            var time = (double)i / Stereo.Rate;
            if ((i - first) % ControlRate == 0)
            {
                while (at + 1 < phrase.Count && time >= phrase[at + 1].Start) at++;
                var note = phrase[at];
                double since = time - note.Start, along = Math.Clamp(since / (note.End - note.Start), 0, 1);
                // The note whose consonant comes next. Before the phrase begins, this is the first
                // note itself, so its consonant is heard ahead of the beat too.
                var next =
                    since < 0 ? note
                    : at + 1 < phrase.Count ? phrase[at + 1]
                    : null;
                // Falls from 1 to 0 during the last 45 milliseconds before the next note. Without
                // a next note it is exactly 1, which the test for a closing mouth below excludes,
                // so next isn't null there.
                var closing = next == null ? 1 : (next.Start - time) / Closing;

                var glideTime =
                    note.Slides ? 2 * glide
                    : at == 0 ? 0.03
                    : glide * 0.5;
                pitch += (note.Pitch - pitch) * Ease(glideTime);
                // In hundredths of a semitone. Vibrato sets in after 0.22 seconds and is complete
                // at about 0.55, so short notes stay straight.
                var sways = vibrato * Math.Sin(Math.Tau * sway * time) * Math.Clamp((since - 0.22) * 3, 0, 1);
                for (var v = 0; v < voices; v++)
                {
                    // Two slow waves with a random phase for each voice move it by up to 11
                    // hundredths of a semitone, so the voices never stay locked together.
                    var drift = 7 * Math.Sin(Math.Tau * 0.9 * time + phase[v]) + 4 * Math.Sin(Math.Tau * 2.3 * time + 3 * phase[v]);
                    steps[v] = Pitch.Frequency(pitch + (sways + drift + tune[v]) / 100) / Stereo.Rate;
                }

                // The first vowel holds for 45 % of the note, and the last one is the target from
                // 85 % on.
                var turn = Math.Clamp((along - 0.45) * 2.5, 0, 1);
                for (var f = 0; f < Resonances; f++)
                {
                    var tone = throat * (note.Syllable.From.Tones[f] + turn * (note.Syllable.To.Tones[f] - note.Syllable.From.Tones[f]));
                    // High notes raise the lowest resonance: below the note's pitch, there is nothing that it could amplify.
                    if (f == 0) tone = Math.Max(tone, 1.05 * steps[0] * Stereo.Rate);
                    tones[f] += (tone - tones[f]) * Ease(0.022);
                    levels[f] += (note.Syllable.From.Levels[f]
                        + turn * (note.Syllable.To.Levels[f] - note.Syllable.From.Levels[f]) - levels[f]) * Ease(0.022);
                    for (var filter = 4 * f; filter < 4 * f + 4; filter++) mouth[filter].Set(tones[f], Sharpness + f);
                }

                // The swell peaks where the sum is 0.5. In a note of one second, the factor rises
                // from 0.78 to 1.08 after a third of a second, then falls to about 0.92, where the
                // limit of 0.85 holds it.
                var wanted = since < 0 || time > note.End
                    ? 0 : Math.Pow(note.Velocity, 1.2) * (0.78 + 0.3 * Math.Sin(Math.PI * Math.Min(0.85, along * 0.5 + since)));
                if (closing is > 0 and < 1) wanted *= Voiced(next!.Syllable.Consonant);
                // The voice comes in faster than it goes, and it fades slowest after the note's
                // end.
                var fadeTime =
                    wanted > loudness ? 0.006
                    : time > note.End ? 0.05
                    : 0.012;
                loudness += (wanted - loudness) * Ease(fadeTime);
                // Hiss expects seconds, so the share is turned back into time. It belongs to the
                // coming note; once it is silent, the burst of the current note may sound.
                noise = next == null ? 0 : Hiss(next.Syllable.Consonant, closing * Closing);
                if (noise == 0 && since >= 0) noise = Burst(note.Syllable.Consonant, since);
                // Half a sine wave of noise, from 0.28 to 0.07 seconds before the first note of
                // the phrase only.
                inhale = at == 0 && since is > -0.28 and < -0.07 ? 0.05 * Math.Sin(Math.PI * (since + 0.28) / 0.21) : 0;
                darkL.Set(brightness * (0.6 + 0.5 * note.Velocity), 0.7);
                darkR.Set(brightness * (0.6 + 0.5 * note.Velocity), 0.7);
                hiss.Set(note.Syllable.Consonant is 's' ? 6000 : 3000, 0.8);
            }

            double l = 0, r = 0, breath = random.Next();
            for (var v = 0; v < voices; v++)
            {
                var sample = cords[v].Next(Wave.Saw, steps[v]);
                l += sample * left[v];
                r += sample * right[v];
            }
            // The intake of breath is added outside the loudness, which is still 0 before the
            // first note.
            l = loudness * (darkL.LowPass(l) + air * breath) + inhale * breath;
            r = loudness * (darkR.LowPass(r) + air * breath) + inhale * breath;
            // Only very little sound bypasses the mouth's resonances, and the upper ones are two filters in a row: otherwise, all vowels
            // would sound alike. The lowest one also lets through everything below it, which contains the tone itself.
            var sungLeft = 0.02 * l + mouth[0].LowPass(l) * levels[0] / Sharpness;
            var sungRight = 0.02 * r + mouth[1].LowPass(r) * levels[0] / Sharpness;
            for (var f = 1; f < Resonances; f++)
            {
                sungLeft += mouth[4 * f].BandPass(mouth[4 * f + 1].BandPass(l)) * levels[f];
                sungRight += mouth[4 * f + 2].BandPass(mouth[4 * f + 3].BandPass(r)) * levels[f];
            }
            // Consonant noise skips both the loudness and the mouth, so it can be heard while the
            // voice is nearly shut off.
            var spoken = noise * hiss.HighPass(breath);
            sound.Left[i] += (float)(0.3 * (sungLeft + spoken));
            sound.Right[i] += (float)(0.3 * (sungRight + spoken));
        }

        // The share of the remaining distance to cover in one control step. As it is computed from
        // Tick, glides and fades last equally long if ControlRate changes: 0.03 seconds gives
        // about 1.1 % per step.
        static double Ease(double seconds) => 1 - Math.Exp(-Tick / seconds);
    }

    /// <summary>Returns how much of the tone remains while the mouth forms a consonant.</summary>
    static double Voiced(char consonant) => consonant switch
    {
        ' ' => 1,
        'l' or 'w' or 'y' or 'r' or 'v' => 0.55,
        'n' or 'm' => 0.4,
        _ => 0.05,
    };

    /// <summary>
    /// Starts 70 milliseconds before the note and stops when it begins; the unit of ahead is
    /// seconds.
    /// </summary>
    static double Hiss(char consonant, double ahead) =>
        ahead is <= 0 or > 0.07 ? 0 : consonant switch { 's' => 0.16, 'f' or 'h' => 0.06, _ => 0 };

    /// <summary>
    /// Loudest at the very start of the note: 't' begins at 0.35 and is down to about 0.13 after 8
    /// milliseconds.
    /// </summary>
    static double Burst(char consonant, double since) => consonant switch
    {
        't' or 'k' or 'p' => 0.35 * Math.Exp(-since / 0.008),
        'd' or 'b' or 'g' => 0.18 * Math.Exp(-since / 0.006),
        _ => 0,
    };
}
