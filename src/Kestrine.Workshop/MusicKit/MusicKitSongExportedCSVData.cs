using System.Globalization;

namespace Kestrine.Workshop.MusicKit;

/// <summary>
/// A row of an export file: one of the game's songs, as the music service's catalogue has it in one country. The text "||" separates the
/// fields.
/// </summary>
public sealed class MusicKitSongExportedCSVData
{
    public enum URLStatusType { Unknown, Valid, Invalid }

    const string Separator = "||";
    const int Fields = 6;

    public MusicKitSongExportedCSVData(string[] fields)
    {
        SongTemplateId = At(0);
        StorefrontId = At(1);
        AppleSongId = At(2);
        URL = At(3);
        Name = At(4);
        Artist = At(5);
        URLStatus = Enum.TryParse<URLStatusType>(At(6), out var status) && Enum.IsDefined(status) ? status : URLStatusType.Unknown;
        if (uint.TryParse(SongTemplateId, CultureInfo.InvariantCulture, out var id))
            SongTemplate = Config.SongConfig.Songs.FirstOrDefault(song => song.id == id);

        string At(int index) => index < fields.Length ? fields[index] : "";
    }

    public string SongTemplateId { get; }
    public string StorefrontId { get; }
    public string AppleSongId { get; }
    public string URL { get; }
    public string Name { get; }
    public string Artist { get; }
    public SongTemplate? SongTemplate { get; }
    public URLStatusType URLStatus { get; set; }

    public string ExportString => Join(SongTemplateId, StorefrontId, AppleSongId, URL, Name, Artist, URLStatus.ToString());

    /// <summary>Joins the fields to a row. Line breaks and "||" within a field are replaced, since they would split the field.</summary>
    static string Join(params string?[] fields) =>
        string.Join(Separator, fields.Select(static field => (field ?? "").ReplaceLineEndings(" ").Replace(Separator, "|")));

    /// <summary>
    /// Appends the search results to a file. A song that was found in no country still gets a row, so that it isn't searched again. A song
    /// whose search failed in some country gets none.
    /// </summary>
    public static void Export(string path, IEnumerable<SongSearcher_SongInAllStorefrontsForGameSong> songs) =>
        File.AppendAllLines(path, songs.Where(static song => song.IsWhole).SelectMany(static song =>
        {
            var id = song.SongTemplate.id.ToString(CultureInfo.InvariantCulture);
            return song.SongByStorefronts.SelectMany(storefront => storefront.Value.Select(found => Join(
                    id, storefront.Key, found.id, found.attributes?.url, found.attributes?.name, found.attributes?.artistName)))
                .DefaultIfEmpty(Join(id, "", "", "", "", ""));
        }));

    /// <summary>Returns the file's rows for songs that the game has.</summary>
    public static List<MusicKitSongExportedCSVData> ImportListFromFile(string path) => !File.Exists(path) ? []
        : [.. File.ReadLines(path).Select(static line => line.Split(Separator)).Where(static fields => fields.Length >= Fields)
            .Select(static fields => new MusicKitSongExportedCSVData(fields)).Where(static row => row.SongTemplate != null)];

    /// <summary>Reads the rows of a file without duplicates: the last row for a song, country and catalogue number counts.</summary>
    public static List<MusicKitSongExportedCSVData> ImportDataFromFile(string path)
    {
        var rows = ImportListFromFile(path);
        HashSet<(uint, string, string)> known = [];
        for (var i = rows.Count - 1; i >= 0; i--)
            if (!known.Add((rows[i].SongTemplate!.id, rows[i].StorefrontId, rows[i].AppleSongId))) rows.RemoveAt(i);
        return rows;
    }
}
