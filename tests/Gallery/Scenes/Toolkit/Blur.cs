using Gallery.Scenes.Plays;

namespace Gallery.Scenes.Toolkit;

/// <summary>The blurred background of a dialog: what was drawn so far is scaled down, and then blurred in a few passes.</summary>
public sealed class Blur : GalleryScene
{
    readonly Track track = new();
    readonly RenderTexture a = new(90, 160, depth: false), b = new(90, 160, depth: false);

    public override float Duration => 0;

    public override void Build()
    {
        track.Build();
        track.Update(0.4f);
        var blur = new Material(Assets.Load<Shader>("blur"));
        Drawing.CamerasDrawn += () =>
        {
            using var capture = new Disposing(Drawing.CaptureScreen());
            Drawing.Blit(capture.Texture, a);
            for (var pass = 0; pass < 3; pass++)
            {
                blur.Properties.Set(Shader.Property("_Radius"), 1.5f + pass);
                Drawing.Blit(a, b, blur);
                Drawing.Blit(b, a, blur);
            }
        };
        Drawing.Add(new Over(a));
    }

    readonly record struct Disposing(Texture Texture) : IDisposable
    {
        public void Dispose() => Texture.Destroy();
    }

    /// <summary>Shows the blurred picture in the lower half of the screen.</summary>
    sealed class Over(Texture blurred) : IDrawSource
    {
        readonly Mesh mesh = Shapes.Square();

        public Camera? Camera => null;
        public int Order => 0;
        public int Layer => 0;

        public void Draw(List<DrawItem> into) => into.Add(new()
        {
            Mesh = mesh, IndexCount = 6, Material = Material.Plain, Texture = blurred,
            World = Matrix4x4.CreateScale(Display.Width, Display.Height, 1), Clip = new(0, 0, Display.Width, Display.Height / 2f),
        });
    }
}
