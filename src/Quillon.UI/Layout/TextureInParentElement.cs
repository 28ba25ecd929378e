namespace Quillon.UI.Layout;

/// <summary>Fits a picture to its parent without changing the picture's proportions, even if it is loaded later.</summary>
public abstract class TextureInParentElement : Component
{
    [Authored] UIRect? target = null;
    [Authored] UIRect? parent = null;
    [Authored] Graphic? image = null;

    (Vector2 Picture, Vector2 Room) fitted;

    /// <summary>
    /// Returns the scale of the picture. The parameters are the scales at which it would fill the parent's width and height.
    /// </summary>
    protected abstract float ChooseScale(float horizontal, float vertical);

    protected override void OnLateUpdate()
    {
        if (!target || !parent || !image) return;
        var picture = MeasurePicture(image);
        var room = parent.Area.Size;
        if (picture is not { X: > 0, Y: > 0 } || (picture, room) == fitted) return;
        fitted = (picture, room);
        var scale = ChooseScale(room.X / picture.X, room.Y / picture.Y);
        target.Width = picture.X * scale;
        target.Height = picture.Y * scale;
    }

    /// <summary>Returns the size of a picture, which may be only a part of its texture.</summary>
    static Vector2 MeasurePicture(Graphic image)
    {
        if (image is Image { Sprite: var sprite } && sprite) return sprite.Area.Size;
        if (image.MainTexture is var texture && !texture) return default;
        return new Vector2(texture.Width, texture.Height) * (image is RawImage raw ? Vector2.Abs(raw.UVArea.Size) : Vector2.One);
    }
}

/// <summary>Makes the picture cover its whole parent. If the proportions differ, it extends beyond two sides.</summary>
public sealed class EnvelopeTextureInParentElement : TextureInParentElement
{
    protected override float ChooseScale(float horizontal, float vertical) => Math.Max(horizontal, vertical);
}

/// <summary>Shows the whole picture. If the proportions differ, two sides of the parent stay empty.</summary>
public sealed class FitTextureInParentElement : TextureInParentElement
{
    protected override float ChooseScale(float horizontal, float vertical) => Math.Min(horizontal, vertical);
}
