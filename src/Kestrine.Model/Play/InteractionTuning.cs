namespace Kestrine.Model.Play;

public enum CheckpointSize : byte { Large, Medium, Small }

[Record]
public partial class FloatForGameInteractionType : TesselItem
{
    [F(1)] public GameInteractionType GameInteractionType;
    [F(2)] public float Value;
}

[Record]
public partial class FlickSettings : TesselItem
{
    /// <summary>For notes with a vertical or horizontal swipe: by how many degrees the player's swipe may deviate.</summary>
    [F(1)] public float VerticalAndHorizontalThresholdAngle;
    /// <summary>For notes with a diagonal swipe: by how many degrees the player's swipe may deviate.</summary>
    [F(2)] public float DiagonalThresholdAngle;
}

[Record]
public partial class SingleTouchMultiClaimSettings : TesselItem
{
    [F(3)] public float InchesMovedBeforeTriggering;
}

[Record]
public partial class CheckpointSizeTemplate : TesselItem
{
    [F(1)] public CheckpointSize CheckpointSize;
    [F(2), Unread] public float MinInteractionSize;
    /// <summary>A note's flag can have this size if the note's ratio of width to height is at most this number.</summary>
    [F(3)] public float MaxAspectRatio;
}
