using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Screens.Boxes;

/// <summary>A picture of a box, for places where it is small. Nothing is seen until one has come.</summary>
public sealed class GachaBox2DElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] DynamicContextImage recordBoxImage = null!;

    public void Setup(GachaBoxTemplate? box) => recordBoxImage.SetImage(box?.GetGachaBoxBakedImage(gameConfig));
}
