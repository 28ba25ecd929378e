namespace Gallery.Scenes.Toolkit;

/// <summary>
/// Panels and buttons of many sizes, each drawn from one small picture. Their corners keep their shape, and their edges have no dark rim on
/// any background.
/// </summary>
public sealed class NineSlices : GalleryScene
{
    public override float Duration => 0;

    public override void Build()
    {
        AddCamera(new(0, 0, -10), c => (c.Orthographic, c.OrthographicSize, c.ClearColor) = (true, 9.6f, Color.FromRgba(0xE9DFF7FF)));
        AddSprite("ui/panel", new(0, 4.6f), new(9.4f, 8));
        AddSprite("ui/panel", new(-2.9f, -1.7f), new(3.4f, 3.4f));
        AddSprite("ui/panel", new(1.9f, -1.7f), new(5.4f, 1.6f));
        AddSprite("ui/panel", new(3.9f, -4), new(0.7f, 2));
        AddSprite("ui/button", new(0, 2.2f), new(5.6f, 1.2f), 1);
        AddSprite("ui/button", new(0, 6.4f), new(3.2f, 1.12f), 1);
        AddSprite("ui/button", new(1.2f, -3.6f), new(3.4f, 1.12f), 1);
        AddSprite("track/tile", new(-3.4f, -6.8f), default, 1);
        AddSprite("track/tile", new(1.4f, -6.8f), new(5.6f, 2.56f), 1);
    }

    static void AddSprite(string id, Vector2 at, Vector2 size, int order = 0) =>
        new SceneObject(id) { LocalPosition = new(at, 0) }.Add<SpriteRenderer>(r =>
    {
        r.Sprite = Assets.Load<Sprite>(id);
        r.Size = size;
        r.SortingOrder = order;
    });
}
