namespace Quillon.UI.Scenery;

/// <summary>Scrolls an image's texture. Speeds are in texture sizes per second.</summary>
public sealed class UvAnimator : Component
{
    [Authored] float uSpeed = 0, vSpeed = 0;
    /// <summary>The image whose texture scrolls. Null for the one on the same object.</summary>
    [Authored] RawImage? image = null;

    protected override void OnStarted()
    {
        if (!image) image = Get<RawImage>();
        if (image && image.Texture)
            image.Texture.Wrap = WrapMode.Repeat;
    }

    protected override void OnUpdate()
    {
        if (!image) return;
        var area = image.UVArea;
        image.UVArea = new(Wrap(area.X + uSpeed * Time.Delta), Wrap(area.Y + vSpeed * Time.Delta), area.Width, area.Height);

        static float Wrap(float place) => place - MathF.Floor(place);
    }
}
