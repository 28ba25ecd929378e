using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Screens.PrizeStage;

/// <summary>Shows a small picture of a box instead of its 3D model. It is hidden until the picture is loaded.</summary>
public sealed class GachaBox2DElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] DynamicContextImage? recordBoxImage = null;
    /// <summary>Steps that can be added to the animation chains of the screen that shows the box.</summary>
    [Authored] public MotionChainStep? OpenAnimation = null, CloseAnimation = null;
    /// <summary>Played when the player has taken the box.</summary>
    [Authored] public FlowMotion? OnRecordCollectedAnimation = null;

    /// <summary>The target for things that fly into the box.</summary>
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
