using NVorbis;

namespace Vantor.Sound;

/// <summary>
/// A song's sound, decoded piece by piece when it is first heard: the menus play a few bars of it, and on a machine without a device nobody
/// hears any.
/// </summary>
public sealed class Music
{
    static long packed;

    readonly VorbisPackets packets;
    // Not a Lock, which allocates when a thread first waits for it: that may be in the middle of a play.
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
        // A file that can't be decoded should fail when it's loaded, not when it's played.
        decoder = Begin();
        if (decoder.SampleRate != ISoundOutput.Rate)
            throw new InvalidDataException($"Music needs {ISoundOutput.Rate} samples a second; this has {decoder.SampleRate}.");
    }

    ~Music() => Interlocked.Add(ref packed, -size);

    /// <summary>What all songs take outside the managed heap, in bytes.</summary>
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
    /// Decodes the whole song before it's played: during the play, the decoder would leave half a megabyte of garbage for each second of
    /// music.
    /// </summary>
    public void DecodeAll()
    {
        var decoded = this.decoded;
        if (decoded.IsWhole) return; // it is played again
        using var ownDecoder = Begin();
        for (var i = 0; i < decoded.Pieces && decoded == this.decoded; i++) decoded.Read(i, ownDecoder);
    }

    /// <summary>Frees the decoded sound. Where it's still needed, it is decoded again.</summary>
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
