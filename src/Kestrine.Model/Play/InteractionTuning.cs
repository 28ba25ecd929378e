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
    [F(1)] public float VerticalAndHorizontalThresholdAngle;
    [F(2)] public float DiagonalThresholdAngle;
}

[Record]
public partial class CheckpointSizeTemplate : TesselItem
{
    [F(1)] public CheckpointSize CheckpointSize;
    [F(2)] public float MinInteractionSize;
    [F(3)] public float MaxAspectRatio;
}
