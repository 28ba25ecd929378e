using System.Runtime.InteropServices;

namespace Vantor;

/// <summary>
/// Something large that comes and goes, such as pixels on their way to the graphics card or a song's file, outside the managed heap: there,
/// gaps as large would stay behind it.
/// </summary>
sealed unsafe class NativeBytes : IDisposable
{
    readonly int length;
    byte* memory;

    /// <summary>Whatever lay there.</summary>
    public NativeBytes(int length)
    {
        this.length = length;
        memory = (byte*)NativeMemory.Alloc((nuint)length);
    }

    public NativeBytes(ReadOnlySpan<byte> bytes) : this(bytes.Length) => bytes.CopyTo(Span);

    ~NativeBytes() => Free();

    public int Length => length;
    public Span<byte> Span => new(memory, length);

    /// <summary>For those who hold nothing else of this: a span doesn't keep it alive.</summary>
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
