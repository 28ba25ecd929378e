using Vantor.Graphics;

namespace Vantor.UI;

public enum ImageType : byte { Simple, Sliced, Tiled, Filled }
public enum FillMethod : byte { Horizontal, Vertical, Radial90, Radial180, Radial360 }

/// <summary>Draws a sprite. Without one, it draws a plain rectangle.</summary>
public class Image : Graphic, ILayoutElement
{
    /// <summary>If a sprite has this many pixels per unit, each of its pixels is as large as one canvas unit.</summary>
    const float ReferencePixelsPerUnit = 100;

    Sprite? sprite;
    /// <summary>The sprite that the mesh shows: the image's own, or a smaller copy of it.</summary>
    Sprite? drawn;
    ImageType type;
    FillMethod fillMethod = FillMethod.Radial360;
    bool preserveAspect, fillCenter = true, fillClockwise = true;
    int fillOrigin;
    float fillAmount = 1, multiplier = 1;

    [Authored]
    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            if (ReferenceEquals(sprite, value)) return;
            var oldSize = SpriteSize;
            var oldTexture = MainTexture;
            sprite = value;
            drawn = value;
            MarkMesh();
            if (!ReferenceEquals(oldTexture, MainTexture)) MarkMaterial();
            if (oldSize != SpriteSize) MarkLayout();
        }
    }

    [Authored] public ImageType Type { get => type; set => Set(ref type, value); }
    [Authored] public bool PreserveAspect { get => preserveAspect; set => Set(ref preserveAspect, value); }
    /// <summary>Whether the middle of a sliced image is drawn.</summary>
    [Authored] public bool FillCenter { get => fillCenter; set => Set(ref fillCenter, value); }
    [Authored] public FillMethod FillMethod { get => fillMethod; set => Set(ref fillMethod, value); }
    /// <summary>
    /// The side or corner at which filling begins. Horizontal: left, right. Vertical: bottom, top. Radial90: bottom left, top left, top
    /// right, bottom right. Radial180: bottom, left, top, right. Radial360: bottom, right, top, left.
    /// </summary>
    [Authored] public int FillOrigin { get => fillOrigin; set => Set(ref fillOrigin, value); }
    [Authored] public bool FillClockwise { get => fillClockwise; set => Set(ref fillClockwise, value); }
    [Authored] public float FillAmount { get => fillAmount; set => Set(ref fillAmount, Math.Clamp(value, 0, 1)); }
    /// <summary>A factor for the pixels per unit. The larger it is, the smaller are borders and tiles.</summary>
    [Authored] public float PixelsPerUnitMultiplier { get => multiplier; set => Set(ref multiplier, Math.Max(0.01f, value)); }

    /// <summary>The number of the sprite's pixels per canvas unit. It determines the size of borders and tiles.</summary>
    public float PixelsPerUnit => (sprite ? sprite.PixelsPerUnit : ReferencePixelsPerUnit) / ReferencePixelsPerUnit * multiplier;

    public override Texture? MainTexture
    {
        get
        {
            var shown = IsShapedByOthers ? sprite : drawn;
            return shown ? shown.Texture : null;
        }
    }

    /// <summary>
    /// Whether other classes create the mesh. Then the full-size sprite is always drawn, since these classes don't know its smaller copies.
    /// </summary>
    protected virtual bool IsShapedByOthers => false;

    /// <summary>The part of the rectangle that the sprite fills.</summary>
    public Rect DrawnArea => type is ImageType.Simple or ImageType.Filled ? UnslicedArea : Rect.Area;
    /// <summary>The area that the sprite would fill if it wasn't sliced or tiled.</summary>
    public Rect UnslicedArea => preserveAspect && sprite ? KeepAspect(Rect.Area) : Rect.Area;

    Vector2 SpriteSize => sprite ? sprite.Area.Size * (ReferencePixelsPerUnit / sprite.PixelsPerUnit) : Vector2.Zero;

    public virtual float MinSize(int axis) => 0;
    public virtual float PreferredSize(int axis)
    {
        if (!sprite) return 0;
        if (type is ImageType.Simple or ImageType.Filled) return SpriteSize[axis];
        return (sprite.Border[axis] + sprite.Border[axis + 2]) * (ReferencePixelsPerUnit / sprite.PixelsPerUnit);
    }
    public virtual float FlexibleSize(int axis) => -1;
    public int LayoutPriority => 0;

    void Set<T>(ref T field, T value) where T : struct
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        MarkMesh();
    }

    protected override void Populate(MeshBuilder mesh)
    {
        var area = DrawnArea;
        if (area.Width <= 0 || area.Height <= 0) return;
        var hasCopies = sprite && sprite.Smaller && type is ImageType.Simple or ImageType.Filled && !IsShapedByOthers;
        drawn = hasCopies ? sprite!.ForSize(area.Size * PixelsPerLocalUnit) : sprite;
        var uv = drawn ? drawn.OuterUV : new(0, 0, 1, 1);

        if (type == ImageType.Filled) ImageShapes.AddFilled(mesh, area, Color, uv, fillMethod, fillOrigin, fillClockwise, fillAmount);
        else if (type == ImageType.Simple || !sprite) mesh.AddQuad(area.Min, area.Max, Color, uv);
        else
        {
            var border = FitBorder(sprite.Border / PixelsPerUnit, area.Size);
            if (type == ImageType.Sliced) ImageShapes.AddSliced(mesh, area, Color, uv, sprite.InnerUV, border, fillCenter);
            else ImageShapes.AddTiled(mesh, area, Color, uv, sprite.InnerUV, border, sprite.Area.Size / PixelsPerUnit, fillCenter);
        }
    }

    /// <summary>
    /// The number of screen pixels per local unit. Scales below 1 are ignored, since the image may be about to grow to its full size.
    /// </summary>
    float PixelsPerLocalUnit
    {
        get
        {
            var root = Canvas ? Canvas.Root : null;
            if (!root || root.Mode == CanvasMode.World) return float.PositiveInfinity;
            var scale = 1f;
            for (var o = Object; !ReferenceEquals(o, root.Object); o = o.Parent!)
                scale *= Math.Max(1, Math.Max(Math.Abs(o.LocalScale.X), Math.Abs(o.LocalScale.Y)));
            return scale * root.ScaleFactor;
        }
    }

    Rect KeepAspect(Rect area)
    {
        var pictureSize = sprite!.Area.Size;
        if (pictureSize.X <= 0 || pictureSize.Y <= 0) return area;
        var size = pictureSize * Math.Min(area.Width / pictureSize.X, area.Height / pictureSize.Y);
        // The free space is divided in the same proportion as the rectangle is divided by its pivot.
        var min = area.Min + (area.Size - size) * Rect.Pivot;
        return new(min.X, min.Y, size.X, size.Y);
    }

    /// <summary>Returns the border. If it doesn't fit, all sides are shrunk by the same factor, so that round corners stay round.</summary>
    static Vector4 FitBorder(Vector4 border, Vector2 size)
    {
        var sum = new Vector2(border.X + border.Z, border.Y + border.W);
        var scaleX = sum.X > 0 ? size.X / sum.X : 1;
        var scaleY = sum.Y > 0 ? size.Y / sum.Y : 1;
        return border * Math.Min(1, Math.Min(scaleX, scaleY));
    }
}
