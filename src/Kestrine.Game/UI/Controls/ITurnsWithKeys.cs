namespace Kestrine.Game.UI.Controls;

/// <summary>
/// Implemented by parents of controls: while certain controls have the focus, the left and right keys turn what is shown, as a swipe does.
/// </summary>
public interface ITurnsWithKeys
{
    bool TurnsFrom(SceneObject control);
    void Turn(bool forwards);
}
