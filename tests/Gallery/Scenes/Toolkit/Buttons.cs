/*
 * Lays out the game's control templates on one dark page, many of them in a special state such as
 * closed, loading or locked. Build creates and places them through its local function Place, and
 * keeps only the two that are used later. Two timed actions then call Touch, which presses the
 * play button and a toggle together and releases them.
 */
namespace Gallery.Scenes.Toolkit;

/// <summary>The basic controls, which all screens consist of.</summary>
public sealed class Buttons : GalleryScene
{
    public override float Duration => 0.6f;

    SceneObject pressed = null!, switched = null!;

    public override void Build()
    {
        var context = CanvasFixture.Start();
        var back = new SceneObject("Back", context.Container.Resolve<GameCanvas>()!.BottomLayer.Object).Add<Image>();
        back.Rect.Fill();
        back.Color = Color.FromRgba(0x1A0F41FF);
        pressed = Place("text_button", 290, 140, "Play");
        Place("text_button_quiet", 790, 140, "Later");
        var reward = Place("text_button_reward", 290, 330, "Claim").Get<UIButton>()!;
        reward.SetShiney(true);
        reward.EnableNewRooster(true, 2);
        // The icons stand at 150, 310, 470, 630 and 790, which leaves the next place in this grid,
        // 950, to the cross button.
        foreach (var (icon, i) in new[] { "settings", "back", "shop", "trophy", "person" }.Select((icon, i) => (icon, i)))
            Place("icon_button", 150 + i * 160, 520).Get<UIButtonImage>()!.Setup(Assets.Load<Sprite>("icons/" + icon));
        Place("cross_button", 950, 520);
        switched = Place("toggle", 190, 690);
        Place("text_button_quiet", 790, 330, "Closed").Get<UIButton>()!.Interactable = false;
        Place("toggle", 400, 690).Get<UIToggle>()!.IsOn = true;
        Place("badge", 560, 690).Get<Rooster>()!.SetNewRooster(true, 3);
        Place("badge", 660, 690).Get<Rooster>()!.SetAlertRooster(true, 12);
        Place("progress_bar", 540, 810);
        for (var i = 0; i < 3; i++)
        {
            var tab = Place("tab", 210 + i * 330, 980);
            // Only the middle tab, "Rivals", is on.
            tab.Get<UIToggle>()!.IsOn = i == 1;
            tab.Find("Label")!.Get<TamberText>()!.SetLocalisedText(new[] { "World", "Rivals", "Band" }[i]);
        }
        Place("panel", 540, 1290).Rect!.SizeDelta = new(920, 380);
        Place("text_button", 310, 1290, "Buy").Get<UIButton>()!.LoadingSpinner = true;
        Place("text_button_quiet", 770, 1290, "Encore").Get<UIButton>()!.Locked = true;
        // The press lasts from 0.1 to 0.3 seconds, so frames between these times show both
        // controls held down.
        At(0.1f, () => Touch(TouchPhase.Began));
        At(0.3f, () => Touch(TouchPhase.Ended));

        SceneObject Place(string template, float x, float y, string? text = null)
        {
            var o = context.Add("controls/" + template);
            // Both anchors lie in the parent's top left corner, where y points up. With y negated,
            // callers can count downwards from the top: 140 becomes -140.
            o.Rect!.AnchorMin = o.Rect.AnchorMax = new(0, 1);
            o.Rect.AnchoredPosition = new(x, -y);
            if (text != null) o.Get<UIButtonText>()!.SetText(text);
            return o;
        }
    }

    void Touch(TouchPhase phase)
    {
        // Each control gets a finger number of its own, the same at the beginning and the end, so
        // that the two touches stay apart and each end matches its beginning.
        foreach (var (o, finger) in new[] { (pressed, 1), (switched, 2) })
        {
            var area = o.Rect!.ScreenArea;
            // The centre is worked out at the time of the touch, from where the control is on the
            // screen then.
            Input.Inject(finger, phase, area.Min + area.Size / 2);
        }
    }
}
