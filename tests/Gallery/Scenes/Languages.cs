/*
 * Stacks one quiet text button per language on a plain background, to compare how scripts are
 * rendered at the same size.
 */
using Vantor.Text;

namespace Gallery.Scenes;

/// <summary>The same button in several languages with different scripts.</summary>
public sealed class Languages : GalleryScene
{
    public override float Duration => 0;

    public override void Build()
    {
        var context = CanvasFixture.Start();
        context.Container.Resolve<GameCanvas>()!.BottomLayer.Object.Add<Image>().Color = Color.FromRgba(0x1A0F41FF);
        var y = 160f;
        foreach (var (language, text) in new[]
        {
            ("en", "Keep playing"), ("de", "Weiterspielen, größer"), ("ru", "Играть дальше"), ("el", "Συνέχισε"),
            ("ja", "演奏を続ける"), ("zh", "继续演奏"), ("ko", "계속 연주하기"), ("th", "เล่นต่อ"), ("ar", "واصل العزف"), ("he", "להמשיך לנגן"),
            ("vi", "Tiếp tục chơi"),
        })
        {
            // Set before the button is created and gets its text, so that each is made under its
            // own language.
            Font.Language = language;
            var button = context.Add("controls/text_button_quiet");
            button.Rect!.AnchorMin = button.Rect.AnchorMax = new(0.5f, 1);
            button.Rect.SizeDelta = new(700, 136);
            // Measured down from the canvas's top edge, hence the minus: the first button is at
            // -160, the eleventh at -1760.
            button.Rect.AnchoredPosition = new(0, -y);
            button.Get<UIButtonText>()!.SetText(text);
            y += 160;
        }
    }
}
