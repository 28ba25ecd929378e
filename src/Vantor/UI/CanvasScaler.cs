namespace Vantor.UI;

/// <summary>Scales a root canvas so that it has its reference size, whatever the size of the window.</summary>
public sealed class CanvasScaler : Component
{
    [Authored] public Vector2 ReferenceSize = new(1080, 1920);
    /// <summary>Determines which side sets the scale: 0 for the width, 1 for the height. In between, both sides count.</summary>
    [Authored] public float Match;

    // With a Match of 0.5, the logarithms keep the scale the same if a window becomes twice as wide and half as high.
    internal float GetScale(Vector2 pixels) => MathF.Pow(2, float.Lerp(
        MathF.Log2(Math.Max(1, pixels.X) / ReferenceSize.X), MathF.Log2(Math.Max(1, pixels.Y) / ReferenceSize.Y), Math.Clamp(Match, 0, 1)));
}
