namespace Kestrine.Game.UI.Animation;

/// <summary>Lets animations change the colour of a component that is neither a graphic nor a sprite.</summary>
public interface iColorable
{
    Color Color { get; set; }
}
