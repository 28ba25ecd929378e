namespace Kestrine.Screens.Collection;

/// <summary>A row of the collection: a song, a venue that unlocks the songs below it, or a line of text.</summary>
public sealed class SongCollection_SongListItemData(SongCollection_SongListFiller provider)
{
    public SongCollection_SongListFiller Provider { get; } = provider;
    public BeatmapTemplate? Song { get; init; }
    public VenueUnlockInfo? VenueUnlockInfo { get; init; }
    /// <summary>The id by which tutorials find the first songs.</summary>
    public string FtueElementId { get; set; } = "";
    /// <summary>The id of the text that names the songs below this header.</summary>
    public string TitleId { get; init; } = "";
    /// <summary>The id of the text that says how the songs below this header are won.</summary>
    public string ExplanationId { get; init; } = "";
    /// <summary>The number of songs below this header. Null if the list isn't filtered.</summary>
    public int? NumSongs { get; set; }
    /// <summary>The filter that chose the songs below this header. Null if no filter or several are active.</summary>
    public SongCollectionFilter? OnlyFilter { get; set; }
    /// <summary>Whether this row is the header of deluxe songs that the player hasn't earned yet.</summary>
    public bool ShowDeluxeUnlockInformation { get; init; }
    /// <summary>The prefab for this row, if the row is neither a song nor a usual header.</summary>
    public SongCollection_SongList_PrefabItem? PrefabElement { get; init; }
}
