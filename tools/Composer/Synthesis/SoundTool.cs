using System.ComponentModel;
using System.Diagnostics;

namespace Composer.Synthesis;

/// <summary>Runs the programs that render, encode and decode sound for the Composer.</summary>
public static class SoundTool
{
    const string SoundFont = "/usr/share/sounds/sf2/FluidR3_GM.sf2";

    /// <summary>Renders a MIDI file with the instruments of FluidR3, without reverb or chorus.</summary>
    public static void Play(string midi, string wave)
    {
        if (!File.Exists(SoundFont)) throw Miss(SoundFont);
        Run(
            "fluidsynth", "-ni", "-q", "-F", wave, "-T", "wav", "-O", "float", "-r", "48000", "-g", "0.8", "-o", "synth.reverb.active=0",
            "-o", "synth.chorus.active=0", "-o", "synth.polyphony=512", SoundFont, midi);
    }

    /// <summary>Encodes a sound as Ogg Vorbis. A fixed serial number keeps the file the same at every rendering.</summary>
    public static void Encode(string wave, string ogg, int quality) =>
        Run("oggenc", "-Q", "-q", $"{quality}", "--serial", "1", "-o", ogg, wave);

    public static void Decode(string ogg, string wave) => Run("oggdec", "-Q", "-o", wave, ogg);

    static void Run(string program, params string[] arguments)
    {
        ProcessStartInfo start = new(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        try
        {
            using var process = Process.Start(start)!;
            Task<string> said = process.StandardOutput.ReadToEndAsync(), complained = process.StandardError.ReadToEndAsync();
            process.WaitForExit();
            if (process.ExitCode != 0)
                throw new InvalidOperationException($"{program} {string.Join(' ', arguments)} failed: {said.Result}{complained.Result}");
        }
        catch (Win32Exception)
        {
            throw Miss(program);
        }
    }

    static InvalidOperationException Miss(string what) =>
        new($"{what} is missing: install the packages fluidsynth, fluid-soundfont-gm and vorbis-tools");
}
