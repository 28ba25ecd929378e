/*
 * Sets how the feedback on a note fades out, and whether switch holds are basic.
 */
namespace Kestrine.Model.Play;

public enum EaseType : byte { Linear, QuadIn, QuadOut }

[Record]
public partial class InteractionFeedbackTemplate : TesselItem
{
    [F(1)] public float fadeOutTime;
    [F(2)] public EaseType fadeOutEase;
}

[Record]
public partial class SwitchHoldScalingTemplate : TesselItem
{
    [F(1)] public bool basicSwitchHolds;
}
