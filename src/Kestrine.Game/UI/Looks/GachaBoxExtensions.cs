using Kestrine.Game.Configuration;
using Vantor.Animation;

namespace Kestrine.Game.UI.Looks;

/// <summary>What a box of songs is called and looks like. What it doesn't say itself, its genre says, or else its difficulty.</summary>
public static class GachaBoxExtensions
{
    const string Channel = "CampaignGachaBoxes";
    const int NothingSpecified = 1005;

    public static TamberLangTranslator GetBoxName(this GachaBoxTO box, GameConfig gameConfig)
    {
        var name = TamberLang.GetTranslator(box.box?.nameLoc);
        return box.box.GetSongGenreTag(gameConfig) is { } genre ? name.Bind("genre", genre.displayStringLoc) : name;
    }

    public static SongGenreTemplate? GetSongGenreTag(this GachaBoxTemplate? template, GameConfig gameConfig) =>
        template?.BeatmapPicker?.SongTag is { } tag ? Array.Find(gameConfig.SongGenres, genre => genre.GenreTag == tag) : null;

    static SongDifficultyGameTemplate? GetDifficultySettings(this GachaBoxTemplate template, GameConfig gameConfig) =>
        template.BeatmapPicker?.Difficulty is { } difficulty ? Array.Find(gameConfig.SongDifficulty, settings => settings.difficultyTag == difficulty) : null;

    public static VantorAsset? GetGachaBoxBakedImage(this GachaBoxTemplate template, GameConfig gameConfig)
    {
        var image = template.boxVisualBakedImage ?? template.GetSongGenreTag(gameConfig)?.boxVisualBakedImage
            ?? template.GetDifficultySettings(gameConfig)?.boxVisualBakedImage;
        if (image is null)
            Logger.ErrorCh(Channel, NothingSpecified, "Box doesn't have baked image specified - " + template.idLabel);
        return image;
    }

    public static Gradient? GetGachaBoxBackgroundGradient(this GachaBoxTemplate template, GameConfig gameConfig)
    {
        var gradient = template.boxVisualBackgroundGradient ?? template.GetSongGenreTag(gameConfig)?.boxVisualBackgroundGradient
            ?? template.GetDifficultySettings(gameConfig)?.boxVisualBackgroundGradient;
        if (gradient is null)
            Logger.ErrorCh(Channel, NothingSpecified, "Box doesn't have BackgroundGradient specified - " + template.idLabel);
        return gradient?.ToGradient();
    }

    /// <summary>Every song that was put into the box by hand, once.</summary>
    public static BeatmapTemplate[] GetCuratedBeatmaps(this GachaBoxTemplate? template) =>
        [.. template?.BeatmapPicker?.SelectionGroups.SelectMany(static group => group.CuratedSongs).Distinct() ?? []];
}
