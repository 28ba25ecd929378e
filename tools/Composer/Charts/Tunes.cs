using Composer.Scores;

namespace Composer.Charts;

/// <summary>
/// Knows when a tune comes back. A bar's tune is what its leading instrument plays there: when, and how it rises and falls, in whatever key.
/// </summary>
public static class Tunes
{
    /// <summary>The tune of each bar of the song; nothing where nobody leads, or the leader only holds.</summary>
    public static string?[] Read(Score score)
    {
        var tunes = new string?[score.Bars];
        foreach (var section in score.Sections)
        {
            string[] leaders = [.. (section.Ask("play").LastOrDefault() ?? []).Where(static name => name != "/")];
            for (var bar = 0; bar < section.Bars; bar++)
            {
                double from = section.BeatAt(bar) - 0.01, to = section.BeatAt(bar + 1) - 0.01;
                tunes[section.StartBar + bar] = leaders
                    .Select(leader => Write([.. score.Notes[leader].Where(note => note.Start >= from && note.Start < to)], from + 0.01))
                    .FirstOrDefault(static tune => tune != null);
            }
        }
        return tunes;
    }

    static string? Write(Note[] notes, double from) => notes.Length == 0 ? null : string.Join(
        ' ', notes.Select(note => FormattableString.Invariant($"{note.Start - from:0.##}:{note.Pitch - notes[0].Pitch:0}")));
}
