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
    /// <summary>How far off the note's direction a swipe may be, in degrees.</summary>
    [F(1)] public float VerticalAndHorizontalThresholdAngle;
    /// <summary>How far off the note's direction a swipe may be, in degrees.</summary>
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
    /// <summary>The largest ratio of width to height of a note that this size is for.</summary>
    [F(3)] public float MaxAspectRatio;
}
