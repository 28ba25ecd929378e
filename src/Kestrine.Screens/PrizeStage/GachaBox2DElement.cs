using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Screens.PrizeStage;

/// <summary>A picture of a box, for places where it is small. Nothing is seen until one has come.</summary>
public sealed class GachaBox2DElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] DynamicContextImage? recordBoxImage = null;
    /// <summary>For the chains of the screen around it.</summary>
    [Authored] public MotionChainStep? OpenAnimation = null, CloseAnimation = null;
    /// <summary>The player has taken it.</summary>
    [Authored] public FlowMotion? OnRecordCollectedAnimation = null;

    /// <summary>For what goes into the box.</summary>
    public UIRect FlyToTarget => recordBoxImage ? recordBoxImage.Rect : Rect;

    [Inject]
    void HideUntilSetUp()
    {
        if (recordBoxImage) GameObjectUtils.SetActiveIfExists(recordBoxImage.ImageObject, false);
    }

    public void Setup(GachaBoxTemplate? box)
    {
        if (recordBoxImage) recordBoxImage.SetImage(box?.GetGachaBoxBakedImage(gameConfig));
    }
}
