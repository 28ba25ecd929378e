/*
 * Fills a canvas with one column of labels that cover scripts, fonts, tags, wrapping and fitting.
 * Build registers the link style and the coin sprite first, because labels further down name them
 * in their tags. The local function Add then creates each label and moves the shared y down past
 * it, so the order of the calls is the order on the screen.
 */
using Vantor.Text;

namespace Gallery.Scenes.Toolkit;

/// <summary>Text in many scripts, sizes and styles.</summary>
public sealed class Texts : GalleryScene
{
    public override float Duration => 0;

    public override void Build()
    {
        AddCamera(default);
        var canvas = new SceneObject("Canvas");
        canvas.Add<Canvas>();
        canvas.Add<CanvasScaler>();
        TextTags.Styles["Link"] = "<b><color=#6CF5C2>";
        TextTags.AddSprite("coin", MakeCoin());

        // The distance from the top of the canvas to the next label; Add captures and advances it.
        var y = 24f;
        Add("Perfect!", 150, l => (l.Font, l.OutlineColor, l.OutlineWidth, l.GlowColor, l.GlowWidth) =
            (Assets.Load<Font>("title"), Color.FromRgba(0x120B2EFF), 0.05f, Color.FromRgba(0xFF6B5ECC), 0.1f));
        Add("1,234,567", 120, l => (l.Font, l.Color) = (Assets.Load<Font>("title"), Color.FromRgba(0xFFC14DFF)));
        Add("Sphinx of black quartz, judge my vow. AVATAR To fi ffl", 44);
        Add("<b>Bold</b>, <i>italic</i>, <color=\"orange\">named</color>, <color=#FF6B5E>coral</color>, <size=150%>large</size> and <size=28>small</size>, <style=\"Link\"><link=\"shop\">a link</link></style>", 44);
        Add("Win <sprite=0> 250 or <sprite name=\"coin\"> 1,000 today", 52);
        Add("鏡花水月。音楽に合わせてタップしよう！", 48);
        Add("跟着音乐的节奏点击方块", 48);
        Add("음악에 맞춰 타일을 탭하세요", 48);
        Add("اضغط على المربعات مع الإيقاع 123", 48);
        Add("שלום עולם, נגן איתנו", 48);
        Add("แตะแผ่นกระเบื้องให้ตรงจังหวะเพลง ที่นี่", 48);
        Add("Πάτησε τα πλακίδια στον ρυθμό", 48);
        Add("Chạm vào các ô theo điệu nhạc. Нажимай в такт!", 44);
        Add("Twenty points are small but must be read with ease: 0123456789", 20);
        Add("完璧！ 완벽해요 Tuyệt vời Τέλειο สุดยอด", 50, l => l.Font = Assets.Load<Font>("title"));
        Add("Thirty points, seen on buttons and lists in every menu", 30);
        Add(
            "This line is far too long for the place that it was given, so it ends early", 40,
            l => (l.Wrap, l.Overflow) = (false, TextOverflow.Ellipsis));
        Add("This one shrinks until it fits into the place that it was given, all of it", 60, l => (l.Wrap, l.AutoSize) = (false, true));
        Add("Justified text fills its lines from edge to edge, which is how books look; only the last line of a paragraph ends where it ends.", 36, l => l.Align = TextAlign.Justified, 150);

        // A height of 0 means that Add finds the height itself; another value is taken as it is,
        // as the 150 of the justified paragraph.
        void Add(string text, float size, Action<TextLabel>? dress = null, float height = 0)
        {
            var label = new SceneObject("Label", canvas).Add<TextLabel>();
            (label.FontSize, label.Align) = (size, TextAlign.Center);
            // Runs before the label is measured, because the font and the wrapping that it sets
            // decide the height.
            dress?.Invoke(label);
            label.Text = text;
            // Wrapped text is measured at the label's width of 1000. Unwrapped text gets one line:
            // size 40 gives 52, so the next label starts 68 lower.
            if (height == 0) height = label.Wrap ? label.PreferredTextSize(1000).Y : size * 1.3f;
            // Anchors and pivot sit at the top centre, so the label's top edge lies exactly y
            // below the top of the canvas.
            var rect = label.Rect;
            (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (new(0.5f, 1), new(0.5f, 1), new(0.5f, 1));
            (rect.SizeDelta, rect.AnchoredPosition) = (new(1000, height), new(0, -y));
            y += height + 16;
        }
    }

    static Sprite MakeCoin()
    {
        const int size = 64;
        var pixels = new byte[size * size * 4];
        for (var i = 0; i < size * size; i++)
        {
            // The half pixel puts the centre at 31.5, between the two middle pixels, so the coin
            // is symmetric.
            var distance = (new Vector2(i % size, i / size) - new Vector2(size / 2f - 0.5f)).Length();
            // Opaque up to a distance of 29, transparent from 30 on, and a soft edge between.
            var a = Math.Clamp(30 - distance, 0, 1);
            // Darkens the rim. Colours are also multiplied by a: at distance 29.5, a is 0.5 and
            // red becomes 255 * 0.5 * 0.75, cut to 95.
            var light = distance < 21 ? 1 : 0.75f;
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) =
                ((byte)(255 * a * light), (byte)(193 * a * light), (byte)(77 * a * light), (byte)(255 * a));
        }
        return new(new Texture(size, size, pixels), new(0, 0, size, size), new(0.5f, 0.5f));
    }
}
