using Kestrine.Game.UI.Looks;

namespace Kestrine.Screens.Boxes;

static class BoxLight
{
    /// <summary>Its own colour stays where the configuration has none for this kind of box.</summary>
    public static void Tint(this Graphic? light, GachaBoxTemplate? box, GameConfig gameConfig)
    {
        if (light && box?.FindBackgroundGradient(gameConfig) is { } gradient)
            light.Color = gradient.ToGradient().Evaluate(0) with { A = light.Color.A };
    }
}
