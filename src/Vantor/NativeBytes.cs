using System.Runtime.InteropServices;

namespace Vantor;

/// <summary>
/// A large, short-lived buffer outside the managed heap, such as pixels on their way to the graphics card or a song's file. In the managed
/// heap, it would leave a gap as large.
/// </summary>
sealed unsafe class NativeBytes : IDisposable
{
    readonly int length;
    byte* memory;

    /// <summary>Allocates the buffer with undefined content.</summary>
    public NativeBytes(int length)
    {
        this.length = length;
        memory = (byte*)NativeMemory.Alloc((nuint)length);
    }

    public NativeBytes(ReadOnlySpan<byte> bytes) : this(bytes.Length) => bytes.CopyTo(Span);

    ~NativeBytes() => Free();

    public int Length => length;
    public Span<byte> Span => new(memory, length);

    /// <summary>Reads a byte. Unlike a span, this keeps the buffer alive meanwhile.</summary>
    public byte this[int index]
    {
        get
        {
            var value = Span[index];
            GC.KeepAlive(this);
            return value;
        }
    }

    public void Dispose()
    {
        Free();
        GC.SuppressFinalize(this);
    }

    void Free()
    {
        NativeMemory.Free(memory);
        memory = null;
    }
}
