using Kestrine.Game.UI.Images;
using Quillon.UI.Flow;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>
/// Shows a difficulty's name in its colours. Difficulties that the configuration doesn't display are hidden, unless the caller forces them.
/// </summary>
public sealed class SongDifficultyElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] SceneObject? visuals = null;
    /// <summary>With the states "hasVisuals" and "hasIcon".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] TamberText? label = null;
    /// <summary>Further labels for the difficulty's name.</summary>
    [Authored] TamberText[] labels = [];
    [Authored] bool labelTakesColourFromIcon = false;
    [Authored] GradientCore[] gradientCores = [];
    [Authored] Graphic[] tintableGraphics = [];
    /// <summary>The difficulty's icon, if it has one.</summary>
    [Authored] TamberFlowImage? iconImage = null;

    public void Setup(BeatmapVariant? variant) => Setup(variant?.Difficulty);

    public void Setup(SongDifficulty? difficulty, bool forceShow = false)
    {
        var look = difficulty == null ? null : gameConfig.SongDifficulty.FirstOrDefault(row => row.difficultyTag?.id == difficulty.id);
        var isShown = look != null && (forceShow || look.displayTag);

        if (state)
        {
            state.Setup();
            state["hasVisuals"] = isShown;
            state["hasIcon"] = isShown && look!.iconSprite != null;
        }
        else GameObjectUtils.SetActiveIfExists(visuals, isShown);

        if (look == null || !isShown) return;
        foreach (var text in (TamberText?[])[label, .. labels])
        {
            if (!text) continue;
            text.SetLoc(look.nameLoc);
            text.Color = GradientStringExtensions.GetColorFromHexString(labelTakesColourFromIcon ? look.iconColour : look.textColour);
        }
        foreach (var graphic in tintableGraphics) graphic.Color = GradientStringExtensions.GetColorFromHexString(look.iconColour);

        if (iconImage)
        {
            iconImage.Object.Active = look.iconSprite != null;
            iconImage.Color = GradientStringExtensions.GetColorFromHexString(look.iconColour);
            iconImage.LoadImage(look.iconSprite);
        }

        if (look.backgroundGradient == null) return;
        foreach (var core in gradientCores) core.Gradient = look.backgroundGradient.ToGradient();
    }
}
