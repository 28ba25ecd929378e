using System.Buffers.Binary;
using System.Runtime.InteropServices;
using Composer.Synthesis;

namespace Composer.Mixing;

public static class WaveFile
{
    public static void Write(string path, Stereo sound)
    {
        var frames = new short[sound.Length * 2];
        var dither = new Noise(1);
        for (var i = 0; i < sound.Length; i++)
        {
            frames[2 * i] = Sample(sound.Left[i]);
            frames[2 * i + 1] = Sample(sound.Right[i]);
        }
        var bytes = frames.Length * 2;
        Span<byte> head = stackalloc byte[44];
        "RIFF"u8.CopyTo(head);
        BinaryPrimitives.WriteInt32LittleEndian(head[4..], 36 + bytes);
        "WAVEfmt "u8.CopyTo(head[8..]);
        BinaryPrimitives.WriteInt32LittleEndian(head[16..], 16);
        BinaryPrimitives.WriteInt16LittleEndian(head[20..], 1);
        BinaryPrimitives.WriteInt16LittleEndian(head[22..], 2);
        BinaryPrimitives.WriteInt32LittleEndian(head[24..], Stereo.Rate);
        BinaryPrimitives.WriteInt32LittleEndian(head[28..], Stereo.Rate * 4);
        BinaryPrimitives.WriteInt16LittleEndian(head[32..], 4);
        BinaryPrimitives.WriteInt16LittleEndian(head[34..], 16);
        "data"u8.CopyTo(head[36..]);
        BinaryPrimitives.WriteInt32LittleEndian(head[40..], bytes);
        using var file = File.Create(path);
        file.Write(head);
        file.Write(MemoryMarshal.AsBytes<short>(frames));

        short Sample(float value) => (short)Math.Clamp(Math.Round(value * 32767 + 0.5 * (dither.Next() + dither.Next())), -32768, 32767);
    }

    /// <summary>Reads a stereo file of 16-bit samples or of floats. If a length is given, cuts the sound or adds silence.</summary>
    public static Stereo Read(string path, int? samples = null)
    {
        var bytes = File.ReadAllBytes(path);
        int position = 12, bits = 16;
        while (!bytes.AsSpan(position, 4).SequenceEqual("data"u8))
        {
            if (bytes.AsSpan(position, 4).SequenceEqual("fmt "u8))
                bits = BinaryPrimitives.ReadInt16LittleEndian(bytes.AsSpan(position + 22));
            position += 8 + BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(position + 4));
        }

        ReadOnlySpan<byte> data = bytes.AsSpan(position + 8);
        var shorts = MemoryMarshal.Cast<byte, short>(data);
        var floats = MemoryMarshal.Cast<byte, float>(data);
        var frames = data.Length / (bits / 4);

        var sound = new Stereo(samples ?? frames);
        for (var i = 0; i < Math.Min(sound.Length, frames); i++)
        {
            sound.Left[i] = bits == 32 ? floats[2 * i] : shorts[2 * i] / 32768f;
            sound.Right[i] = bits == 32 ? floats[2 * i + 1] : shorts[2 * i + 1] / 32768f;
        }
        return sound;
    }
}
