using SkiaSharp;

namespace Vantor.Graphics;

public enum WrapMode : byte { Clamp, Repeat, Mirror }

/// <summary>
/// How a picture is stored on the graphics card. If it is compressed, it takes a quarter of the memory, and loses some of its colours.
/// </summary>
public enum TextureCompression : byte { None, Fast, Fine }

/// <summary>
/// A picture. Its colours are multiplied by their alpha, so that edges stay clean when it is scaled. It is uploaded to the graphics card
/// when it is first drawn, so any thread may create one.
/// </summary>
public partial class Texture : Asset
{
    static Texture() => Assets.Register<Texture>(Load, "art", ".vector", ".png", ".jpg", ".jpeg", ".webp", ".svg");

    /// <summary>The width and height of an atlas page, in pixels. The glyphs' atlas can become larger.</summary>
    public const int PageSize = 1024;

    static Texture? white;
    static long memory;

    readonly bool mipmaps;
    readonly Lock gate = new();
    readonly List<(int X, int Y, int Width, int Height, NativeBytes Pixels)> patches = [];
    NativeBytes? pixels;
    int handle;
    IGraphicsDevice? device;
    WrapMode wrap;
    TextureCompression compression;
    bool smooth = true, staleMipmaps;

    /// <summary>Creates a texture from RGBA pixels, with the rows from the bottom up. Without pixels, it is transparent.</summary>
    public Texture(int width, int height, ReadOnlySpan<byte> rgba = default, bool mipmaps = false)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(height);
        Width = width;
        Height = height;
        this.mipmaps = mipmaps;
        FileSize = (width, height);
        Interlocked.Add(ref memory, Size);
        if (!rgba.IsEmpty) SetPixels(rgba);
        if (Size >= LeastFolded && this is not RenderTexture) AddFoldable();
    }

    ~Texture() => Release();

    /// <summary>The number of mipmaps, including the picture itself.</summary>
    public int MipmapCount => mipmaps ? int.Log2(Math.Max(Width, Height)) + 1 : 1;

    /// <summary>The memory of all textures outside the managed heap, in bytes.</summary>
    public static long Memory => Interlocked.Read(ref memory);
    long Size => (long)Width * Height * 4;

    public int Width { get; }
    public int Height { get; }
    /// <summary>
    /// The size of the picture in its file, in pixels. The texture itself may be smaller, since large pictures from outside the game are
    /// scaled down.
    /// </summary>
    public (int Width, int Height) FileSize { get; private set; }
    /// <summary>
    /// Always false, so that a song's cover is freed after the song. Textures that are always needed are kept by their materials.
    /// </summary>
    internal override bool StaysLoaded => false;

    public WrapMode Wrap
    {
        get => wrap;
        set { wrap = value; if (handle != 0) device!.SetSampling(handle, wrap, smooth); }
    }

    public bool Smooth
    {
        get => smooth;
        set { smooth = value; if (handle != 0) device!.SetSampling(handle, wrap, smooth); }
    }

    public void SetPixels(ReadOnlySpan<byte> rgba) => SetPixels(0, 0, Width, Height, rgba);

    public void SetPixels(int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        if (x < 0 || y < 0 || width < 0 || height < 0 || x + width > Width || y + height > Height || rgba.Length != width * height * 4)
            throw new ArgumentException($"{rgba.Length} bytes don't fill {width} x {height} pixels at {x}, {y} of {Width} x {Height}.");

        lock (gate)
        {
            folding = null;
            if (handle != 0)
            {
                if (MainThread.IsCurrent) Write(x, y, width, height, rgba);
                else patches.Add((x, y, width, height, new(rgba)));
                return;
            }

            if (rgba.Length == Width * Height * 4)
            {
                ForgetFolded();
                pixels?.Dispose();
                pixels = new(rgba);
                ForgetPatches();
            }
            // Only the changed part is stored, since most of an atlas stays empty for a long time.
            else patches.Add((x, y, width, height, new(rgba)));
        }
    }

    void ForgetPatches()
    {
        foreach (var patch in patches) patch.Pixels.Dispose();
        patches.Clear();
    }

    void Write(int x, int y, int width, int height, ReadOnlySpan<byte> rgba)
    {
        device!.WriteTexture(handle, x, y, width, height, rgba);
        staleMipmaps = mipmaps;
    }

    /// <summary>Returns the pixels in RGBA order, with the rows from the bottom up.</summary>
    public byte[] ReadPixels()
    {
        var rgba = new byte[Width * Height * 4];
        ReadPixels(rgba);
        return rgba;
    }

    void ReadPixels(Span<byte> rgba)
    {
        if (handle != 0)
        {
            device!.ReadTexture(handle, Width, Height, rgba);
            return;
        }

        // Without the lock, the main thread could draw the texture meanwhile, and free the pixels that are read here.
        lock (gate)
        {
            Unfold();
            if (pixels is null) rgba.Clear();
            else pixels.Span.CopyTo(rgba);

            foreach (var p in patches)
                for (var row = 0; row < p.Height; row++)
                    p.Pixels.Span.Slice(row * p.Width * 4, p.Width * 4).CopyTo(rgba[(((p.Y + row) * Width + p.X) * 4)..]);
        }
        GC.KeepAlive(this); // keeps the pixels alive, too
    }

    NativeBytes CopyPixels()
    {
        NativeBytes copy = new(Width * Height * 4);
        ReadPixels(copy.Span);
        return copy;
    }

    public Texture Copy()
    {
        using var pixels = CopyPixels();
        return new(Width, Height, pixels.Span, mipmaps) { Name = Name, Wrap = Wrap, Smooth = Smooth };
    }

    /// <summary>
    /// Compresses the texture: at once if called on the main thread, otherwise when the texture is first drawn. Pixels shouldn't be written
    /// to it afterwards.
    /// </summary>
    public void Compress(TextureCompression compression)
    {
        this.compression = compression;
        if (handle != 0)
        {
            pixels = CopyPixels();
            Unload();
        }
        if (MainThread.IsCurrent) GetHandle(Drawing.Device);
    }

    /// <summary>Frees the texture's memory at once. It must not be drawn afterwards.</summary>
    public void Destroy()
    {
        if (IsDestroyed) return;
        Release();
        IsDestroyed = true;
        GC.SuppressFinalize(this);
    }

    internal int GetHandle(IGraphicsDevice device)
    {
        lastUse = Environment.TickCount64;
        if (handle == 0 || this.device != device) Upload(device);
        if (patches.Count > 0)
        {
            lock (gate)
            {
                foreach (var p in patches) Write(p.X, p.Y, p.Width, p.Height, p.Pixels.Span);
                ForgetPatches();
            }
        }
        if (staleMipmaps) device.MakeMipmaps(handle);
        staleMipmaps = false;
        return handle;
    }

    void Upload(IGraphicsDevice device)
    {
        lock (gate)
        {
            Unfold();
            this.device = device;
            handle = device.CreateTexture(Width, Height, mipmaps, pixels is null ? default : pixels.Span, compression);
            // Render textures are already clear.
            if (pixels is null && this is not RenderTexture) Clear();
            device.SetSampling(handle, wrap, smooth);
            pixels?.Dispose();
            pixels = null;
        }
    }

    void Clear()
    {
        const int Rows = 64;
        var nothing = new byte[Width * Math.Min(Rows, Height) * 4];
        for (var y = 0; y < Height; y += Rows)
        {
            var rows = Math.Min(Rows, Height - y);
            device!.WriteTexture(handle, 0, y, Width, rows, nothing.AsSpan(0, Width * rows * 4));
        }
    }

    private protected virtual void Release()
    {
        ForgetFolded();
        Interlocked.Add(ref memory, -Size);
        pixels?.Dispose();
        pixels = null;
        Unload();
    }

    void Unload()
    {
        if (handle != 0) PendingDeletions.Add(device!, PendingDeletions.Kind.Texture, handle);
        handle = 0;
    }

    /// <summary>Decodes a PNG, JPEG or WebP picture. Null if the bytes don't contain one.</summary>
    /// <param name="maxSide">
    /// The maximum width and height, for pictures from outside the game. Larger pictures are scaled down. The result is null if the picture
    /// would still take too much memory.
    /// </param>
    public static Texture? Decode(ReadOnlySpan<byte> file, int maxSide = int.MaxValue)
    {
        using var bitmap = SpriteLoader.Decode(file, maxSide, out var full);
        if (bitmap == null) return null;
        var texture = From(bitmap);
        texture.FileSize = (full.Width, full.Height);
        return texture;
    }

    static Texture From(SKBitmap bitmap, bool mipmaps = false)
    {
        var rgba = bitmap.GetPixelSpan();
        FlipRows(rgba, bitmap.Height);
        return new(bitmap.Width, bitmap.Height, rgba, mipmaps);
    }

    /// <summary>Loads a shipped texture with mipmaps, since it is used on 3D objects, which may be far away.</summary>
    static Texture Load(string id, byte[] file)
    {
        if (Drawing.IsUnseen)
        {
            var (width, height) = SpriteLoader.SizeOf(file);
            return new(width, height, mipmaps: true);
        }
        using var bitmap = SpriteLoader.Read(id, file) ?? throw new InvalidDataException("it holds no picture.");
        return From(bitmap, mipmaps: true);
    }

    public byte[] EncodePng() => Encode(SKEncodedImageFormat.Png, 100);

    public byte[] EncodeJpeg(int quality) => Encode(SKEncodedImageFormat.Jpeg, quality);

    unsafe byte[] Encode(SKEncodedImageFormat format, int quality)
    {
        var info = new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var rgba = CopyPixels();
        FlipRows(rgba.Span, Height);
        fixed (byte* pixels = rgba.Span)
        {
            using var pixmap = new SKPixmap(info, (nint)pixels);
            using var data = pixmap.Encode(format, quality) ?? throw new InvalidOperationException($"{this} can't be written as {format}.");
            return data.ToArray();
        }
    }

    /// <summary>
    /// Reverses the order of rows within the array: pictures are stored from the top down, and textures from the bottom up.
    /// </summary>
    internal static void FlipRows(Span<byte> rgba, int height)
    {
        var stride = rgba.Length / height;
        var row = new byte[stride];
        for (int top = 0, bottom = height - 1; top < bottom; top++, bottom--)
        {
            Span<byte> upper = rgba.Slice(top * stride, stride), lower = rgba.Slice(bottom * stride, stride);
            upper.CopyTo(row);
            lower.CopyTo(upper);
            row.CopyTo(lower);
        }
    }

    public static Texture White => white ? white : white = new(1, 1, [255, 255, 255, 255]) { Name = "White" };
    internal static void Forget() => white = null;
}
