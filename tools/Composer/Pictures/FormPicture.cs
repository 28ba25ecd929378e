using Composer.Scores;
using SkiaSharp;

namespace Composer.Pictures;

/// <summary>
/// Draws a song's form by comparing every bar with every other: pairs that sound alike are dark. Repeats show as stripes beside the
/// diagonal, sections as squares on it.
/// </summary>
public static class FormPicture
{
    const int Side = 700;

    public static void Draw(Score score, double[][] bars, string path)
    {
        var cell = Side / (float)bars.Length;
        using var bitmap = new SKBitmap(Side, Side);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint();
        using var font = new SKFont(SKTypeface.Default, 13);

        for (var x = 0; x < bars.Length; x++)
            for (var y = 0; y < bars.Length; y++)
            {
                var heat = (float)Math.Clamp(SoundProfile.Distance(bars[x], bars[y]) / 12, 0, 1);
                paint.Color = SKColor.FromHsl(260 - 220 * heat, 80, 12 + 65 * heat);
                canvas.DrawRect(x * cell, y * cell, cell + 0.5f, cell + 0.5f, paint);
            }

        paint.Color = SKColors.White;
        foreach (var section in score.Sections)
        {
            var at = section.StartBar * cell;
            canvas.DrawLine(at, 0, at, Side, paint);
            canvas.DrawLine(0, at, Side, at, paint);
            canvas.DrawText(section.Name, at + 3, at + 14, SKTextAlign.Left, font, paint);
        }

        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 90);
        File.WriteAllBytes(path, png.ToArray());
    }
}
