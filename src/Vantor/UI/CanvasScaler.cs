namespace Vantor.UI;

/// <summary>Scales a root canvas so that it measures its reference size whatever the window.</summary>
public sealed class CanvasScaler : Component
{
    [Authored] public Vector2 ReferenceSize = new(1080, 1920);
    /// <summary>0 matches the width, 1 the height.</summary>
    [Authored] public float Match;

    // Between the two, twice as wide and half as high must cancel out, hence the logarithms.
    internal float GetScale(Vector2 pixels) => MathF.Pow(2, float.Lerp(
        MathF.Log2(Math.Max(1, pixels.X) / ReferenceSize.X), MathF.Log2(Math.Max(1, pixels.Y) / ReferenceSize.Y), Math.Clamp(Match, 0, 1)));
}
