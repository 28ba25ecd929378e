namespace Composer.Charts;

/// <summary>
/// A bar of a chart written by hand: words share the bar evenly. "2" touches lane 2, "13" two lanes at once, "-" keeps
/// holding, "." rests, and a sign after a lane is a swipe: &lt; &gt; ^ v.
/// </summary>
public static class HandBar
{
    public static IEnumerable<ChartNote> Read(string text, int bar, double beatsPerBar)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var step = beatsPerBar / words.Length;

        for (var i = 0; i < words.Length; i++)
        {
            if (words[i] is "." or "-") continue;
            var start = bar * beatsPerBar + i * step;
            var held = 0;
            while (i + held + 1 < words.Length && words[i + held + 1] == "-") held++;
            var end = held == 0 ? start + 0.25 : start + held * step;

            var flick = words[i][^1] switch
            {
                '<' => Flick.Left,
                '>' => Flick.Right,
                '^' => Flick.Up,
                'v' => Flick.Down,
                _ => Flick.None,
            };

            var lanes = flick == Flick.None ? words[i] : words[i][..^1];
            if (lanes == "" || lanes.Any(static lane => lane is < '1' or > '3'))
                throw new FormatException($"The bar \"{text.Trim()}\": \"{words[i]}\" names no lanes from 1 to 3");
            foreach (var lane in lanes) yield return new ChartNote(start, end, lane - '0', flick);
        }
    }
}
