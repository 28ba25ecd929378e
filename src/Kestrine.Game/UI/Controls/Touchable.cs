namespace Kestrine.Game.UI.Controls;

/// <summary>Catches touches, and draws nothing.</summary>
public sealed class Touchable : Graphic
{
    protected override void Populate(MeshBuilder mesh) { }
}
