using NVorbis;

namespace Vantor.Sound;

/// <summary>
/// The sound of a song. Each part of it is decoded when it is first played: menus play only a few bars, and without a sound device nothing
/// is decoded.
/// </summary>
public sealed class Music
{
    static long packed;

    readonly VorbisPackets packets;
    // This isn't a Lock, which allocates memory when a thread first waits for it: that could happen during a song.
    readonly object gate = new();
    StreamDecoder? decoder;
    readonly int size;
    int next;
    volatile DecodedMusic decoded;

    public Music(ReadOnlySpan<byte> ogg)
    {
        size = ogg.Length;
        Interlocked.Add(ref packed, size);
        packets = new(ogg);
        decoded = new(Frames);
        // The decoder is created now, so that an invalid file causes an error when it is loaded, not when it is played.
        decoder = Begin();
        if (decoder.SampleRate != ISoundOutput.Rate)
            throw new InvalidDataException($"Music needs {ISoundOutput.Rate} samples a second; this has {decoder.SampleRate}.");
    }

    ~Music() => Interlocked.Add(ref packed, -size);

    /// <summary>The memory of all songs outside the managed heap, in bytes.</summary>
    public static long Memory => Interlocked.Read(ref packed) + DecodedMusic.Memory;

    public long Frames => packets.Frames;

    public (short Left, short Right) this[long frame]
    {
        get
        {
            var decoded = this.decoded;
            var piece = DecodedMusic.PieceOf(frame);
            if (!decoded.Has(piece)) Decode(decoded, piece);
            return decoded[frame];
        }
    }

    /// <summary>
    /// Decodes the whole song before it is played. If the decoder ran during the song, it would leave half a megabyte of garbage per
    /// second.
    /// </summary>
    public void DecodeAll()
    {
        var decoded = this.decoded;
        if (decoded.IsWhole) return; // decoded for an earlier play
        using var ownDecoder = Begin();
        for (var i = 0; i < decoded.Pieces && decoded == this.decoded; i++) decoded.Read(i, ownDecoder);
    }

    /// <summary>Frees the decoded sound. Parts of the song that are still needed are decoded again.</summary>
    public void Forget()
    {
        lock (gate)
        {
            decoded = new(Frames);
            decoder = null;
        }
    }

    void Decode(DecodedMusic decoded, int piece)
    {
        lock (gate)
        {
            if (decoder == null || next != piece)
            {
                decoder ??= Begin();
                decoder.SeekTo(DecodedMusic.StartOf(piece));
            }
            next = piece + 1;
            decoded.Read(piece, decoder);
        }
    }

    StreamDecoder Begin() => new(packets.FromStart()) { ClipSamples = true };
}
