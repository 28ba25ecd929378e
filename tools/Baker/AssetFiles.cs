using System.Text.RegularExpressions;

namespace Kestrine.Baker;

/// <summary>
/// Finds the assets that records can refer to, which are the files of the content folder: templates/dialogs/info_popup.xml is the asset
/// "dialogs/info_popup", and the files of a song keep their whole path.
/// </summary>
public static partial class AssetFiles
{
    static readonly string[] notAssets = ["baked", "config", "texts"];

    public static void Read(ContentSet content, RecordReader reader)
    {
        var ids = new SortedSet<string>(StringComparer.Ordinal);
        foreach (var kind in Directory.EnumerateDirectories(content.Folder).Where(kind => !notAssets.Contains(Path.GetFileName(kind))))
            foreach (var file in Directory.EnumerateFiles(kind, "*", SearchOption.AllDirectories))
                ids.Add(Path.ChangeExtension(Path.GetRelativePath(Path.GetFileName(kind) == "songs" ? content.Folder : kind, file), null)
                    .Replace('\\', '/'));
        foreach (var id in ids)
            reader.AddRow(typeof(VantorAsset), id, id);
        content.Get<AssetsConfig>().assets = [.. ids.Select(id => new VantorAsset(content.Root) { id = id, name = id })];
    }

    /// <summary>
    /// Fills fields with the templates that are named like them, so that they needn't be listed:
    /// templates/screens/popups/info_popup_dialog.xml is the screen InfoPopupDialog, and templates/play/game_camera.xml the play's
    /// GameCamera. A field that a file sets keeps its value.
    /// </summary>
    public static void Connect(ContentSet content)
    {
        var game = content.Game;
        var assets = content.Get<AssetsConfig>().assets.ToLookup(
            static asset => (asset.id.Split('/')[0], asset.id.Split('/')[^1]), static asset => asset.id);

        foreach (var (folder, record) in new (string, ProtoItem)[]
        {
            ("screens", game.UIConfig), ("screens", game.UIConfig.Screens), ("screens", game.UIConfig.MiscUI),
            ("workshop", game.UIConfig.Screens), ("loading", game.UIConfig.LoadingScreens), ("play", game.GameModeTemplates),
            ("play", game.GameplayAssets), ("play", game.GameplayAssets.BendyInteractionVisuals),
        })
            foreach (var field in RecordSchema.Of(record.GetType()).Values.Where(field => field.Type == typeof(VantorAsset)
                && field.Ids!.GetValue(record) is ""))
            {
                var found = assets[(folder, FileName().Replace(field.Name, "_").ToLowerInvariant())].ToArray();
                if (found.Length > 1)
                    content.Error(null, $"{field.Name} could be {string.Join(" or ", found)}: one of them needs another name.");
                if (found.Length > 0) field.Ids!.SetValue(record, found[0]);
            }
    }

    [GeneratedRegex("(?<=[a-z0-9])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])")]
    private static partial Regex FileName();
}
