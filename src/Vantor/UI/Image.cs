using Vantor.Graphics;

namespace Vantor.UI;

public enum ImageType : byte { Simple, Sliced, Tiled, Filled }
public enum FillMethod : byte { Horizontal, Vertical, Radial90, Radial180, Radial360 }

/// <summary>Draws a sprite, or a plain area without one.</summary>
public class Image : Graphic, ILayoutElement
{
    /// <summary>A sprite with this many pixels to a unit shows each of them as one unit of the canvas.</summary>
    const float ReferencePixelsPerUnit = 100;

    Sprite? _sprite;
    ImageType _type;
    FillMethod _fillMethod = FillMethod.Radial360;
    bool _preserveAspect, _fillCenter = true, _fillClockwise = true;
    int _fillOrigin;
    float _fillAmount = 1, _multiplier = 1;

    [Authored]
    public Sprite? Sprite
    {
        get => _sprite;
        set
        {
            if (ReferenceEquals(_sprite, value)) return;
            var oldSize = SpriteSize;
            var oldTexture = MainTexture;
            _sprite = value;
            MarkMesh();
            if (!ReferenceEquals(oldTexture, MainTexture)) MarkMaterial();
            if (oldSize != SpriteSize) MarkLayout();
        }
    }

    [Authored] public ImageType Type { get => _type; set => Set(ref _type, value); }
    [Authored] public bool PreserveAspect { get => _preserveAspect; set => Set(ref _preserveAspect, value); }
    /// <summary>Whether a sliced image has a middle.</summary>
    [Authored] public bool FillCenter { get => _fillCenter; set => Set(ref _fillCenter, value); }
    [Authored] public FillMethod FillMethod { get => _fillMethod; set => Set(ref _fillMethod, value); }
    /// <summary>
    /// The side or corner that filling begins at. Horizontal: left, right. Vertical: bottom, top. Radial90: bottom left, top left,
    /// top right, bottom right. Radial180: bottom, left, top, right. Radial360: bottom, right, top, left.
    /// </summary>
    [Authored] public int FillOrigin { get => _fillOrigin; set => Set(ref _fillOrigin, value); }
    [Authored] public bool FillClockwise { get => _fillClockwise; set => Set(ref _fillClockwise, value); }
    [Authored] public float FillAmount { get => _fillAmount; set => Set(ref _fillAmount, Math.Clamp(value, 0, 1)); }
    /// <summary>Larger makes borders and tiles smaller.</summary>
    [Authored] public float PixelsPerUnitMultiplier { get => _multiplier; set => Set(ref _multiplier, Math.Max(0.01f, value)); }

    /// <summary>Pixels of the sprite's borders and tiles to each unit of the canvas.</summary>
    public float PixelsPerUnit => (_sprite ? _sprite.PixelsPerUnit : ReferencePixelsPerUnit) / ReferencePixelsPerUnit * _multiplier;

    public override Texture? MainTexture => _sprite ? _sprite.Texture : null;

    /// <summary>The part of the rectangle that the sprite fills.</summary>
    public Rect DrawnArea => _type is ImageType.Simple or ImageType.Filled ? UnslicedArea : Rect.Area;
    /// <summary>The same for the sprite in one piece, whatever the type.</summary>
    public Rect UnslicedArea => _preserveAspect && _sprite ? KeepAspect(Rect.Area) : Rect.Area;

    Vector2 SpriteSize => _sprite ? _sprite.Area.Size * (ReferencePixelsPerUnit / _sprite.PixelsPerUnit) : Vector2.Zero;

    public virtual float MinSize(int axis) => 0;
    public virtual float PreferredSize(int axis)
    {
        if (!_sprite) return 0;
        if (_type is ImageType.Simple or ImageType.Filled) return SpriteSize[axis];
        return (_sprite.Border[axis] + _sprite.Border[axis + 2]) * (ReferencePixelsPerUnit / _sprite.PixelsPerUnit);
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
        var uv = _sprite ? _sprite.OuterUV : new(0, 0, 1, 1);

        if (_type == ImageType.Filled) ImageShapes.AddFilled(mesh, area, Color, uv, _fillMethod, _fillOrigin, _fillClockwise, _fillAmount);
        else if (_type == ImageType.Simple || !_sprite) mesh.AddQuad(area.Min, area.Max, Color, uv);
        else
        {
            var border = FitBorder(_sprite.Border / PixelsPerUnit, area.Size);
            if (_type == ImageType.Sliced) ImageShapes.AddSliced(mesh, area, Color, uv, _sprite.InnerUV, border, _fillCenter);
            else ImageShapes.AddTiled(mesh, area, Color, uv, _sprite.InnerUV, border, _sprite.Area.Size / PixelsPerUnit, _fillCenter);
        }
    }

    Rect KeepAspect(Rect area)
    {
        var sprite = _sprite!.Area.Size;
        if (sprite.X <= 0 || sprite.Y <= 0) return area;
        var size = sprite * Math.Min(area.Width / sprite.X, area.Height / sprite.Y);
        // What is left over lies on both sides of the pivot in its proportion.
        var min = area.Min + (area.Size - size) * Rect.Pivot;
        return new(min.X, min.Y, size.X, size.Y);
    }

    /// <summary>Borders that don't fit shrink all together, so that round corners stay round.</summary>
    static Vector4 FitBorder(Vector4 border, Vector2 size)
    {
        var sum = new Vector2(border.X + border.Z, border.Y + border.W);
        return border * Math.Min(1, Math.Min(sum.X > 0 ? size.X / sum.X : 1, sum.Y > 0 ? size.Y / sum.Y : 1));
    }
}
