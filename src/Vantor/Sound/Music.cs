using NVorbis;

namespace Vantor.Sound;

/// <summary>
/// A song's sound, decoded piece by piece when it is first heard: the menus play a few bars of it, and on a machine without a device nobody
/// hears any.
/// </summary>
public sealed class Music
{
    const int PieceFrames = 8192;

    readonly VorbisPackets _packets;
    readonly short[]?[] _pieces;
    // Not a Lock, which allocates when somebody first waits for it: that may be in the middle of a play.
    readonly object _gate = new();
    StreamDecoder? _decoder;
    int _next;
    volatile int _forgotten;

    public Music(byte[] ogg)
    {
        _packets = new(ogg);
        _pieces = new short[(Frames + PieceFrames - 1) / PieceFrames][];
        // What can't be decoded at all should say so when it is loaded, not when it is heard.
        _decoder = Begin();
        if (_decoder.SampleRate != ISoundOutput.Rate)
            throw new InvalidDataException($"Music needs {ISoundOutput.Rate} samples a second; this has {_decoder.SampleRate}.");
    }

    public long Frames => _packets.Frames;

    /// <summary>Left and right.</summary>
    public ReadOnlySpan<short> this[long frame] => GetPiece((int)(frame / PieceFrames)).AsSpan((int)(frame % PieceFrames) * 2, 2);

    /// <summary>A decoder leaves half a megabyte of garbage for each second of music.
    /// Whoever can't have that during the song calls this before it.</summary>
    public void DecodeAll()
    {
        if (Array.IndexOf(_pieces, null) < 0) return; // it is played again
        var forgotten = _forgotten;
        using var decoder = Begin();
        for (var i = 0; i < _pieces.Length && forgotten == _forgotten; i++)
        {
            var piece = Read(decoder);
            _pieces[i] ??= piece;
        }
    }

    /// <summary>What is still wanted will be decoded again.</summary>
    public void Forget()
    {
        lock (_gate)
        {
            _forgotten++;
            Array.Clear(_pieces);
            _decoder = null;
        }
    }

    short[] GetPiece(int index)
    {
        if (_pieces[index] is { } known) return known;
        lock (_gate)
        {
            if (_decoder == null || _next != index)
            {
                _decoder ??= Begin();
                _decoder.SeekTo((long)index * PieceFrames);
            }
            _next = index + 1;
            return _pieces[index] = Read(_decoder);
        }
    }

    StreamDecoder Begin() => new(_packets.FromStart()) { ClipSamples = true };

    static short[] Read(StreamDecoder decoder)
    {
        var piece = new short[PieceFrames * 2];
        SoundClip.Read(decoder, piece);
        return piece;
    }
}
