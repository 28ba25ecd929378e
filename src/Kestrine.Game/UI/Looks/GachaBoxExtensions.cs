using Vantor.Animation;

namespace Kestrine.Game.UI.Looks;

/// <summary>What a box of songs is called and looks like. What it doesn't say itself, its genre says, or else its difficulty.</summary>
public static class GachaBoxExtensions
{
    const string Channel = "CampaignGachaBoxes";

    public static TamberLangTranslator GetBoxName(this GachaBoxTO box, GameConfig gameConfig)
    {
        var name = TamberLang.GetTranslator(box.box?.nameLoc);
        return box.box.GetSongGenreTag(gameConfig) is { } genre ? name.Bind("genre", genre.displayStringLoc) : name;
    }

    public static SongGenreTemplate? GetSongGenreTag(this GachaBoxTemplate? template, GameConfig gameConfig) =>
        template?.BeatmapPicker?.SongTag.GetGenreTemplate(gameConfig);

    static SongDifficultyGameTemplate? GetDifficultySettings(this GachaBoxTemplate template, GameConfig gameConfig) =>
        GetDifficultySettings(template.BeatmapPicker?.Difficulty, gameConfig);

    static SongDifficultyGameTemplate? GetDifficultySettings(SongDifficulty? difficulty, GameConfig gameConfig) =>
        difficulty == null ? null : Array.Find(gameConfig.SongDifficulty, settings => settings.difficultyTag == difficulty);

    public static VantorAsset? GetGachaBoxBakedImage(this GachaBoxTemplate template, GameConfig gameConfig)
    {
        var image = template.boxVisualBakedImage ?? template.GetSongGenreTag(gameConfig)?.boxVisualBakedImage
            ?? template.GetDifficultySettings(gameConfig)?.boxVisualBakedImage;
        if (image is null)
            Logger.ErrorCh(Channel, ErrorCodes.NullInCms, "Box doesn't have baked image specified - " + template.idLabel);
        return image;
    }

    /// <param name="songTag">Instead of the box's own, where one picture stands for boxes of many genres; so is the difficulty.</param>
    public static Gradient? GetGachaBoxBackgroundGradient(
        this GachaBoxTemplate template, GameConfig gameConfig, SongTag? songTag = null, SongDifficulty? difficulty = null)
    {
        var gradient = template.FindBackgroundGradient(gameConfig, songTag, difficulty);
        if (gradient is null)
            Logger.ErrorCh(Channel, ErrorCodes.NullInCms, "Box doesn't have BackgroundGradient specified - " + template.idLabel);
        return gradient?.ToGradient();
    }

    /// <summary>Null where the configuration gives the box, its genre and its difficulty none.</summary>
    public static GradientTO? FindBackgroundGradient(
        this GachaBoxTemplate template, GameConfig gameConfig, SongTag? songTag = null, SongDifficulty? difficulty = null)
    {
        var genre = songTag == null ? template.GetSongGenreTag(gameConfig) : songTag.GetGenreTemplate(gameConfig);
        return template.boxVisualBackgroundGradient ?? genre?.boxVisualBackgroundGradient
            ?? GetDifficultySettings(difficulty ?? template.BeatmapPicker?.Difficulty, gameConfig)?.boxVisualBackgroundGradient;
    }

    /// <summary>Every song that was put into the box by hand, once.</summary>
    public static BeatmapTemplate[] GetCuratedBeatmaps(this GachaBoxTemplate? template) =>
        [.. template?.BeatmapPicker?.SelectionGroups.SelectMany(static group => group.CuratedSongs).Distinct() ?? []];

    /// <summary>What is in it: so many songs, cards, or those that the player likes.</summary>
    public static TamberLangTranslator GetGachaBoxContentInfo(this GachaBoxTO box, GameConfig gameConfig)
    {
        var picker = box.box?.BeatmapPicker;
        if (picker is not null && picker.SelectionGroups.Exists(static group => group.LikedSongs))
            return TamberLang.GetTranslator("gacha-box-content-info-wish-list").Bind("pullCount", picker.PullCount);
        var songs = box.beatmapSelection?.beatmaps.Count ?? 0;
        var content = songs > 0 ? TamberLang.GetTranslator("gacha-box-content-info-num-songs").Bind("numSongs", songs)
            : TamberLang.GetTranslator(box.box?.DropCards is null ? "gacha-box-content-info" : "gacha-box-content-info-cards");
        var genre = box.box.GetSongGenreTag(gameConfig);
        var difficulty = box.box?.GetDifficultySettings(gameConfig);
        var name = difficulty?.nameLoc is { } named && Lang.HasTran(named.id) ? named : genre?.displayStringLoc;
        // The spaces let one sentence read well with a name and without.
        var space = genre is null && name is null ? "" : " ";
        return content.Bind("color", genre?.colour ?? difficulty?.iconColour ?? "ffffff")
            .Bind("name", name is null ? "" : Lang.Tran(name)).Bind("optionalSpace", space)
            .Bind("song", songs == 0 ? "" : TamberLang.GetTranslator(
                songs == 1 ? "gacha-box-content-info-cards-songLoc" : "gacha-box-content-info-cards-songsLoc").ToString())
            .Bind("fallbackDescription", "").Bind("optionalSpace2", "");
    }

    public static StreamableImage? GetDecalStreamableImage(this BoxOpeningVisual? visual) =>
        (visual?.Decal as StreamableImageImageAsset)?.StreamableImage;
    public static VantorAsset? GetDecalVantorAsset(this BoxOpeningVisual? visual) => (visual?.Decal as VantorAssetImageAsset)?.TextureAsset;
}
