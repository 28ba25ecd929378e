/*
 * Declares a particle system's authored settings as public fields with their initial values, next
 * to the properties and methods for playing it, whose bodies consist of a throw expression.
 */
using Vantor.Animation;

namespace Vantor.Graphics;

/// <summary>Small sprites that are born, move and fade. Simulated on the CPU, drawn as one mesh.</summary>
public sealed class ParticleSystem : Renderer
{
    // What a template sets
    [Authored] public float Rate, Lifetime = 1, Speed = 1, Size = 0.1f, Gravity, Spread = 25, Duration = 5;
    [Authored] public int Burst, MaxCount = 200;
    /// <summary>
    /// A field without an initial value here starts at zero, such as Rate and Burst, while these
    /// three switches start on.
    /// </summary>
    [Authored] public bool Loop = true, PlayOnStart = true, WorldSpace = true;
    [Authored] public Vector3 ShapeSize;
    [Authored] public Sprite? Sprite = null;
    [Authored] public Gradient? ColorOverLife = null;
    [Authored] public Curve? SizeOverLife = null;

    /// <summary>
    /// Throwing null raises a NullReferenceException at run time; the exclamation mark only
    /// silences the compiler's nullability warning.
    /// </summary>
    public Color StartColor { get => throw null!; set => throw null!; }
    public float StartSizeMultiplier { get => throw null!; set => throw null!; }
    public Vector3 ShapeScale { get => throw null!; set => throw null!; }
    public int AliveCount => throw null!;
    public bool IsPlaying => throw null!;
    public void Play(bool withChildren = true) => throw null!;
    public void Stop(bool withChildren = true, bool clear = false) => throw null!;
    public void Emit(int count) => throw null!;
    public override Bounds WorldBounds => throw null!;
}
