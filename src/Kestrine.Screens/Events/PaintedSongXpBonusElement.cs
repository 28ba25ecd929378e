namespace Kestrine.Screens.Events;

/// <summary>
/// How many times a song's season points count. It takes the colour of the difficulty that earns a song more than others.
/// </summary>
public sealed class PaintedSongXpBonusElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] TamberText xpLabel = null!;
    /// <summary>A text with a place for the [amount].</summary>
    [Authored] string xpLoc = "event-points-multiplier";
    [Authored] PaintedSongXpBonusDifficultyElement? difficultyStates = null;
    [Authored] Graphic[] difficultyBonusTintables = [];
    [Authored] Color usualColour = Color.White;

    public void Setup(float multiplier, SongDifficulty? songDifficulty, bool multiplierDifferentToNormalDifficulty)
    {
        xpLabel.SetLoc(TamberLang.GetTranslator(xpLoc).Bind("amount", multiplier));
        var look = multiplierDifferentToNormalDifficulty
            ? gameConfig.SongDifficulty.FirstOrDefault(row => row.difficultyTag == songDifficulty) : null;
        var colour = look == null ? usualColour : GradientStringExtensions.GetColorFromHexString(look.iconColour);
        foreach (var graphic in difficultyBonusTintables) graphic.Color = colour;
        if (!difficultyStates) return;
        var isHard = look != null && songDifficulty == gameConfig.CommonDefines.HardDifficulty;
        var isExtreme = look != null && songDifficulty == gameConfig.CommonDefines.ExtremeDifficulty;
        difficultyStates[PaintedSongXpBonusDifficultyElement.State.Normal] = !isHard && !isExtreme;
        difficultyStates[PaintedSongXpBonusDifficultyElement.State.Hard] = isHard;
        difficultyStates[PaintedSongXpBonusDifficultyElement.State.Extreme] = isExtreme;
    }
}

/// <summary>By which difficulty a song's points count more.</summary>
public sealed class PaintedSongXpBonusDifficultyElement : TypedFlowMultiToggle<PaintedSongXpBonusDifficultyElement.State>
{
    public enum State { Normal, Hard, Extreme }
}
