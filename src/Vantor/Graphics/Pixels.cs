using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>
/// Pixels on their way to the graphics card, outside the managed heap: there, gaps as large as pictures would stay behind them.
/// </summary>
sealed unsafe class Pixels : IDisposable
{
    readonly int _length;
    void* _memory;

    public Pixels(ReadOnlySpan<byte> rgba)
    {
        _length = rgba.Length;
        _memory = NativeMemory.Alloc((nuint)_length);
        rgba.CopyTo(new(_memory, _length));
    }

    ~Pixels() => Free();

    public ReadOnlySpan<byte> Span => new(_memory, _length);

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
