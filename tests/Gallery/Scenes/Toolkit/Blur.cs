using Gallery.Scenes.Plays;

namespace Gallery.Scenes.Toolkit;

/// <summary>What lies behind a dialog: the picture so far, smaller and blurred in a few passes, and a panel over it.</summary>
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

    /// <summary>The lower half shows the blurred picture.</summary>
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
