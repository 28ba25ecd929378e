namespace Kestrine.Baker;

/// <summary>
/// The catalogue of assets is the content folder itself: the file templates/dialogs/info_popup.xml is the asset
/// "dialogs/info_popup", and what belongs to a song keeps its whole path. Records can refer only to what is there.
/// </summary>
public static class AssetFiles
{
    static readonly string[] notAssets = ["baked", "config", "texts"];

    public static void Read(ContentSet content, RecordReader reader)
    {
        var ids = new SortedSet<string>(StringComparer.Ordinal);
        foreach (var kind in Directory.EnumerateDirectories(content.Folder).Where(kind => !notAssets.Contains(Path.GetFileName(kind))))
            foreach (var file in Directory.EnumerateFiles(kind, "*", SearchOption.AllDirectories))
                ids.Add(Path.ChangeExtension(Path.GetRelativePath(Path.GetFileName(kind) == "songs" ? content.Folder : kind, file), null).Replace('\\', '/'));
        foreach (var id in ids)
            reader.AddRow(typeof(VantorAsset), id, id);
        content.Get<AssetsConfig>().assets = [.. ids.Select(id => new VantorAsset(content.Root) { id = id, name = id })];
    }
}
