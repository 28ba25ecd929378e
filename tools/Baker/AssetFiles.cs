using System.Text.RegularExpressions;

namespace Kestrine.Baker;

/// <summary>
/// The catalogue of assets is the content folder itself: the file templates/dialogs/info_popup.xml is the asset
/// "dialogs/info_popup", and what belongs to a song keeps its whole path. Records can refer only to what is there.
/// </summary>
public static partial class AssetFiles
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

    /// <summary>
    /// A template that is called like a field stands for it, so that nobody lists them: templates/screens/rhythm_game_hud.xml is the
    /// screen RhythmGameHUD, and templates/play/game_camera.xml the play's GameCamera. A field that a file sets keeps that.
    /// </summary>
    public static void Connect(ContentSet content)
    {
        var game = content.Game;
        foreach (var (folder, record) in new (string, ProtoItem)[]
        {
            ("screens", game.UIConfig), ("screens", game.UIConfig.Screens), ("screens", game.UIConfig.MiscUI), ("loading", game.UIConfig.LoadingScreens),
            ("play", game.GameModeTemplates), ("play", game.GameplayAssets), ("play", game.GameplayAssets.BendyInteractionVisuals),
        })
            foreach (var field in RecordSchema.Of(record.GetType()).Values.Where(field => field.Type == typeof(VantorAsset)))
                if (field.Ids!.GetValue(record) is "" && content.Get<AssetsConfig>().GetAssetById($"{folder}/{FileName().Replace(field.Name, "_").ToLowerInvariant()}") is { } asset)
                    field.Ids.SetValue(record, asset.id);
    }

    [GeneratedRegex("(?<=[a-z0-9])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])")]
    private static partial Regex FileName();
}
