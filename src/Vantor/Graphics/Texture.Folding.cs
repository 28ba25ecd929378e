using System.IO.Compression;

namespace Vantor.Graphics;

/// <summary>
/// Where the CPU draws, textures are in the game's own memory: 50 MB, most of them for screens that aren't shown. Such textures are folded,
/// which means compressed in memory to a small part of their size. When they are next drawn, they are decompressed within a few
/// milliseconds.
/// </summary>
public partial class Texture
{
    const int LeastFolded = 128 << 10;

    static readonly List<WeakReference<Texture>> Foldable = [];

    long lastUse = Environment.TickCount64;
    /// <summary>The compression that is running in the background. The texture can still be drawn meanwhile.</summary>
    Task<NativeBytes>? folding;
    NativeBytes? folded;

    void AddFoldable()
    {
        lock (Foldable) Foldable.Add(new(this));
    }

    /// <summary>
    /// Compresses the next texture that wasn't drawn for this long. Only one at a time, since compressing needs memory itself.
    /// </summary>
    public static void FoldUnused(TimeSpan since)
    {
        if (!Engine.Platform.Facts.DrawsByProcessor) return;
        var start = Environment.TickCount64 - (long)since.TotalMilliseconds;
        lock (Foldable)
        {
            Foldable.RemoveAll(static texture => !texture.TryGetTarget(out var there) || there.IsDestroyed);
            foreach (var texture in Foldable)
                if (texture.TryGetTarget(out var there) && there.Fold(start)) return;
        }
    }

    /// <summary>
    /// Compresses all textures that weren't drawn for this long, and waits for the end. This takes up to a fifth of a second.
    /// </summary>
    public static void FoldAllUnused(TimeSpan since)
    {
        if (!Engine.Platform.Facts.DrawsByProcessor) return;
        var start = Environment.TickCount64 - (long)since.TotalMilliseconds;
        WeakReference<Texture>[] all;
        lock (Foldable) all = [.. Foldable];
        foreach (var texture in all)
            while (texture.TryGetTarget(out var there) && !there.IsDestroyed && there.Fold(start)) there.folding?.Wait();
    }

    /// <param name="start">A texture that was drawn after this time isn't compressed.</param>
    /// <returns>Whether the texture is being compressed, or has just been compressed.</returns>
    bool Fold(long start)
    {
        lock (gate)
        {
            var isUsed = lastUse > start;
            var isThere = handle != 0 ? device == Drawing.Device : pixels != null;
            if (isUsed || !isThere || patches.Count > 0 || compression != TextureCompression.None)
            {
                folding = null;
                return false;
            }

            if (folding == null)
            {
                var rgba = new NativeBytes((int)Size);
                if (handle != 0) device!.ReadTexture(handle, Width, Height, rgba.Span);
                else pixels!.Span.CopyTo(rgba.Span);
                folding = Task.Run(() => Fold(rgba));
            }
            if (!folding.IsCompleted) return true;

            folded = folding.Result;
            folding = null;
            pixels?.Dispose();
            pixels = null;
            Unload();
            Interlocked.Add(ref memory, folded.Length - Size);
            return true;
        }
    }

    static NativeBytes Fold(NativeBytes rgba)
    {
        using var all = rgba;
        using NativeBytes room = new(BrotliEncoder.GetMaxCompressedLength(rgba.Length));
        BrotliEncoder.TryCompress(rgba.Span, room.Span, out var length, quality: 1, window: 22);
        return new(room.Span[..length]);
    }

    void Unfold()
    {
        if (folded == null) return;
        NativeBytes rgba = new((int)Size);
        BrotliDecoder.TryDecompress(folded.Span, rgba.Span, out _);
        ForgetFolded();
        pixels = rgba;
    }

    void ForgetFolded()
    {
        if (folded == null) return;
        Interlocked.Add(ref memory, Size - folded.Length);
        folded.Dispose();
        folded = null;
    }
}
