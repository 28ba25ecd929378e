using Composer.Scores;

namespace Composer.Charts;

/// <summary>
/// Recognises tunes that return. A bar's tune consists of the notes that its leading instrument plays, as they were written before the
/// section was transposed, and of their times.
/// </summary>
public static class Tunes
{
    /// <summary>Returns the tune of each bar of the song. Null where no note begins.</summary>
    public static string?[] Read(Score score)
    {
        var tunes = new string?[score.Bars];
        foreach (var section in score.Sections)
        {
            string[] leaders = [.. (section.Ask("play").LastOrDefault() ?? []).Where(static name => name != "/")];
            for (var bar = 0; bar < section.Bars; bar++)
            {
                double from = section.BeatAt(bar), to = section.BeatAt(bar + 1);
                tunes[section.StartBar + bar] = leaders
                    .Select(leader => score.Notes[leader].Where(note => note.Start >= from - 0.01 && note.Start < to - 0.01))
                    .Where(static notes => notes.Any()).Select(notes => Write(notes, from, section.Lift)).FirstOrDefault();
            }
        }
        return tunes;
    }

    static string Write(IEnumerable<Note> notes, double from, int lift) => string.Join(
        ' ', notes.Select(note => FormattableString.Invariant($"{note.Start - from:0.##}:{note.Pitch - lift:0}")));
}
