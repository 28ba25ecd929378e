using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>
/// Pixels on their way to the graphics card, outside the managed heap: there, gaps as large as pictures would stay behind them.
/// </summary>
sealed unsafe class Pixels : IDisposable
{
    readonly int _length;
    void* _memory;

    /// <summary>Whatever lay there.</summary>
    public Pixels(int length)
    {
        _length = length;
        _memory = NativeMemory.Alloc((nuint)length);
    }

    public Pixels(ReadOnlySpan<byte> rgba) : this(rgba.Length) => rgba.CopyTo(Span);

    ~Pixels() => Free();

    public int Length => _length;
    public Span<byte> Span => new(_memory, _length);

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
