using System.Buffers;
using System.Runtime.InteropServices;
using NVorbis;

namespace Vantor.Sound;

/// <summary>
/// What has been decoded of a song. It lies outside the managed heap, where 25 MB that come and go with each play left gaps as large. The
/// system gives memory only to what is written, so the few bars that menus play take no more than that.
/// </summary>
sealed unsafe class DecodedMusic(long frames)
{
    const int PieceFrames = 8192, PieceSamples = PieceFrames * 2;

    static long _memory;

    readonly bool[] _isThere = new bool[CountPieces(frames)];
    readonly short* _samples = (short*)NativeMemory.Alloc((nuint)CountPieces(frames), PieceSamples * sizeof(short));
    long _size;

    ~DecodedMusic()
    {
        NativeMemory.Free(_samples);
        Interlocked.Add(ref _memory, -_size);
    }

    /// <summary>What all songs take, in bytes.</summary>
    public static long Memory => Interlocked.Read(ref _memory);

    public int Pieces => _isThere.Length;
    public bool IsWhole => Array.IndexOf(_isThere, false) < 0;

    public (short Left, short Right) this[long frame]
    {
        get
        {
            var both = (_samples[frame * 2], _samples[frame * 2 + 1]);
            GC.KeepAlive(this);
            return both;
        }
    }

    public static int PieceOf(long frame) => (int)(frame / PieceFrames);
    public static long StartOf(int piece) => (long)piece * PieceFrames;
    public bool Has(int piece) => Volatile.Read(ref _isThere[piece]);

    /// <summary>Decodes a piece, from where the decoder is. Two threads may do so at once, and come to the same.</summary>
    public void Read(int piece, StreamDecoder decoder)
    {
        var buffer = ArrayPool<short>.Shared.Rent(PieceSamples);
        var samples = buffer.AsSpan(0, PieceSamples);
        samples.Clear();
        SoundClip.Read(decoder, samples);
        lock (_isThere)
            if (!_isThere[piece])
            {
                samples.CopyTo(new(_samples + (long)piece * PieceSamples, PieceSamples));
                Volatile.Write(ref _isThere[piece], true);
                _size += PieceSamples * sizeof(short);
                Interlocked.Add(ref _memory, PieceSamples * sizeof(short));
            }
        ArrayPool<short>.Shared.Return(buffer);
    }

    static int CountPieces(long frames) => (int)((frames + PieceFrames - 1) / PieceFrames);
}
