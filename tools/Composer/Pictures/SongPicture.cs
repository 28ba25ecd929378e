using Composer.Charts;
using Composer.Scores;
using Composer.Synthesis;
using SkiaSharp;

namespace Composer.Pictures;

/// <summary>
/// Draws the waveform, the spectrum and the charts of a song above each other, eight bars in a row, for checking a song without hearing it.
/// </summary>
public static class SongPicture
{
    const int BarsPerRow = 8, Width = 1680, Wave = 50, Tones = 84, Lane = 9;
    static readonly SKColor[] FlickColours = [SKColors.White, SKColors.DeepSkyBlue, SKColors.DeepSkyBlue, SKColors.Orange, SKColors.Orange];

    public static void Draw(Score score, Stereo sound, IReadOnlyList<List<ChartNote>> charts, string path)
    {
        int chartHeight = 3 * Lane + 6, row = Wave + Tones + charts.Count * chartHeight + 26;
        var rows = (score.Bars + BarsPerRow - 1) / BarsPerRow;
        using var bitmap = new SKBitmap(Width, rows * row);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint();
        using var font = new SKFont(SKTypeface.Default, 13);
        canvas.Clear(new SKColor(18, 11, 46));
        var pixelsPerBeat = Width / (BarsPerRow * score.BeatsPerBar);
        double[] edges = [.. Enumerable.Range(0, Tones / 2 + 1).Select(i => 35 * Math.Pow(450, i / (Tones / 2.0)))];

        for (var r = 0; r < rows; r++)
        {
            float top = r * row + 18;
            var firstBeat = r * BarsPerRow * score.BeatsPerBar;
            for (var x = 0; x < Width; x++)
            {
                int from = score.SampleAt(firstBeat + x / pixelsPerBeat), to = score.SampleAt(firstBeat + (x + 1) / pixelsPerBeat);
                if (to >= sound.Length) break;
                float peak = 0;
                for (var i = from; i < to; i++) peak = Math.Max(peak, Math.Abs(sound.Left[i] + sound.Right[i]) * 0.5f);
                Line(x, top + Wave / 2 * (1 - peak), x, top + Wave / 2 * (1 + peak), new SKColor(255, 193, 77));
                if (x % 3 != 0) continue;
                var bands = Spectrum.Bands(sound, (from + to) / 2, edges);
                for (var b = 0; b < bands.Length; b++)
                {
                    var heat = Math.Clamp((bands[b] + 62 + b * 0.4) / 46, 0, 1);
                    double red = 255 * Math.Min(1, heat * 1.6), green = 200 * heat * heat, blue = 210 - 150 * heat;
                    paint.Color = new SKColor((byte)red, (byte)green, (byte)blue);
                    canvas.DrawRect(x, top + Wave + Tones - 2 * b - 2, 3, 2, paint);
                }
            }
            for (var bar = 0; bar < BarsPerRow; bar++)
                foreach (var pulse in score.Metre.Pulses)
                {
                    var x = (float)((bar * score.BeatsPerBar + pulse) * pixelsPerBeat);
                    Line(x, top, x, top + row - 22, new SKColor(255, 255, 255, (byte)(pulse == 0 ? 110 : 35)));
                }
            foreach (var section in score.Sections.Where(s => s.StartBar / BarsPerRow == r))
            {
                paint.Color = SKColors.White;
                var x = (float)((section.StartBeat - firstBeat) * pixelsPerBeat) + 3;
                canvas.DrawText($"{section.StartBar + 1} {section.Name}", x, top - 5, SKTextAlign.Left, font, paint);
            }
            for (var c = 0; c < charts.Count; c++)
            {
                var base_ = top + Wave + Tones + 4 + c * chartHeight;
                foreach (var note in charts[c].Where(n => n.Start >= firstBeat && n.Start < firstBeat + BarsPerRow * score.BeatsPerBar))
                {
                    float x = (float)((note.Start - firstBeat) * pixelsPerBeat), y = base_ + (note.Lane - 1) * Lane;
                    paint.Color = note.Star ? SKColors.Yellow : FlickColours[(int)note.Flick];
                    if (note.IsHold) canvas.DrawRect(x, y + 2, (float)((note.End - note.Start) * pixelsPerBeat), Lane - 5, paint);
                    canvas.DrawRect(x, y, 5, Lane - 1, paint);
                }
            }
        }
        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 90);
        File.WriteAllBytes(path, png.ToArray());

        void Line(float x1, float y1, float x2, float y2, SKColor colour)
        {
            paint.Color = colour;
            canvas.DrawLine(x1, y1, x2, y2 + 0.5f, paint);
        }
    }
}
