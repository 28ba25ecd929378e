using Vantor.Animation;

namespace Kestrine.Game.Configuration;

/// <summary>Converts values from the configuration to the engine's types, and back.</summary>
public static class EngineConversions
{
    /// <summary>Creates a new curve with each call. Keep the curve if it is used in every frame.</summary>
    public static Curve ToCurve(this AnimationCurveTO curve) =>
        new([.. curve.keyFrames.Select(key => new CurveKey(key.time, key.value, key.inTangent, key.outTangent))])
        {
            Before = (CurveWrap)curve.preWrapMode,
            After = (CurveWrap)curve.postWrapMode,
        };

    public static Vector2 ToVector2(this Vec2 v) => new(v.x, v.y);
    public static Vector3 ToVector3(this Vec3 v) => new(v.x, v.y, v.z);
    public static Quaternion ToQuaternion(this Quat q) => new(q.x, q.y, q.z, q.w);

    public static Vec2 ToVec2(this Vector2 v) => new() { x = v.X, y = v.Y };
    public static Vec3 ToVec3(this Vector3 v) => new() { x = v.X, y = v.Y, z = v.Z };
    public static Quat ToQuat(this Quaternion q) => new() { x = q.X, y = q.Y, z = q.Z, w = q.W };

    // Quaternions as vectors of four numbers
    public static Vector4 ToVector4(this Quat q) => new(q.x, q.y, q.z, q.w);
    public static Quat ToQuat(this Vector4 v) => new() { x = v.X, y = v.Y, z = v.Z, w = v.W };
}
