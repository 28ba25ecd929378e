using NVorbis;

namespace Vantor.Sound;

/// <summary>
/// A song's sound, decoded piece by piece when it is first heard: the menus play a few bars of it, and on a machine without a device nobody
/// hears any.
/// </summary>
public sealed class Music
{
    static long _packed;

    readonly VorbisPackets _packets;
    // Not a Lock, which allocates when somebody first waits for it: that may be in the middle of a play.
    readonly object _gate = new();
    StreamDecoder? _decoder;
    readonly int _size;
    int _next;
    volatile DecodedMusic _decoded;

    public Music(ReadOnlySpan<byte> ogg)
    {
        _size = ogg.Length;
        Interlocked.Add(ref _packed, _size);
        _packets = new(ogg);
        _decoded = new(Frames);
        // What can't be decoded at all should say so when it is loaded, not when it is heard.
        _decoder = Begin();
        if (_decoder.SampleRate != ISoundOutput.Rate)
            throw new InvalidDataException($"Music needs {ISoundOutput.Rate} samples a second; this has {_decoder.SampleRate}.");
    }

    ~Music() => Interlocked.Add(ref _packed, -_size);

    /// <summary>What all songs take outside the managed heap, in bytes.</summary>
    public static long Memory => Interlocked.Read(ref _packed) + DecodedMusic.Memory;

    public long Frames => _packets.Frames;

    public (short Left, short Right) this[long frame]
    {
        get
        {
            var decoded = _decoded;
            var piece = DecodedMusic.PieceOf(frame);
            if (!decoded.Has(piece)) Decode(decoded, piece);
            return decoded[frame];
        }
    }

    /// <summary>A decoder leaves half a megabyte of garbage for each second of music.
    /// Whoever can't have that during the song calls this before it.</summary>
    public void DecodeAll()
    {
        var decoded = _decoded;
        if (decoded.IsWhole) return; // it is played again
        using var decoder = Begin();
        for (var i = 0; i < decoded.Pieces && decoded == _decoded; i++) decoded.Read(i, decoder);
    }

    /// <summary>What is still wanted will be decoded again.</summary>
    public void Forget()
    {
        lock (_gate)
        {
            _decoded = new(Frames);
            _decoder = null;
        }
    }

    void Decode(DecodedMusic decoded, int piece)
    {
        lock (_gate)
        {
            if (_decoder == null || _next != piece)
            {
                _decoder ??= Begin();
                _decoder.SeekTo(DecodedMusic.StartOf(piece));
            }
            _next = piece + 1;
            decoded.Read(piece, _decoder);
        }
    }

    StreamDecoder Begin() => new(_packets.FromStart()) { ClipSamples = true };
}
