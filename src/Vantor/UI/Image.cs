using Vantor.Graphics;

namespace Vantor.UI;

public enum ImageType : byte { Simple, Sliced, Tiled, Filled }
public enum FillMethod : byte { Horizontal, Vertical, Radial90, Radial180, Radial360 }

public class Image : Graphic
{
    [Authored] public Sprite? Sprite { get => throw null!; set => throw null!; }
    [Authored] public ImageType Type { get => throw null!; set => throw null!; }
    [Authored] public bool PreserveAspect { get => throw null!; set => throw null!; }
    [Authored] public bool FillCenter { get => throw null!; set => throw null!; }
    [Authored] public FillMethod FillMethod { get => throw null!; set => throw null!; }
    /// <summary>The side or corner that filling begins at, counted as in the method's description.</summary>
    [Authored] public int FillOrigin { get => throw null!; set => throw null!; }
    [Authored] public bool FillClockwise { get => throw null!; set => throw null!; }
    [Authored] public float FillAmount { get => throw null!; set => throw null!; }
    [Authored] public float PixelsPerUnitMultiplier { get => throw null!; set => throw null!; }
    public void SetNativeSize() => throw null!;
}

/// <summary>Draws a whole texture, such as a camera's.</summary>
public sealed class RawImage : Graphic
{
    [Authored] public Texture? Texture { get => throw null!; set => throw null!; }
    [Authored] public Rect UVArea { get => throw null!; set => throw null!; }
}

/// <summary>Shows children only where the graphic beside it is drawn.</summary>
public sealed class Mask : Component
{
    [Authored] public bool ShowGraphic = true;
}

/// <summary>Cuts children off at the rectangle: cheaper than a mask.</summary>
public sealed class RectMask : Component
{
    [Authored] public Vector4 Padding;
}
