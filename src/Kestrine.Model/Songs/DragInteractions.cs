/*
 * Holds the data of drags and bendy holds: both store their path as repeated InteractionPoint
 * items, and the drag record adds a flick direction.
 */
namespace Kestrine.Model.Songs;

public enum FlickDirection
{
    None = 0,
    Up = 1,
    Down = 2,
    Left = 3,
    Right = 4,
    LeftUp = 5,
    RightUp = 6,
    RightDown = 7,
    LeftDown = 8,
}

[Record]
public partial class DragInteractionData : TesselItem
{
    [F(1, Repeated)] public InteractionPoint[] InteractionPoints;
    [F(2)] public FlickDirection FlickDirection;
}

[Record]
public partial class BendyHoldInteractionData : TesselItem
{
    [F(1, Repeated)] public InteractionPoint[] InteractionPoints;
}
