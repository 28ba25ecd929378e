namespace Kestrine.Game.UI.Controls;

/// <summary>
/// An element that shows one of several items. The left and right keys switch to another item, as a swipe does, while certain controls in
/// the element have the focus.
/// </summary>
public interface ITurnsWithKeys
{
    bool TurnsFrom(SceneObject control);
    void Turn(bool forwards);
}
