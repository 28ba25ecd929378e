namespace Kestrine.Game.UI.Texts;

/// <summary>Sorts songs by title, ignoring case. Among versions of the same song, the easiest comes first.</summary>
public readonly record struct TitleOrder(string Title, uint Difficulty) : IComparable<TitleOrder>
{
    public static TitleOrder Of(BeatmapTemplate? beatmap) =>
        new(Lang.Tran(beatmap?.Song?.SongTitleLoc) ?? "", beatmap.GetDifficulty()?.id ?? 0);

    public int CompareTo(TitleOrder other) =>
        CompareNames(Title, other.Title) is var byTitle and not 0 ? byTitle : Difficulty.CompareTo(other.Difficulty);

    public static int CompareNames(string a, string b) => string.Compare(a, b, StringComparison.OrdinalIgnoreCase);
}
