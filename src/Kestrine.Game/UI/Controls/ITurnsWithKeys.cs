namespace Kestrine.Game.UI.Controls;

/// <summary>Around controls: while some of them have the focus, the left and right keys turn what is shown, as a swipe does.</summary>
public interface ITurnsWithKeys
{
    bool TurnsFrom(SceneObject control);
    void Turn(bool forwards);
}
