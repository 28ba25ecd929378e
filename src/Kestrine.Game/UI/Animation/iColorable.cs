namespace Kestrine.Game.UI.Animation;

/// <summary>Something with a colour of its own making.</summary>
public interface iColorable
{
    Color Color { get; set; }
}
