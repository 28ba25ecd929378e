namespace Quillon.UI.Scenery;

/// <summary>Moves its object up and down. Other components may move it sideways meanwhile.</summary>
public sealed class BobMotion : Component
{
    /// <summary>The duration of one movement up and down, in seconds.</summary>
    [Authored] public float Speed = 2;
    [Authored] public float Height = 1;
    [Authored] public bool IsLocal;

    float startY;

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

    protected override void OnStarted() => startY = Place.Y;

    protected override void OnUpdate() =>
        Place = Place with { Y = startY + Height * MathF.Sin((float)(Time.Now % Speed / Speed) * MathF.Tau) };
}
