namespace Kestrine.Game.Commands;

public sealed class DeluxeBeatmapsClient(DeluxeBeatmaps deluxeBeatmaps)
{
    /// <summary>Says with which grade a song brings its harder version.</summary>
    public TamberLangTranslator GetUnlockText() =>
        TamberLang.GetTranslator("song-collection-deluxe-unlocks-info").Bind(
            "sprite", deluxeBeatmaps.GradeToAddSongToBox?.tmproSpriteIndex ?? 0);
}
