using System.Text;
using SkiaSharp;
using Vantor.Tests.Core;
using Vantor.UI;

namespace Vantor.Tests.UI;

public sealed class VideoPlayerTests : EngineTest
{
    /// <summary>Creates an animated WebP. Each picture has one colour, and is shown for a tenth of a second.</summary>
    static byte[] MakeFilm(params SKColor[] colours)
    {
        List<byte> content = [.. "WEBP"u8, .. Chunk("VP8X", [2, 0, 0, 0, 7, 0, 0, 3, 0, 0]), .. Chunk("ANIM", new byte[6])];
        foreach (var colour in colours)
        {
            using SKBitmap picture = new(8, 4);
            picture.Erase(colour);
            using var encoded = picture.PeekPixels().Encode(new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossless, 100));
            content.AddRange(Chunk("ANMF", [0, 0, 0, 0, 0, 0, 7, 0, 0, 3, 0, 0, 100, 0, 0, 0, .. encoded!.ToArray()[12..]]));
        }
        return Chunk("RIFF", [.. content]);
    }

    static byte[] Chunk(string name, byte[] data) =>
        [.. Encoding.ASCII.GetBytes(name), .. BitConverter.GetBytes(data.Length), .. data, .. new byte[data.Length % 2]];

    [Fact]
    public void A_film_shows_all_its_pictures_in_order_and_then_starts_again()
    {
        var player = new SceneObject("Film").Add<VideoPlayer>();
        Assert.False(player.Open([1, 2, 3]));
        Assert.True(player.Open(MakeFilm(SKColors.Red, SKColors.Lime, SKColors.Blue)));
        Assert.Equal((8, 4, 0.3f), (player.Texture!.Width, player.Texture.Height, player.Length));
        player.Play();
        List<string> seen = [];
        // The film's pictures come from another thread, and may be late on a busy machine.
        FramesUntil(() =>
        {
            var pixel = Convert.ToHexString(player.Texture.ReadPixels().AsSpan(0, 3));
            if (seen.LastOrDefault() != pixel) seen.Add(pixel);
            return seen.Count == 4;
        });
        Assert.Equal(["FF0000", "00FF00", "0000FF", "FF0000"], seen);
    }

    [Theory]
    [InlineData(0.25f, 100)]
    [InlineData(1, 2.5f)]
    [InlineData(0.5f, 4)]
    public void A_film_can_be_decoded_at_a_smaller_size(float scale, float room)
    {
        var player = new SceneObject("Film").Add<VideoPlayer>();
        Assert.True(player.Open(MakeFilm(SKColors.Red, SKColors.Lime), scale, room));
        Assert.Equal((2, 1), (player.Texture!.Width, player.Texture.Height));
        Assert.Equal("FF0000FFFF0000FF", Convert.ToHexString(player.Texture.ReadPixels()));
    }
}
