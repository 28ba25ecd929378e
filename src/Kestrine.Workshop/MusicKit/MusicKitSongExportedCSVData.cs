using System.Globalization;

namespace Kestrine.Workshop.MusicKit;

/// <summary>
/// A row of the file that says which songs of the catalogue are the game's, in which country. Its fields stand between double bars.
/// </summary>
public sealed class MusicKitSongExportedCSVData
{
    public enum URLStatusType { Unknown, Valid, Invalid }

    const string Separator = "||";
    const int Fields = 6;

    public MusicKitSongExportedCSVData(string[] fields)
    {
        (SongTemplateId, StorefrontId, AppleSongId, URL, Name, Artist) = (At(0), At(1), At(2), At(3), At(4), At(5));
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

    /// <summary>What would split a row can't stand in one.</summary>
    static string Join(params string?[] fields) =>
        string.Join(Separator, fields.Select(static field => (field ?? "").ReplaceLineEndings(" ").Replace(Separator, "|")));

    /// <summary>
    /// Adds what was found to a file. A song that nobody has gets a row too, so that nobody looks again; one whose search failed somewhere
    /// gets none.
    /// </summary>
    public static void Export(string path, IEnumerable<SongSearcher_SongInAllStorefrontsForGameSong> songs) =>
        File.AppendAllLines(path, songs.Where(static song => song.IsWhole).SelectMany(static song =>
        {
            var id = song.SongTemplate.id.ToString(CultureInfo.InvariantCulture);
            return song.SongByStorefronts.SelectMany(storefront => storefront.Value.Select(found => Join(
                    id, storefront.Key, found.id, found.attributes?.url, found.attributes?.name, found.attributes?.artistName)))
                .DefaultIfEmpty(Join(id, "", "", "", "", ""));
        }));

    /// <summary>The rows whose songs the game has.</summary>
    public static List<MusicKitSongExportedCSVData> ImportListFromFile(string path) => !File.Exists(path) ? []
        : [.. File.ReadLines(path).Select(static line => line.Split(Separator)).Where(static fields => fields.Length >= Fields)
            .Select(static fields => new MusicKitSongExportedCSVData(fields)).Where(static row => row.SongTemplate != null)];

    /// <summary>Of rows that say the same, the last one.</summary>
    public static List<MusicKitSongExportedCSVData> ImportDataFromFile(string path)
    {
        var rows = ImportListFromFile(path);
        HashSet<(uint, string, string)> known = [];
        for (var i = rows.Count - 1; i >= 0; i--)
            if (!known.Add((rows[i].SongTemplate!.id, rows[i].StorefrontId, rows[i].AppleSongId))) rows.RemoveAt(i);
        return rows;
    }
}
