namespace Kestrine.Game.UI.Controls;

public sealed class UIButtonImage : UIButton
{
    [Authored] Image? imageObject = null;
    [Authored] Sprite? imageSprite = null;

    protected override void OnStarted()
    {
        base.OnStarted();
        Setup(imageSprite);
    }

    /// <summary>Sets the button's image. Null keeps the current one.</summary>
    public void Setup(Sprite? sprite)
    {
        if (!imageObject) return;
        imageSprite = sprite ? sprite : imageObject.Sprite;
        imageObject.Sprite = imageSprite;
    }
}
