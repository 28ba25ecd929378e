using Kestrine.Game.UI.Looks;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeStage;

/// <summary>Behind a box, in the colours of its kind. It keeps its own where the configuration has none.</summary>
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
