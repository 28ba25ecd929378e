/*
 * Plays notes by writing them to a temporary MIDI file, having SoundTool render that to a wave
 * file, and reading the result back. Events turns each note into a start, an end and the
 * controller changes between them; their order doesn't matter, since MidiFile sorts them. A second
 * program can double the notes on a channel of its own. The random deviations come from a fixed
 * seed, so the same notes give the same events.
 */
using Composer.Mixing;
using Composer.Scores;

namespace Composer.Synthesis;

/// <summary>An acoustic instrument of the FluidR3 soundfont, rendered by fluidsynth without reverb or chorus.</summary>
public sealed class Sampled : IPlayer
{
    readonly int program, drumKey, layer;
    readonly bool kit, sustains;
    readonly double gate, loose, vibrato;

    public Sampled(Instrument instrument)
    {
        var s = instrument.Settings;
        kit = instrument.Kind == "drum";
        program = (int)s["program", 0];
        drumKey = (int)s["key", 36];
        layer = (int)s["layer", -1]; // a second instrument that plays along, softly
        // The pattern binds as a whole, so a kit never swells, whatever its program; 45 to 47 are
        // left out.
        sustains = !kit && program is >= 40 and < 45 or >= 48 and < 80; // bows, voices and winds swell
        gate = s["gate", 0.95];
        loose = s["loose", kit ? 0 : 0.004];
        vibrato = s["vibrato", program is 40 or 42 or 56 or 59 or 60 or 65 or 73 ? 45 : 0]; // 45 of 127 for solo strings and winds
    }

    public Stereo Play(IReadOnlyList<Note> notes, double secondsPerBeat, int samples)
    {
        // The random name keeps renderings that run at the same time from overwriting each other's
        // files.
        var name = Path.Combine(Path.GetTempPath(), $"composer-{Guid.NewGuid():N}");
        try
        {
            MidiFile.Write(name + ".mid", Events(notes, secondsPerBeat), secondsPerBeat);
            SoundTool.Play(name + ".mid", name + ".wav");
            return WaveFile.Read(name + ".wav", samples);
        }
        finally
        {
            File.Delete(name + ".mid");
            File.Delete(name + ".wav");
        }
    }

    IEnumerable<MidiEvent> Events(IReadOnlyList<Note> notes, double secondsPerBeat)
    {
        // General MIDI reserves channel 9, counted from 0, for percussion, where the key selects
        // the drum.
        if (kit) return Events(notes, secondsPerBeat, 9, program, 1);
        var events = Events(notes, secondsPerBeat, 0, program, 1);
        return layer < 0 ? events : events.Concat(Events(notes, secondsPerBeat, 1, layer, 0.72));
    }

    IEnumerable<MidiEvent> Events(IReadOnlyList<Note> notes, double secondsPerBeat, int channel, int played, double strength)
    {
        // This is yielded first at tick 0, and the sort in MidiFile is stable and puts starts of
        // notes last, so the program is set before any note sounds.
        yield return new MidiEvent(0, 0, (byte)(0xC0 | channel), (byte)played, null);
        var random = new Noise(77);
        foreach (var note in notes)
        {
            var key = (byte)(kit ? drumKey : Math.Round(note.Pitch));
            // At least 1, since a note that starts with velocity 0 counts as its end in MIDI.
            var velocity = (byte)Math.Clamp(strength * (note.Velocity * 118 + 5 * random.Next()), 1, 127);
            var late = loose * Math.Abs(random.Next());
            var seconds = note.Length * secondsPerBeat;
            yield return new MidiEvent(note.Start, late, (byte)(0x90 | channel), key, velocity);
            for (var step = 0; step < 7; step++)
            {
                // Long notes begin without vibrato, which then sets in.
                var after = step == 0 ? 0 : 0.15 + 0.05 * step;
                // Step 0 sends depth 0, which clears what the previous note left on the channel;
                // the full depth is reached after 0.45 seconds.
                if (vibrato > 0 && after + 0.1 < seconds) yield return Control(after, 1, vibrato * step / 6);
                if (sustains && seconds > 0.3)
                    yield return Control(seconds * 0.13 * step, 11, 127 - 5 * Math.Abs(step - 3.5) * (step < 4 ? 2 : 1.4));
                // A slide starts on the old note, or as close to it as a pitch bend allows.
                if (note.SlideFrom > 0) yield return Bend(0.012 * step, Math.Clamp(note.SlideFrom - note.Pitch, -2, 2) * (1 - step / 6.0));
            }
            // The end is as late as the start, so lateness doesn't shorten the note.
            yield return new MidiEvent(note.Start + note.Length * gate, late, (byte)(0x80 | channel), key, 0);

            MidiEvent Control(double after, byte what, double value) =>
                new(note.Start, late + after, (byte)(0xB0 | channel), what, (byte)value);

            MidiEvent Bend(double after, double semitones)
            {
                // 8192 means no bend, and 4096 is a semitone if the range is two semitones. A
                // slide from one semitone below starts at 4096, passes 6144 at step 3 and ends at
                // 8192, so that later notes aren't bent.
                var value = Math.Clamp((int)(8192 + 4096 * semitones), 0, 16383);
                return new MidiEvent(note.Start, late + after, (byte)(0xE0 | channel), (byte)(value & 127), (byte)(value >> 7));
            }
        }
    }
}
