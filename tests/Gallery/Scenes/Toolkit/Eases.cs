/*
 * Builds one row per Ease value, with a label on the left and a bar whose endless tween runs
 * between x 400 and x 880. Build sets everything up once, and the tween sequences then move the
 * bars by themselves.
 */
using Vantor.Animation;
using Vantor.Text;

namespace Gallery.Scenes.Toolkit;

/// <summary>All easing curves. Each one moves a bar to the right, waits a little, and moves it back.</summary>
public sealed class Eases : GalleryScene
{
    public override float Duration => 1.4f;

    public override void Build()
    {
        AddCamera(default);
        var canvas = new SceneObject("Canvas");
        canvas.Add<Canvas>();
        canvas.Add<CanvasScaler>();
        var eases = Enum.GetValues<Ease>();
        for (var i = 0; i < eases.Length; i++)
        {
            // Rows go down from the top edge, so y is negative: row 0 is at -30, row 3 at -210.
            var y = -30 - i * 60f;
            var name = new SceneObject("Name", canvas).Add<TextLabel>();
            (name.Text, name.FontSize, name.Align, name.Color) = (eases[i].ToString(), 34, TextAlign.Left, Color.FromRgba(0xFFFFFF90));
            Place(name.Rect, new(40, y), new(400, 50));

            var bar = new SceneObject("Bar", canvas).Add<Image>();
            bar.Color = Color.Lerp(Color.FromRgba(0xFF6B5EFF), Color.FromRgba(0xFFC14DFF), i / (float)eases.Length);
            Place(bar.Rect, new(400, y), new(60, 44));
            // Declared inside the loop so that the getter and setter of a tween capture their own
            // bar.
            var rect = bar.Rect;
            Tweens.Sequence()
                .Append(Tweens.To(() => rect.AnchoredPosition, p => rect.AnchoredPosition = p, new Vector2(880, y), 1).SetEase(eases[i]))
                .AppendDelay(0.2f).SetLoops(-1, LoopMode.Yoyo);
        }
    }

    /// <summary>
    /// Anchors and pivot all sit at the parent's top left corner, so a position is the distance
    /// between the two top left corners.
    /// </summary>
    static void Place(UIRect rect, Vector2 at, Vector2 size)
    {
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new(0, 1), new(0, 1), new(0, 1));
        (rect.SizeDelta, rect.AnchoredPosition) = (size, at);
    }
}
