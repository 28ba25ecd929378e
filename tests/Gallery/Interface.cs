/*
 * Builds controls from plain numbers and computes their sprites in memory, so that no image file
 * is needed. A scene starts with AddCanvas and passes the result, or a control made here, as the
 * parent of the next control. AddImage places its rectangle with Add, while AddLabel fills its
 * parent. Round and Disc are drawn on first use and then shared.
 */
namespace Gallery;

/// <summary>Creates simple controls in the game's colours, for scenes without the game's templates.</summary>
public static class Interface
{
    public static readonly Color Panel = Color.FromRgba(0x3B1E6DFF), Dark = Color.FromRgba(0x1E1244FF), Coral = Color.FromRgba(0xFF6B5EFF),
        Amber = Color.FromRgba(0xFFC14DFF), Mint = Color.FromRgba(0x6CF5C2FF), Porcelain = Color.FromRgba(0xFFF1E0FF);

    static Sprite? round;
    static Sprite? disc;

    /// <summary>A white square with round corners, which keep their shape when it's stretched.</summary>
    public static Sprite Round => round ? round : round = Draw(80, 36, border: 36);
    public static Sprite Disc => disc ? disc : disc = Draw(80, 40, border: 0);

    public static Canvas AddCanvas(Vector2 size)
    {
        var o = new SceneObject("Canvas");
        o.Add<CanvasScaler>(s => s.ReferenceSize = size);
        new SceneObject("Events").Add<EventDispatcher>();
        return o.Add<Canvas>();
    }

    /// <summary>Adds a rectangle. Left and top are the distances of its top left corner from the parent's.</summary>
    public static UIRect Add(Component parent, string name, float left, float top, float width, float height)
    {
        var rect = new SceneObject(name, parent.Object).Add<UIRect>();
        rect.AnchorMin = rect.AnchorMax = new(0, 1);
        rect.Pivot = new(0.5f);
        rect.SizeDelta = new(width, height);
        // The pivot is the middle, so this is the centre's position, and y points up: left 10, top
        // 20, width 100 and height 40 give (60, -40).
        rect.AnchoredPosition = new(left + width / 2, -top - height / 2);
        return rect;
    }

    /// <summary>
    /// Only Round itself is sliced, so that its corners keep their shape; other sprites are
    /// stretched as a whole.
    /// </summary>
    public static Image AddImage(
        Component parent, string name, float left, float top, float width, float height, Color color, Sprite? sprite = null)
    {
        var image = Add(parent, name, left, top, width, height).Object.Add<Image>();
        (image.Sprite, image.Color, image.Type) = (sprite, color, ReferenceEquals(sprite, Round) ? ImageType.Sliced : ImageType.Simple);
        return image;
    }

    public static TextLabel AddLabel(Component parent, string text, float size, Color color, float left = 0, float right = 0)
    {
        var label = new SceneObject("Label", parent.Object).Add<TextLabel>();
        (label.Text, label.FontSize, label.Color, label.Touchable) = (text, size, color, false);
        label.Rect.Fill(left, 0, right);
        return label;
    }

    /// <summary>
    /// A pixel's opacity depends on its distance from an inner square, which is what remains when
    /// the radius, at most half the size, is taken off each side. With size 80 and radius 36, that
    /// square reaches 4 pixels from the centre; with radius 40 it is a point, which makes a disc.
    /// </summary>
    static Sprite Draw(int size, float radius, float border)
    {
        var rgba = new byte[size * size * 4];
        for (var i = 0; i < size * size; i++)
        {
            var inner = new Vector2(size / 2f - radius);
            var beyond = Vector2.Max(
                Vector2.Zero, Vector2.Abs(new Vector2(i % size + 0.5f, i / size + 0.5f) - new Vector2(size / 2f)) - inner);
            // A pixel whose centre lies exactly on the edge gets half the opacity. Four equal
            // bytes are white with premultiplied alpha.
            rgba.AsSpan(i * 4, 4).Fill((byte)(Math.Clamp(radius - beyond.Length() + 0.5f, 0, 1) * 255));
        }
        return new(new Texture(size, size, rgba), new(0, 0, size, size), new(0.5f), 100, new(border));
    }
}
