using Composer.Scores;

namespace Composer.Charts;

/// <summary>A bar whose tune was played before, with the touches that it had then. MayGrow allows more notes.</summary>
public readonly record struct KnownBar(double Start, double End, ChartNote[] Touches, bool MayGrow);

/// <summary>
/// Remembers how a tune was played when it came first. When it returns, it is played in the same way, so that players learn it. A chorus
/// that takes up a verse's tune may add notes to it, and so may the last chorus.
/// </summary>
public sealed class Recall(Score score)
{
    readonly string?[] tunes = Tunes.Read(score);
    // Every second bar counts as an answer, and is remembered separately: it may have more notes, even if its tune is the same.
    readonly Dictionary<(string Tune, bool IsPeak, bool IsAnswer), ChartNote[]> known = [];

    public IEnumerable<KnownBar> Remember(Section section)
    {
        var isPeak = ImpactRule.IsPeak(section);
        var isLast = section == score.Sections.LastOrDefault(ImpactRule.IsPeak);
        for (var bar = 0; bar < section.Bars; bar++)
        {
            if (tunes[section.StartBar + bar] is not { } tune) continue;
            var isNew = !known.TryGetValue((tune, isPeak, bar % 2 == 1), out var touches);
            if (isNew && !known.TryGetValue((tune, !isPeak, bar % 2 == 1), out touches)) continue;
            var start = section.BeatAt(bar);
            yield return new(start, section.BeatAt(bar + 1), [.. touches!.Select(touch => Move(touch, start))], isLast || isNew && isPeak);
        }
    }

    public void Learn(Section section, IReadOnlyList<ChartNote> chart)
    {
        for (var bar = 0; bar < section.Bars; bar++)
        {
            double from = section.BeatAt(bar), to = section.BeatAt(bar + 1);
            if (tunes[section.StartBar + bar] is { } tune)
                known.TryAdd((tune, ImpactRule.IsPeak(section), bar % 2 == 1),
                    [.. chart.Where(note => note.Start >= from - 0.01 && note.Start < to - 0.01).Select(note => Move(note, -from))]);
        }
    }

    static ChartNote Move(ChartNote note, double beats) => note with { Start = note.Start + beats, End = note.End + beats };
}
