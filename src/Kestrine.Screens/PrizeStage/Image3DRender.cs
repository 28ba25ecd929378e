namespace Kestrine.Screens.PrizeStage;

/// <summary>
/// Renders a small scene of its own. The scene is shown by an image in the UI or, without an image, directly on the screen.
/// </summary>
public sealed class Image3DRender : Component
{
    const int LargestSide = 4096;
    /// <summary>If the image's size changes by no more than this number of pixels, the texture is kept.</summary>
    const int Tolerance = 2;

    [Authored] RawImage? image = null;
    [Authored] Camera? cam = null;
    /// <summary>The parent of the objects that are shown. If null, the component's own object is used.</summary>
    [Authored] SceneObject? content = null;
    [Authored] bool useScreenPixelScale = true;

    RenderTexture? texture;

    public Camera? Cam => cam;
    public SceneObject ContentTransform => content ? content : Object;

    public void AddSubject(SceneObject? subject)
    {
        if (subject) subject.SetParentLocal(ContentTransform);
    }

    public void SetTargetRawImage(RawImage? target)
    {
        image = target;
        // The existing texture is assigned here, since OnLateUpdate only assigns a texture when it creates one.
        if (image && texture) image.Texture = texture;
    }

    protected override void OnLateUpdate()
    {
        if (!cam || !image || !image.Object.ActiveInHierarchy || ContentTransform.Children.Count == 0) return;
        var canvas = useScreenPixelScale ? image.Object.GetInParents<Canvas>(true) : null;
        var size = image.Rect.Area.Size * (canvas ? canvas.ScaleFactor : 1);
        if (size.X <= 0 || size.Y <= 0) return;
        var width = ToPixels(size.X);
        var height = ToPixels(size.Y);
        if (texture && Math.Abs(texture.Width - width) <= Tolerance && Math.Abs(texture.Height - height) <= Tolerance) return;
        CleanRender();
        texture = new(width, height, samples: Drawing.Samples);
        cam.Target = texture;
        image.Texture = texture;
        ClearRenderTexture(texture);
    }

    /// <summary>Makes the texture transparent until a camera draws into it.</summary>
    public static void ClearRenderTexture(RenderTexture target)
    {
        Texture nothing = new(1, 1, [0, 0, 0, 0]);
        Drawing.Blit(nothing, target);
        nothing.Destroy();
    }

    static int ToPixels(float length) => (int)Math.Clamp(MathF.Round(length), 1, LargestSide);

    public void CleanRender()
    {
        if (texture) texture.Destroy();
        texture = null;
    }

    protected override void OnDestroyed() => CleanRender();
}
