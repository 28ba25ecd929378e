namespace Quillon.UI.Scenery;

/// <summary>Rotates its object constantly, or makes it swing.</summary>
public sealed class ConstantRotator : Component
{
    public enum MotionType { Rotation, BackAndForth, Translation }
    public enum MotionSpace { Global, Local }

    /// <summary>
    /// The speed around each axis, in degrees per second. If the object swings, this is the speed of the phase, in radians per second.
    /// </summary>
    [Authored] public Vector3 RotationSpeed;
    /// <summary>The angles by which the object swings, in degrees.</summary>
    [Authored] public Vector3 RotationRange;
    [Authored] public MotionType RotationType;
    [Authored] public MotionSpace RotationSpace = MotionSpace.Local;

    Vector3 phase, initialRotation;

    protected override void OnCreated() => initialRotation = Angles.FromRotation(Object.Rotation);

    protected override void OnUpdate()
    {
        var step = RotationSpeed * Time.Delta;
        if (RotationType == MotionType.Rotation)
        {
            var turn = Angles.ToRotation(step);
            // Each frame adds a small rounding error. After hours, these would deform the object.
            if (RotationSpace == MotionSpace.Local)
                Object.LocalRotation = Quaternion.Normalize(Object.LocalRotation * turn);
            else
                Object.Rotation = Quaternion.Normalize(turn * Object.Rotation);
        }
        else if (RotationType == MotionType.BackAndForth)
        {
            phase += step;
            var rotation = Angles.ToRotation(
                initialRotation + RotationRange * new Vector3(MathF.Sin(phase.X), MathF.Sin(phase.Y), MathF.Sin(phase.Z)));
            if (RotationSpace == MotionSpace.Local)
                Object.LocalRotation = rotation;
            else
                Object.Rotation = rotation;
        }
    }
}
