using System.Buffers;
using System.Runtime.InteropServices;
using NVorbis;

namespace Vantor.Sound;

/// <summary>
/// The decoded part of a song. Its memory is outside the managed heap, in which each song would leave a gap of 25 MB. The system only
/// provides memory for parts that are written, so the few bars that menus play take little memory.
/// </summary>
sealed unsafe class DecodedMusic(long frames)
{
    const int PieceFrames = 8192, PieceSamples = PieceFrames * 2;

    static long memory;

    readonly bool[] isThere = new bool[CountPieces(frames)];
    readonly short* samples = (short*)NativeMemory.Alloc((nuint)CountPieces(frames), PieceSamples * sizeof(short));
    long size;

    ~DecodedMusic()
    {
        NativeMemory.Free(samples);
        Interlocked.Add(ref memory, -size);
    }

    /// <summary>The memory of the decoded parts of all songs, in bytes.</summary>
    public static long Memory => Interlocked.Read(ref memory);

    public int Pieces => isThere.Length;
    public bool IsWhole => Array.IndexOf(isThere, false) < 0;

    public (short Left, short Right) this[long frame]
    {
        get
        {
            var both = (samples[frame * 2], samples[frame * 2 + 1]);
            GC.KeepAlive(this);
            return both;
        }
    }

    public static int PieceOf(long frame) => (int)(frame / PieceFrames);
    public static long StartOf(int piece) => (long)piece * PieceFrames;
    public bool Has(int piece) => Volatile.Read(ref isThere[piece]);

    /// <summary>
    /// Decodes one part of the song, starting at the decoder's position. Two threads may decode the same part at the same time, since the
    /// result is the same.
    /// </summary>
    public void Read(int piece, StreamDecoder decoder)
    {
        var buffer = ArrayPool<short>.Shared.Rent(PieceSamples);
        var decoded = buffer.AsSpan(0, PieceSamples);
        decoded.Clear();
        SoundClip.Read(decoder, decoded);
        lock (isThere)
            if (!isThere[piece])
            {
                decoded.CopyTo(new(samples + (long)piece * PieceSamples, PieceSamples));
                Volatile.Write(ref isThere[piece], true);
                size += PieceSamples * sizeof(short);
                Interlocked.Add(ref memory, PieceSamples * sizeof(short));
            }
        ArrayPool<short>.Shared.Return(buffer);
    }

    static int CountPieces(long frames) => (int)((frames + PieceFrames - 1) / PieceFrames);
}
