namespace Kestrine.Game.UI.Animation;

/// <summary>A component whose colour can be animated, besides graphics and sprites.</summary>
public interface iColorable
{
    Color Color { get; set; }
}
