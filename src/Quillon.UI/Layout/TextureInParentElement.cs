namespace Quillon.UI.Layout;

/// <summary>Keeps the proportions of a picture whose size is only known once it is there.</summary>
public abstract class TextureInParentElement : Component
{
    [Authored] UIRect? target = null;
    [Authored] UIRect? parent = null;
    [Authored] Graphic? image = null;

    (Texture? Texture, Vector2 Room) fitted;

    /// <summary>How much larger than the texture the target is, given how often it fits along either side.</summary>
    protected abstract float ChooseScale(float horizontal, float vertical);

    protected override void OnLateUpdate()
    {
        if (!target || !parent || !image) return;
        var (texture, room) = (image.MainTexture, parent.Area.Size);
        if (!texture || (texture, room) == fitted) return;
        fitted = (texture, room);
        var scale = ChooseScale(room.X / texture.Width, room.Y / texture.Height);
        (target.Width, target.Height) = (texture.Width * scale, texture.Height * scale);
    }
}

/// <summary>Covers its parent, and stands out where the proportions differ.</summary>
public sealed class EnvelopeTextureInParentElement : TextureInParentElement
{
    protected override float ChooseScale(float horizontal, float vertical) => Math.Max(horizontal, vertical);
}

/// <summary>Shows all of it, and leaves room where the proportions differ.</summary>
public sealed class FitTextureInParentElement : TextureInParentElement
{
    protected override float ChooseScale(float horizontal, float vertical) => Math.Min(horizontal, vertical);
}
