namespace Kestrine.Screens.Collection;

/// <summary>A row of the collection: a song, a venue that brings those below it, or a line of text.</summary>
public sealed class SongCollection_SongListItemData(SongCollection_SongListFiller provider)
{
    public SongCollection_SongListFiller Provider { get; } = provider;
    public BeatmapTemplate? Song { get; init; }
    public VenueUnlockInfo? VenueUnlockInfo { get; init; }
    /// <summary>The id by which tutorials find the first songs.</summary>
    public string FtueElementId { get; set; } = "";
    /// <summary>The ids of texts that name the songs below this header, and say how they are won.</summary>
    public string TitleId { get; init; } = "";
    public string ExplanationId { get; init; } = "";
    /// <summary>The number of songs below this header, and the filter that chose them. Null if the list shows all songs.</summary>
    public int? NumSongs { get; set; }
    public SongCollectionFilter? OnlyFilter { get; set; }
    /// <summary>Whether this row is the header of deluxe songs that the player hasn't earned yet.</summary>
    public bool ShowDeluxeUnlockInformation { get; init; }
    /// <summary>For a row that doesn't look like the usual header.</summary>
    public SongCollection_SongList_PrefabItem? PrefabElement { get; init; }
}
