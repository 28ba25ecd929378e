/*
 * Holds the data of curves and of angles set by beat. AnimationCurveTO places its keys by time in
 * floats, while AngleKeyframes places its angles by whole beat index and applies to one track. The
 * types are plain data, and evaluating a curve is left to the code that uses them.
 */
namespace Kestrine.Model.Common;

[Record]
public partial class AnimationCurveKeyFrameTO : TesselItem
{
    [F(1)] public float value;
    [F(2)] public float inTangent;
    [F(3)] public float outTangent;
    /// <summary>
    /// A whole number, not an enum, so no names or limits are enforced here.
    /// </summary>
    [F(4)] public int tangentMode;
    [F(5)] public float time;
}

/// <summary>A curve that defines a value over time, by keys with tangents.</summary>
[Record]
public partial class AnimationCurveTO : TesselItem
{
    [F(1)] public int preWrapMode;
    [F(2)] public int postWrapMode;
    [F(3, Repeated)] public AnimationCurveKeyFrameTO[] keyFrames;
}

[Record]
public partial class AngleKeyframe : TesselItem
{
    [F(1)] public int BeatIndex;
    [F(2)] public float Angle;
}

[Record]
public partial class AngleKeyframes : TesselItem
{
    [F(1, Repeated)] public AngleKeyframe[] Keyframes;
    [F(2)] public int Track;
}

[Record]
public partial class AngleOverride : TesselItem
{
    [F(1, Always)] public float Angle;
    [F(2), Unread] public bool IgnoreAngleOverride;
}
