using Kestrine.Game.UI.Looks;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeStage;

/// <summary>
/// The light behind a box, in the colours of the box's kind. If the configuration has no colours for it, the template's colours are used.
/// </summary>
public sealed class BoxLight : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] GradientCore gradientCore = null!;

    Gradient? own;

    public void Setup(GachaBoxTemplate? box)
    {
        own ??= gradientCore.Gradient;
        gradientCore.Gradient = box?.FindBackgroundGradient(gameConfig)?.ToGradient() ?? own;
    }
}
