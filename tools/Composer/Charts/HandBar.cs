namespace Composer.Charts;

/// <summary>
/// A bar of a chart written by hand: words share the bar evenly. "2" touches lane 2, "13" two lanes at once, "-" keeps
/// holding, "." rests, and a sign behind a lane is a swipe: &lt; &gt; ^ v.
/// </summary>
public static class HandBar
{
    public static IEnumerable<ChartNote> Read(string text, int bar)
    {
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        double step = 4.0 / words.Length;
        for (int i = 0; i < words.Length; i++)
        {
            if (words[i] is "." or "-") continue;
            double start = bar * 4 + i * step;
            int held = 0;
            while (i + held + 1 < words.Length && words[i + held + 1] == "-") held++;
            double end = held == 0 ? start + 0.25 : start + held * step;
            Flick flick = words[i][^1] switch
            {
                '<' => Flick.Left,
                '>' => Flick.Right,
                '^' => Flick.Up,
                'v' => Flick.Down,
                _ => Flick.None,
            };
            foreach (char lane in words[i].Where(char.IsDigit))
            {
                if (lane is < '1' or > '3') throw new FormatException($"No such lane: {lane}");
                yield return new ChartNote(start, end, lane - '0', flick);
            }
        }
    }
}
