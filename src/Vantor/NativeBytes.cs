using System.Runtime.InteropServices;

namespace Vantor;

/// <summary>
/// Something large that comes and goes, such as pixels on their way to the graphics card or a song's file, outside the managed heap: there,
/// gaps as large would stay behind it.
/// </summary>
sealed unsafe class NativeBytes : IDisposable
{
    readonly int _length;
    byte* _memory;

    /// <summary>Whatever lay there.</summary>
    public NativeBytes(int length)
    {
        _length = length;
        _memory = (byte*)NativeMemory.Alloc((nuint)length);
    }

    public NativeBytes(ReadOnlySpan<byte> bytes) : this(bytes.Length) => bytes.CopyTo(Span);

    ~NativeBytes() => Free();

    public int Length => _length;
    public Span<byte> Span => new(_memory, _length);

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
        NativeMemory.Free(_memory);
        _memory = null;
    }
}
