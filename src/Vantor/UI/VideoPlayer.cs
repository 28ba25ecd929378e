using SkiaSharp;
using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>
/// Plays a film without sound (an animated WebP) on a texture. Each picture is decoded on another thread while the previous one is shown.
/// </summary>
public sealed class VideoPlayer : Component
{
    FrameDecoder? film;
    Task? decoding;
    double changesAt;
    int next;

    /// <summary>The path of a shipped film. Other films are opened with <see cref="Open"/>.</summary>
    [Authored] public string Clip { get; set; } = "";
    [Authored] public bool PlaysAtStart { get; set; }

    public Texture? Texture { get; private set; }
    public bool IsPrepared => film != null;
    public bool IsPlaying { get; private set; }
    /// <summary>The film's length in seconds.</summary>
    public float Length => film?.Length ?? 0;

    protected override void OnStarted()
    {
        if (Clip != "" && !IsPrepared && Assets.ReadFile(Clip) is { } file) Open(file);
        if (PlaysAtStart) Play();
    }

    /// <summary>Opens a film, and shows its first picture. False if the file contains no film.</summary>
    /// <param name="scale">
    /// The fraction of the film's size at which it is drawn. Smaller pictures take less time, since each of them is sent to the graphics
    /// card.
    /// </param>
    /// <param name="room">The width in pixels at which the film is shown. Larger pictures would show no more detail.</param>
    public bool Open(ReadOnlySpan<byte> file, float scale = 1, float room = float.MaxValue)
    {
        Close();
        film = FrameDecoder.Read(file, scale, room);
        if (film == null) return false;
        Texture = new(film.Width, film.Height, film.Picture);
        next = 0;
        DecodeNext();
        return true;
    }

    public void Play()
    {
        if (film == null || IsPlaying) return;
        IsPlaying = true;
        changesAt = Time.Now + film.GetSeconds(Math.Max(0, next - 1));
    }

    public void Pause() => IsPlaying = false;

    void DecodeNext()
    {
        var film = this.film!;
        var index = (next + 1) % film.Count;
        next = index;
        decoding = Task.Run(() => film.Decode(index));
    }

    protected override void OnUpdate()
    {
        if (!IsPlaying || Time.Now < changesAt || decoding is not { IsCompleted: true }) return;
        Texture!.SetPixels(film!.Picture);
        // After a long frame, the film continues from here, and doesn't catch up.
        changesAt = Math.Max(changesAt, Time.Now - 0.1) + film.GetSeconds(next);
        DecodeNext();
    }

    protected override void OnDestroyed() => Close();

    void Close()
    {
        var film = this.film;
        if (film != null) (decoding ?? Task.CompletedTask).ContinueWith(_ => film.Dispose(), TaskScheduler.Default);
        if (Texture is { IsDestroyed: false } shown) shown.Destroy();
        this.film = null;
        decoding = null;
        Texture = null;
        IsPlaying = false;
    }

    /// <summary>Decodes the pictures of a film. Each of them depends on the previous one.</summary>
    sealed class FrameDecoder(SKCodec codec, SKBitmap canvas, SKBitmap shown) : IDisposable
    {
        const int MostPixels = 8 << 20;
        /// <summary>Used if the file specifies no duration for a picture, or one of at most 10 ms. Browsers use the same value.</summary>
        const int UsualMilliseconds = 100;

        readonly SKCodecFrameInfo[] frames = codec.FrameInfo;
        int present = -1;

        public int Width => shown.Width;
        public int Height => shown.Height;
        public int Count => frames.Length;
        public float Length => Enumerable.Range(0, Count).Sum(GetSeconds);
        /// <summary>The pixels of the decoded picture, with the rows from the bottom up.</summary>
        public byte[] Picture { get; } = new byte[shown.ByteCount];

        public static FrameDecoder? Read(ReadOnlySpan<byte> file, float scale, float room)
        {
            var codec = SKCodec.Create(SKData.CreateCopy(file));
            if (codec == null || codec.FrameCount == 0 || (long)codec.Info.Width * codec.Info.Height > MostPixels)
            {
                codec?.Dispose();
                return null;
            }
            SKImageInfo info = new(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
            SKBitmap canvas = new(info);
            var width = Math.Max(1, (int)(scale * Math.Min(room, info.Width)));
            FrameDecoder film = new(
                codec, canvas, width >= info.Width ? canvas : new(info.WithSize(width, Math.Max(1, width * info.Height / info.Width))));
            film.Decode(0);
            return film;
        }

        public float GetSeconds(int index) => (frames[index].Duration > 10 ? frames[index].Duration : UsualMilliseconds) / 1000f;

        public void Decode(int index)
        {
            var prior = frames[index].RequiredFrame >= 0 && present == index - 1 ? present : -1;
            codec.GetPixels(canvas.Info, canvas.GetPixels(), new SKCodecOptions(index, prior));
            present = index;
            if (shown != canvas) canvas.ScalePixels(shown, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            var rows = shown.GetPixelSpan();
            var length = shown.RowBytes;
            for (var y = 0; y < Height; y++) rows.Slice(y * length, length).CopyTo(Picture.AsSpan((Height - 1 - y) * length));
        }

        public void Dispose()
        {
            codec.Dispose();
            canvas.Dispose();
            shown.Dispose();
        }
    }
}
