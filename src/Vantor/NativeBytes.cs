using System.Runtime.InteropServices;

namespace Vantor;

/// <summary>
/// A large buffer for a short time, outside the managed heap: for pixels that are uploaded to the graphics card, or a song's file, for
/// example. In the managed heap, it would leave a large gap.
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

    /// <summary>Reads a byte. Unlike access through a span, this keeps the buffer from being garbage-collected meanwhile.</summary>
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
