namespace Kestrine.Play.Notes;

/// <summary>Orders notes by the beat on which they begin.</summary>
public sealed class InteractionComparer : IComparer<Interaction>
{
    public static readonly InteractionComparer Instance = new();

    public int Compare(Interaction? x, Interaction? y) => CompareStarts(x!, y!);

    /// <summary>
    /// Sorts the few notes near a touch, but notes with the same start may change their order. This is no instance method, since an
    /// instance would be allocated in the middle of a song.
    /// </summary>
    public static void Sort(List<Interaction>? list)
    {
        for (var i = 0; i < list?.Count; i++)
            for (var j = i + 1; j < list.Count; j++)
                if (CompareStarts(list[i], list[j]) > 0) (list[i], list[j]) = (list[j], list[i]);
    }

    static int CompareStarts(Interaction x, Interaction y) => x.Info.StartBeatIndex.CompareTo(y.Info.StartBeatIndex);
}
