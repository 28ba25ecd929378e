using System.Diagnostics;
using Composer.Mixing;
using Composer.Scores;

namespace Composer.Synthesis;

/// <summary>An acoustic instrument of the FluidR3 soundfont, played dry through fluidsynth.</summary>
public sealed class Sampled : IPlayer
{
    const string SoundFont = "/usr/share/sounds/sf2/FluidR3_GM.sf2";
    readonly int program, drumKey;
    readonly bool kit;
    readonly double gate, loose, early, vibrato;

    public Sampled(Instrument instrument)
    {
        var s = instrument.Settings;
        kit = instrument.Kind == "drum";
        program = (int)s["program", 0];
        drumKey = (int)s["key", 36];
        gate = s["gate", 0.95];
        loose = s["loose", kit ? 0 : 0.004];
        vibrato = s["vibrato", program is 40 or 42 or 56 or 59 or 60 or 65 or 73 ? 45 : 0]; // solo strings and winds, of 127
        early = s["early", program is >= 40 and < 55 ? 0.04 : 0]; // bows and voices need time to speak
    }

    public Stereo Play(IReadOnlyList<Note> notes, double secondsPerBeat, int samples)
    {
        var name = Path.Combine(Path.GetTempPath(), $"composer-{Guid.NewGuid():N}");
        try
        {
            MidiFile.Write(name + ".mid", Events(notes, secondsPerBeat), secondsPerBeat);
            var start = new ProcessStartInfo("fluidsynth") { RedirectStandardOutput = true, RedirectStandardError = true };
            foreach (var argument in (string[])["-ni", "-q", "-F", name + ".wav", "-T", "wav", "-O", "float", "-r", "48000", "-g", "0.8",
                "-o", "synth.reverb.active=0", "-o", "synth.chorus.active=0", "-o", "synth.polyphony=512", SoundFont, name + ".mid"])
                start.ArgumentList.Add(argument);
            using var process = Process.Start(start)!;
            Task<string> said = process.StandardOutput.ReadToEndAsync(), complained = process.StandardError.ReadToEndAsync();
            process.WaitForExit();
            if (process.ExitCode != 0) throw new InvalidOperationException($"fluidsynth failed: {said.Result}{complained.Result}");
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
        var channel = kit ? 9 : 0;
        yield return new MidiEvent(0, 0, (byte)(0xC0 | channel), (byte)program, null);
        var random = new Noise(77);
        foreach (var note in notes)
        {
            var key = (byte)(kit ? drumKey : Math.Round(note.Pitch));
            var velocity = (byte)Math.Clamp(note.Velocity * 118 + 5 * random.Next(), 1, 127);
            var late = Math.Max(-note.Start * secondsPerBeat, loose * Math.Abs(random.Next()) - early);
            yield return new MidiEvent(note.Start, late, (byte)(0x90 | channel), key, velocity);
            // Long notes begin straight and then start to sing.
            for (var step = 0; step < 7 && vibrato > 0; step++)
            {
                var after = step == 0 ? 0 : 0.15 + 0.05 * step;
                if (after + 0.1 < note.Length * secondsPerBeat)
                    yield return new MidiEvent(note.Start, late + after, 0xB0, 1, (byte)(vibrato * step / 6));
            }
            yield return new MidiEvent(note.Start + note.Length * gate, late, (byte)(0x80 | channel), key, 0);
        }
    }
}
