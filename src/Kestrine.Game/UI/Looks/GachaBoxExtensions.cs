using Vantor.Animation;

namespace Kestrine.Game.UI.Looks;

/// <summary>
/// Names and looks of boxes of songs. What a box doesn't define itself is taken from its genre, or else from its difficulty.
/// </summary>
public static class GachaBoxExtensions
{
    const string Channel = "CampaignGachaBoxes", NoImage = "Box doesn't have baked image specified - ";

    public static TamberLangTranslator GetBoxName(this GachaBoxTO box, GameConfig gameConfig)
    {
        var name = TamberLang.GetTranslator(box.box?.nameLoc);
        return box.GetSongGenreTag(gameConfig) is { } genre ? name.Bind("genre", genre.displayStringLoc) : name;
    }

    public static SongTag? GetSongTag(this GachaBoxTO box) => box.box?.BeatmapPicker?.SongTag;

    public static SongGenreTemplate? GetSongGenreTag(this GachaBoxTO box, GameConfig gameConfig) => box.box.GetSongGenreTag(gameConfig);

    public static SongGenreTemplate? GetSongGenreTag(this GachaBoxTemplate? template, GameConfig gameConfig) =>
        template?.BeatmapPicker?.SongTag.GetGenreTemplate(gameConfig);

    static SongDifficultyGameTemplate? GetDifficultySettings(this GachaBoxTemplate template, GameConfig gameConfig) =>
        GetDifficultySettings(template.BeatmapPicker?.Difficulty, gameConfig);

    static SongDifficultyGameTemplate? GetDifficultySettings(SongDifficulty? difficulty, GameConfig gameConfig) =>
        difficulty == null ? null : Array.Find(gameConfig.SongDifficulty, settings => settings.difficultyTag == difficulty);

    public static VantorAsset? GetGachaBoxBakedImage(this GachaBoxTemplate template, GameConfig gameConfig)
    {
        var image = template.FindBakedImage(gameConfig);
        if (image is null && template.GetDifficultySettings(gameConfig) is null) Logger.WarnCh(Channel, NoImage + template.idLabel);
        return image;
    }

    /// <summary>Returns the picture of a player's box. It is an error if there is none.</summary>
    public static VantorAsset? GetGachaBoxBakedImage(this GachaBoxTO box, GameConfig gameConfig)
    {
        var image = box.box?.FindBakedImage(gameConfig);
        if (image is null) Logger.ErrorCh(Channel, ErrorCodes.NullInCms, NoImage + box.box?.idLabel);
        return image;
    }

    static VantorAsset? FindBakedImage(this GachaBoxTemplate template, GameConfig gameConfig) =>
        template.boxVisualBakedImage ?? template.GetSongGenreTag(gameConfig)?.boxVisualBakedImage
        ?? template.GetDifficultySettings(gameConfig)?.boxVisualBakedImage;

    public static Gradient? GetGachaBoxBackgroundGradient(this GachaBoxTO box, GameConfig gameConfig)
    {
        var gradient = box.box?.GetGachaBoxBackgroundGradient(gameConfig);
        if (gradient is null)
            Logger.ErrorCh(Channel, ErrorCodes.NullInCms, "BoxTO doesn't have BackgroundGradient specified - " + box.box?.idLabel);
        return gradient;
    }

    /// <param name="songTag">
    /// Used instead of the box's own genre, for pictures that stand for boxes of several genres. In the same way,
    /// <paramref name="difficulty"/> is used instead of the box's difficulty.
    /// </param>
    public static Gradient? GetGachaBoxBackgroundGradient(
        this GachaBoxTemplate template, GameConfig gameConfig, SongTag? songTag = null, SongDifficulty? difficulty = null)
    {
        var gradient = template.FindBackgroundGradient(gameConfig, songTag, difficulty);
        if (gradient is null)
            Logger.ErrorCh(Channel, ErrorCodes.NullInCms, "Box doesn't have BackgroundGradient specified - " + template.idLabel);
        return gradient?.ToGradient();
    }

    /// <summary>Returns the gradient of the box, its genre or its difficulty. Null if none of them has one.</summary>
    public static GradientTO? FindBackgroundGradient(
        this GachaBoxTemplate template, GameConfig gameConfig, SongTag? songTag = null, SongDifficulty? difficulty = null)
    {
        var genre = songTag == null ? template.GetSongGenreTag(gameConfig) : songTag.GetGenreTemplate(gameConfig);
        return template.boxVisualBackgroundGradient ?? genre?.boxVisualBackgroundGradient
            ?? GetDifficultySettings(difficulty ?? template.BeatmapPicker?.Difficulty, gameConfig)?.boxVisualBackgroundGradient;
    }

    /// <summary>Returns all songs that were added to the box by hand, each once.</summary>
    public static BeatmapTemplate[] GetCuratedBeatmaps(this GachaBoxTemplate? template) =>
        [.. template?.BeatmapPicker?.SelectionGroups.SelectMany(static group => group.CuratedSongs).Distinct() ?? []];

    /// <summary>Returns the text that describes the box's content: songs, cards, or songs from the player's wish list.</summary>
    public static TamberLangTranslator GetGachaBoxContentInfo(this GachaBoxTO box, GameConfig gameConfig)
    {
        if (box.TestIsWishlistBox()) return box.WishListText();
        var genre = box.GetSongGenreTag(gameConfig);
        var difficulty = box.box?.GetDifficultySettings(gameConfig);
        var (name, space) = GetName(genre, difficulty);
        return box.GetLangTranslation().Bind("color", GetColor(genre, difficulty)).Bind("name", name).Bind("optionalSpace", space)
            .Bind("song", box.GetSong()).Bind("fallbackDescription", "").Bind("optionalSpace2", "");
    }

    public static TamberLangTranslator WishListText(this GachaBoxTO box) =>
        TamberLang.GetTranslator("gacha-box-content-info-wish-list").Bind("pullCount", box.box?.BeatmapPicker?.PullCount ?? 0);

    /// <summary>Returns the text that describes the box's content. Values such as the name and the colour aren't bound yet.</summary>
    public static TamberLangTranslator GetLangTranslation(this GachaBoxTO box)
    {
        if (box.CountDrawnSongs() is > 0 and var songs)
            return TamberLang.GetTranslator("gacha-box-content-info-num-songs").Bind("numSongs", songs);
        if (box.box?.DropCards is null) return TamberLang.GetTranslator("gacha-box-content-info");
        // Boxes of cards may have a text of their own, since there are different kinds of cards.
        if (box.box.descLoc is { } description) return TamberLang.GetTranslator(description);
        return TamberLang.GetTranslator("gacha-box-content-info-cards");
    }

    public static string GetColor(SongGenreTemplate? genre, SongDifficultyGameTemplate? difficulty) =>
        genre?.colour ?? difficulty?.iconColour ?? "ffffff";

    /// <summary>
    /// Returns the name of the difficulty or genre, and a space that separates it from other words. Without a name, both are empty.
    /// </summary>
    public static (string Name, string OptionalSpace) GetName(SongGenreTemplate? genre, SongDifficultyGameTemplate? difficulty) =>
        difficulty?.nameLoc is { } named && Lang.HasTran(named.id) ? (Lang.Tran(named.id), " ")
        : genre is null ? ("", "")
        : (Lang.Tran(genre.displayStringLoc) ?? "", " ");

    /// <summary>
    /// Returns "song" or "songs" in the player's language, depending on how many songs the box contains. Empty if no songs have been drawn
    /// yet.
    /// </summary>
    public static string GetSong(this GachaBoxTO box) => box.CountDrawnSongs() switch
    {
        0 => "",
        1 => Lang.Tran("gacha-box-content-info-cards-songLoc"),
        _ => Lang.Tran("gacha-box-content-info-cards-songsLoc"),
    };

    static int CountDrawnSongs(this GachaBoxTO box) => box.beatmapSelection?.beatmaps.Count ?? 0;
}
