namespace Kestrine.Screens.Events;

/// <summary>
/// How many times a song's season points count. It takes the colour of the difficulty that earns a song more than others.
/// </summary>
public sealed class PaintedSongXpBonusElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] TamberText xpLabel = null!;
    [Authored] Graphic[] difficultyBonusTintables = [];
    [Authored] Color usualColour = Color.White;

    public void Setup(float multiplier, SongDifficulty? songDifficulty, bool multiplierDifferentToNormalDifficulty)
    {
        xpLabel.SetLoc(TamberLang.GetTranslator("event-points-multiplier").Bind("amount", multiplier));
        var look = multiplierDifferentToNormalDifficulty
            ? gameConfig.SongDifficulty.FirstOrDefault(row => row.difficultyTag == songDifficulty) : null;
        var colour = look == null ? usualColour : GradientStringExtensions.GetColorFromHexString(look.iconColour);
        foreach (var graphic in difficultyBonusTintables) graphic.Color = colour;
    }
}
