using Vantor.Animation;

namespace Kestrine.Game.UI.Screens;

/// <summary>Puts a blurred picture of what the player saw last behind a dialog.</summary>
public sealed class UIBlurrer
{
    const int MaxBlurrers = 4, DivideResolutionBy = 6, BlurPasses = 3;
    const float BlurRadius = 1.5f, FadeTime = 0.14f;

    [Inject] readonly VantorFactory vantorFactory = null!;

    readonly Dictionary<SceneObject, RawImage> blurrersByObject = [];
    Material? blur;

    public CanvasGroup? GetBlurrerCanvasGroup(SceneObject gameObjectToBeBehind) =>
        blurrersByObject.TryGetValue(gameObjectToBeBehind, out var image) && image ? image.Get<CanvasGroup>() : null;

    public void StartBlurBehindObject(SceneObject gameObjectToBeBehind)
    {
        StopBlur(gameObjectToBeBehind);
        if (blurrersByObject.Count >= MaxBlurrers || !gameObjectToBeBehind.Parent)
            return;
        var image = vantorFactory.InstantiateGameObject("Blurrer", gameObjectToBeBehind.Parent).Add<RawImage>();
        image.Texture = BlurScreen();
        image.Touchable = false;
        image.Rect.Fill();
        var toEdges = vantorFactory.AddComponent<UISafeRegionClampableElement>(image.Object);
        toEdges.ClampToTop = toEdges.ClampToLeft = toEdges.ClampToRight = toEdges.ClampToBottom = true;
        toEdges.ApplySafeRegion();
        image.Object.Add<CanvasGroup>().Alpha = 0;
        image.Object.Destroyed += _ => image.Texture!.Destroy();
        blurrersByObject[gameObjectToBeBehind] = image;
        // Its owner may go without a word.
        gameObjectToBeBehind.Destroyed += StopBlur;
        RefreshBlurrerPositions();
        Fade(gameObjectToBeBehind, 1);
    }

    /// <summary>Moves every picture to where its object is among its siblings.</summary>
    public void RefreshBlurrerPositions()
    {
        foreach (var (before, image) in blurrersByObject)
        {
            var index = before.SiblingIndex;
            image.Object.SiblingIndex = image.Object.SiblingIndex < index ? index - 1 : index;
        }
    }

    /// <summary>To be called when the object begins to go, so that the picture goes with it.</summary>
    public void FadeOut(SceneObject gameObjectToBeBehind) => Fade(gameObjectToBeBehind, 0);

    void Fade(SceneObject gameObjectToBeBehind, float alpha)
    {
        if (GetBlurrerCanvasGroup(gameObjectToBeBehind) is not { } group || !group)
            return;
        Tweens.KillAll(group);
        var fade = Tweens.To(() => group.Alpha, now => group.Alpha = now, alpha, FadeTime);
        fade.Unscaled = true;
        fade.SetOwner(group);
    }

    public void StopBlur(SceneObject gameObjectToBeBehind)
    {
        if (!blurrersByObject.Remove(gameObjectToBeBehind, out var image))
            return;
        gameObjectToBeBehind.Destroyed -= StopBlur;
        if (image)
            image.Object.Destroy();
    }

    RenderTexture BlurScreen()
    {
        if (!blur)
            blur = new(Assets.Load<Shader>("blur"));
        var (width, height) = (Math.Max(1, Display.Width / DivideResolutionBy), Math.Max(1, Display.Height / DivideResolutionBy));
        RenderTexture blurred = new(width, height, depth: false), other = new(width, height, depth: false);
        var screen = Drawing.CaptureScreen();
        Drawing.Blit(screen, blurred);
        for (var pass = 0; pass < BlurPasses; pass++)
        {
            blur.Properties.Set(Shader.Property("_Radius"), BlurRadius + pass);
            Drawing.Blit(blurred, other, blur);
            Drawing.Blit(other, blurred, blur);
        }
        screen.Destroy();
        other.Destroy();
        return blurred;
    }
}
