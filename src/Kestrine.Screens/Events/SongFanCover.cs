/*
 * Fills one copy of the cover prefab for SongFan: Setup keeps the song, shows its details and
 * multiplier, and hands taps on the preview button back with the cover itself as argument.
 */
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Events;

/// <summary>A cover of the fan, and how much more a play of it pays.</summary>
public sealed class SongFanCover : UIElement
{
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] UIButton previewButton = null!;
    [Authored] SceneObject xpBonus = null!;
    [Authored] TamberText xpMultiplier = null!;

    public BeatmapTemplate BeatmapTemplate { get; private set; } = null!;

    public void Setup(BeatmapTemplate beatmap, float multiplier, Action<SongFanCover> onPressed)
    {
        BeatmapTemplate = beatmap;
        songInfoElement.Setup(beatmap);
        // A multiplier of 1 hides the bonus, 1.5 shows it.
        xpBonus.Active = multiplier > 1;
        xpMultiplier.SetLoc(TamberLang.GetTranslator("event-points-multiplier").Bind("amount", multiplier));
        previewButton.AddListener(() => onPressed(this));
    }
}
