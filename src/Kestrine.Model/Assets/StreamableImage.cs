namespace Kestrine.Model.Assets;

public partial class StreamableImage
{
    const float UnknownAspectRatio = 2;

    /// <summary>Whether the proportions are known before the picture is loaded. If not, the picture's own size decides.</summary>
    public bool HasAspectRatioDefined => rect is { width: > 0, height: > 0 } || this is { width: > 0, height: > 0 };

    /// <summary>The ratio of width to height of the part that is shown.</summary>
    public float AspectRatio => rect is { width: > 0, height: > 0 } ? (float)rect.width / rect.height
        : this is { width: > 0, height: > 0 } ? (float)width / height
        : UnknownAspectRatio;
}
