/*
 * Moves its object along a sine wave around the place it had when started, setting the position
 * anew on each update.
 */
namespace Kestrine.Game.UI.Motion;

/// <summary>Floats up and down.</summary>
public sealed class BobMotion : Component
{
    /// <summary>Seconds for one time up and down.</summary>
    [Authored] public float Speed = 2;
    [Authored] public float Height = 1;
    [Authored] public bool IsLocal;

    /// <summary>
    /// Held in the space IsLocal selects at the start, so IsLocal shouldn't change afterwards.
    /// </summary>
    Vector3 startPos;

    Vector3 Place
    {
        get => IsLocal ? Object.LocalPosition : Object.Position;
        set
        {
            if (IsLocal)
                Object.LocalPosition = value;
            else
                Object.Position = value;
        }
    }

    protected override void OnStarted() => startPos = Place;

    /// <summary>
    /// The remainder is taken before the cast to float, which keeps precision as time grows. With
    /// Speed 2 at 4.5 seconds the phase is 0.25, the highest point.
    /// </summary>
    protected override void OnUpdate() =>
        Place = startPos + Vector3.UnitY * (Height * MathF.Sin((float)(Time.Now % Speed / Speed) * MathF.Tau));
}
