namespace Kestrine.Game.Commands;

public sealed class DeluxeBeatmapsClient(DeluxeBeatmaps deluxeBeatmaps)
{
    /// <summary>Returns the text that says which grade unlocks a song's deluxe version.</summary>
    public TamberLangTranslator GetUnlockText() =>
        TamberLang.GetTranslator("song-collection-deluxe-unlocks-info").Bind(
            "sprite", deluxeBeatmaps.GradeToAddSongToBox?.tmproSpriteIndex ?? 0);
}
