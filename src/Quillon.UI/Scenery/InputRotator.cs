namespace Quillon.UI.Scenery;

/// <summary>Lets the player rotate an object around its own axis. It continues to turn for a while after they let go.</summary>
public sealed class InputRotator : Component
{
    const float StillEnough = 0.05f;

    [Authored] float Sensitivity = 1;
    /// <summary>The fraction of the speed that is lost per second.</summary>
    [Authored] float MomentumLoss = 0.1f;

    /// <summary>The current speed in degrees per second.</summary>
    float momentum;
    float? lastX;

    public bool IsRotating() => MathF.Abs(momentum) > StillEnough;

    protected override void OnUpdate()
    {
        Object.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(momentum * Time.Delta));
        momentum -= momentum * MomentumLoss * Time.Delta;
        float? x = Input.AnyTouchDown ? Input.PointerPosition.X : null;
        if (Time.Delta > 0 && x - lastX is { } moved) momentum = moved / Time.Delta * Sensitivity;
        lastX = x;
    }
}
