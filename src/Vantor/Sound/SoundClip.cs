using NVorbis;

namespace Vantor.Sound;

/// <summary>Decoded sound: 16-bit stereo at the engine's rate, left and right by turns.</summary>
public sealed class SoundClip(short[] samples)
{
    public short[] Samples { get; } = samples;
    public int Frames => Samples.Length / 2;

    /// <summary>
    /// Decodes a whole Ogg Vorbis file. Nothing is streamed: seeking inside such a file is slow and imprecise, while
    /// decoded music starts anywhere at once, to the sample.
    /// </summary>
    public static SoundClip Decode(Stream ogg)
    {
        using var reader = new VorbisReader(ogg, closeOnDispose: false) { ClipSamples = true };
        var channels = reader.Channels;
        if (channels is < 1 or > 2) throw new InvalidDataException($"Sound has {channels} channels; one or two are possible.");
        if (reader.TotalSamples is < 0 or > 3600L * 48000) throw new InvalidDataException("Sound is longer than an hour.");

        var stereo = new short[reader.TotalSamples * 2];
        var buffer = new float[8192 * channels];
        int written = 0, read;
        while (written < stereo.Length && (read = reader.ReadSamples(buffer, 0, buffer.Length)) > 0)
            for (var i = 0; i < read && written < stereo.Length; i += channels)
            {
                stereo[written++] = ToShort(buffer[i]);
                stereo[written++] = ToShort(buffer[i + channels - 1]);
            }
        return new SoundClip(reader.SampleRate == ISoundOutput.Rate ? stereo : Resample(stereo, reader.SampleRate));
    }

    static short ToShort(float value) => (short)Math.Clamp(MathF.Round(value * 32767), -32768, 32767);

    /// <summary>Cubic interpolation, for files that weren't made at the engine's rate.</summary>
    static short[] Resample(short[] from, int rate)
    {
        var frames = from.Length / 2;
        var to = new short[(int)((long)frames * ISoundOutput.Rate / rate) * 2];
        for (var i = 0; i < to.Length; i++)
        {
            var at = (double)(i / 2) * rate / ISoundOutput.Rate;
            var frame = (int)at;
            var t = (float)(at - frame);
            float a = At(frame - 1), b = At(frame), c = At(frame + 1), d = At(frame + 2);
            var value = b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
            to[i] = (short)Math.Clamp(value, -32768, 32767);
            float At(int f) => from[Math.Clamp(f, 0, frames - 1) * 2 + (i & 1)];
        }
        return to;
    }
}
