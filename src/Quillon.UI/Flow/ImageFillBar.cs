namespace Quillon.UI.Flow;

/// <summary>A bar that consists of several images. If one of them is partly filled, it shows the sprite for its level.</summary>
public sealed class ImageFillBar : Component
{
    [Authored] Image[] fillImages = [];
    /// <summary>The sprites of a partly filled image, from nearly empty to full.</summary>
    [Authored] Sprite[] fillSource = [];

    [Authored]
    public float FillAmount
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (Object) Draw();
        }
    }

    protected override void OnStarted() => Draw();

    void Draw()
    {
        var steps = (int)(Math.Clamp(FillAmount, 0, 1) * fillImages.Length * fillSource.Length + 1e-4f);
        for (var i = 0; i < fillImages.Length; i++)
        {
            var step = Math.Clamp(steps - i * fillSource.Length, 0, fillSource.Length);
            fillImages[i].Color = step > 0 ? Color.White : Color.Clear;
            if (step > 0) fillImages[i].Sprite = fillSource[step - 1];
        }
    }
}
