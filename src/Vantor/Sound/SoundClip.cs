using System.Buffers;
using NVorbis;

namespace Vantor.Sound;

/// <summary>Decoded sound: 16-bit stereo at the engine's rate, with left and right samples alternating.</summary>
public sealed class SoundClip(short[] samples)
{
    const int BufferFrames = 8192;

    public short[] Samples { get; } = samples;
    public int Frames => Samples.Length / 2;

    /// <summary>The output's frame at which this clip was last started. Null if it hasn't been played.</summary>
    internal long? Began { get; set; }

    /// <summary>Decodes a whole Ogg Vorbis file.</summary>
    public static SoundClip Decode(byte[] ogg)
    {
        VorbisPackets packets = new(ogg);
        using StreamDecoder decoder = new(packets) { ClipSamples = true };
        if (decoder.Channels is < 1 or > 2)
            throw new InvalidDataException($"Sound has {decoder.Channels} channels; one or two are possible.");
        if (packets.Frames is < 0 or > 3600L * 48000) throw new InvalidDataException("Sound is longer than an hour.");
        var stereo = new short[packets.Frames * 2];
        Read(decoder, stereo);
        return new SoundClip(decoder.SampleRate == ISoundOutput.Rate ? stereo : Resample(stereo, decoder.SampleRate));
    }

    /// <summary>Decodes samples, starting at the decoder's position, until the buffer is full or the sound ends.</summary>
    internal static void Read(StreamDecoder decoder, Span<short> stereo)
    {
        var channels = decoder.Channels;
        var buffer = ArrayPool<float>.Shared.Rent(BufferFrames * channels);
        int written = 0, read;
        while (written < stereo.Length
            && (read = decoder.Read(buffer, 0, Math.Min(BufferFrames, (stereo.Length - written) / 2) * channels)) > 0)
            for (var i = 0; i < read; i += channels)
            {
                stereo[written++] = ToShort(buffer[i]);
                stereo[written++] = ToShort(buffer[i + channels - 1]);
            }
        ArrayPool<float>.Shared.Return(buffer);
    }

    static short ToShort(float value) => (short)Math.Clamp(MathF.Round(value * 32767), -32768, 32767);

    /// <summary>Converts a sound that wasn't made at the engine's rate, by cubic interpolation.</summary>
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
