/*
 * Builds a panel with buttons, toggles, a slider, a text field and a scrolling list, and operates
 * them by a planned series of touches. Build creates the controls and lists the strokes, each with
 * its times and positions. Update turns the strokes that are due into injected touches, and moves
 * a pale disc along to show the finger. It also types into the field while that has the focus. The
 * strokes hit their targets by fixed positions, so layout and plan must be changed together.
 */
namespace Gallery.Scenes.Toolkit;

/// <summary>All controls in use: a finger presses, drags, types and scrolls.</summary>
public sealed class Controls : GalleryScene
{
    public override float Duration => 4;

    /// <summary>
    /// The planned touches in canvas units. Update overwrites an entry once its touch has ended.
    /// </summary>
    readonly List<(float From, float To, Vector2 Start, Vector2 End)> strokes = [];
    /// <summary>
    /// The indices of strokes that have begun but not ended. They tell a first touch from a
    /// movement, and make sure that a begun touch also gets its end.
    /// </summary>
    readonly HashSet<int> down = [];
    Canvas canvas = null!;
    InputField field = null!;
    TextLabel count = null!;
    Image finger = null!;
    int clicks;

    public override void Build()
    {
        canvas = Interface.AddCanvas(new(720, 1280));
        Interface.AddImage(canvas, "Back", 0, 0, 720, 1280, Color.FromRgba(0x120B2EFF));
        var panel = Interface.AddImage(canvas, "Panel", 30, 30, 660, 1220, Interface.Panel, Interface.Round);

        var button = AddButton(panel, "Tap me", 40, 40, 360);
        count = Interface.AddLabel(Interface.Add(panel, "Count", 420, 40, 200, 100), "0", 56, Interface.Amber);
        button.Clicked += () => count.Text = $"{++clicks}";
        AddButton(panel, "Closed", 40, 160, 360).Interactable = false;

        var group = panel.Object.Add<ToggleGroup>();
        // The toggles share a group, and only the first starts switched on.
        for (var i = 0; i < 3; i++) AddToggle(panel, 430 + i * 65, 180, i == 0).Group = group;

        AddSlider(panel);
        AddField(panel);
        AddList(panel);

        finger = Interface.AddImage(canvas, "Finger", 0, 0, 70, 70, Color.White.WithAlpha(0.45f), Interface.Disc);
        // The disc only marks the touch. It must not be touchable, since it lies right over the
        // control that the touch is meant for.
        finger.Touchable = finger.Enabled = false;
        // Positions count from the canvas, but the controls are placed in the panel, which starts
        // at (30, 30). The second toggle thus begins at x 430 + 65 + 30 = 525 and is 55 wide, so
        // the next stroke, at 555, hits it. The others tap the first button, drag the slider's
        // handle, tap the field and pull the list upwards.
        Stroke(0.3f, 0.8f, new(250, 120), new(250, 120));
        Stroke(0.9f, 1.1f, new(555, 240), new(555, 240));
        Stroke(1.2f, 2, new(170, 340), new(480, 340));
        Stroke(2.1f, 2.3f, new(300, 440), new(300, 440));
        Stroke(2.9f, 3.2f, new(300, 1100), new(320, 750));
    }

    /// <summary>
    /// Plans a touch that lasts from one time to another, and moves between two positions. These are measured from the canvas's top left
    /// corner.
    /// </summary>
    void Stroke(float from, float to, Vector2 start, Vector2 end) => strokes.Add((from, to, start, end));

    static Button AddButton(Component parent, string text, float left, float top, float width)
    {
        var image = Interface.AddImage(parent, text, left, top, width, 100, Interface.Coral, Interface.Round);
        Interface.AddLabel(image, text, 40, Interface.Porcelain);
        var button = image.Object.Add<Button>();
        button.StateColors = [Color.White, Color.White, new(0.7f, 0.7f, 0.7f), Color.White, new(0.5f, 0.5f, 0.6f, 0.5f)];
        button.Target = image;
        return button;
    }

    static Toggle AddToggle(Component parent, float left, float top, bool on)
    {
        var image = Interface.AddImage(parent, "Toggle", left, top, 55, 55, Interface.Dark, Interface.Disc);
        var toggle = image.Object.Add<Toggle>();
        toggle.Mark = Interface.AddImage(image, "Mark", 12, 12, 31, 31, Interface.Mint, Interface.Disc);
        toggle.Mark.Touchable = false;
        toggle.IsOn = on;
        return toggle;
    }

    static void AddSlider(Component parent)
    {
        // The handle starts at a value of 0.2, which is x 100 + 0.2 * 520 = 204 on the canvas. The
        // planned drag goes from 170 to 480, within the slider's range of 100 to 620.
        var slider = Interface.Add(parent, "Slider", 70, 280, 520, 60).Object.Add<Slider>();
        var track = Interface.AddImage(slider, "Track", 0, 18, 520, 24, Interface.Dark, Interface.Round);
        track.PixelsPerUnitMultiplier = 3;
        var fill = Interface.AddImage(track, "Fill", 0, 0, 0, 24, Interface.Amber, Interface.Round);
        fill.PixelsPerUnitMultiplier = 3;
        fill.Rect.Fill();
        var handle = Interface.AddImage(track, "Handle", 0, 0, 60, 60, Interface.Porcelain, Interface.Disc);
        // Both anchors are at the middle of the track's left end, so the handle keeps its size and
        // is centred on the track's height.
        handle.Rect.AnchorMin = handle.Rect.AnchorMax = new(0, 0.5f);
        handle.Rect.AnchoredPosition = Vector2.Zero;
        (slider.Fill, slider.Handle, slider.Value) = (fill.Rect, handle.Rect, 0.2f);
    }

    void AddField(Component parent)
    {
        var image = Interface.AddImage(parent, "Field", 40, 370, 580, 80, Interface.Dark, Interface.Round);
        // The window leaves 30 units free at either side of the field. Its mask cuts off text that
        // is too long, as the labels don't wrap.
        var window = Interface.Add(image, "Window", 30, 0, 520, 80);
        window.Object.Add<RectMask>();
        field = image.Object.Add<InputField>();
        field.Placeholder = AddFieldLabel("Your name", Interface.Porcelain.WithAlpha(0.4f));
        field.Label = AddFieldLabel("", Interface.Porcelain);

        TextLabel AddFieldLabel(string text, Color color)
        {
            var label = Interface.AddLabel(window, text, 36, color);
            (label.Wrap, label.Align) = (false, Vantor.Text.TextAlign.Left);
            return label;
        }
    }

    static void AddList(Component parent)
    {
        var view = Interface.AddImage(parent, "List", 40, 490, 580, 690, Interface.Dark, Interface.Round).Object.Add<ScrollView>();
        view.Object.Add<RectMask>().Padding = new(12);
        view.Horizontal = false;
        // The content spans the view's width and hangs from its top edge. With the pivot at the
        // top too, it grows downwards when the fitter sets its height.
        var content = new SceneObject("Content", view.Object).Add<UIRect>();
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (content.SizeDelta, content.AnchoredPosition) = (Vector2.Zero, Vector2.Zero);
        var column = content.Object.Add<VerticalLayoutGroup>();
        (column.ControlWidth, column.ExpandWidth, column.Spacing, column.Padding) = (true, true, 14, new(24));
        content.Object.Add<ContentFitter>().Vertical = FitMode.Preferred;
        // The rows and the gaps between them take 20 * 90 + 19 * 14 = 2066 units, about three
        // times the view's height of 690, so there is enough to scroll.
        for (var i = 1; i <= 20; i++)
        {
            var row = Interface.AddImage(
                content, "Row", 0, 0, 100, 90, Color.Lerp(Interface.Panel, Interface.Coral, i / 30f), Interface.Round);
            var label = Interface.AddLabel(row, $"Song {i}", 34, Interface.Porcelain, left: 110);
            label.Align = Vantor.Text.TextAlign.Left;
            // The cover is only decoration. As it isn't touchable, a tap on it is left to the
            // row's button.
            Interface.AddImage(row, "Cover", 20, 15, 60, 60, Interface.Amber, Interface.Disc).Touchable = false;
            row.Object.Add<Button>();
        }
        view.Content = content;
    }

    public override void Update(float time)
    {
        finger.Enabled = false;
        for (var i = 0; i < strokes.Count; i++)
        {
            var (from, to, start, end) = strokes[i];
            // A stroke is skipped before its time, and also after it unless it is still down. A
            // stroke that falls entirely between two frames is therefore left out, rather than
            // ended without a beginning.
            if (time < from || time > to && !down.Contains(i)) continue;
            var at = Vector2.Lerp(start, end, Math.Clamp((time - from) / (to - from), 0, 1));
            var scale = canvas.ScaleFactor;
            // The end is checked first, so an overdue stroke isn't added again. Otherwise Add
            // returns true just for the first frame of a stroke, which makes that one Began and
            // the later ones Moved.
            var phase = time > to ? TouchPhase.Ended : down.Add(i) ? TouchPhase.Began : TouchPhase.Moved;
            if (phase == TouchPhase.Ended) down.Remove(i);
            // The plan counts y from the top, but the input counts it from the bottom. With a
            // scale of 1 and a height of 1280, 120 becomes 1160. Each stroke has its own finger
            // number.
            Input.Inject(100 + i, phase, new(at.X * scale, Display.Height - at.Y * scale));
            finger.Enabled = true;
            finger.Rect.AnchoredPosition = new(at.X, -at.Y);
            // No time reaches this start, so the finished stroke stays skipped.
            if (phase == TouchPhase.Ended) strokes[i] = (float.MaxValue, 0, start, end);
        }
        // Types 16 letters per second from 2.3 on, when the tap on the field ends: at 2.5 the text
        // is "Kes", and from about 2.74 it is complete. Earlier times give a negative count, which
        // becomes 0. After 2.8 the text is left alone.
        if (field.IsFocused && time < 2.8f) field.Text = "Kestrel"[..Math.Clamp((int)((time - 2.3f) * 16), 0, 7)];
    }
}
