using Vantor.Text;

namespace Vantor.UI;

/// <summary>
/// Draws controls over everything else, without templates. The calling code requests each control again in every frame, from top to bottom.
/// For tools that must work even if nothing else does.
/// </summary>
public sealed class ImmediateGui : Component, IBeginDrag, IDrag, IEndDrag, IScroll
{
    /// <summary>The heights of lines and controls, in units. The screen is 1080 units wide.</summary>
    public const float LineHeight = 44, ControlHeight = 84;
    const float Gap = 8, FontSize = 30;
    /// <summary>The fraction of its speed that a released list keeps from frame to frame.</summary>
    const float SpeedKept = 0.95f;

    readonly List<Cell> cells = [], scrolledCells = [];
    UIRect window = null!;
    Cell? measure;
    int used, scrolledUsed, columns = 1, column;
    double y, scrolledBy, windowTop, contentHeight;
    float dragged, speed;
    bool scrolls, isHeld;

    public float Width => Rect.Width;
    /// <summary>The free height below the last control.</summary>
    public float RoomLeft => Rect.Height - (float)y;

    public static ImmediateGui Create(SceneObject parent)
    {
        var canvas = new SceneObject("Quick GUI", parent, active: false);
        canvas.Add<Canvas>().Order = short.MaxValue;
        canvas.Add<CanvasScaler>();
        canvas.Add<Image>().Color = new(0, 0, 0, 0.9f);
        return canvas.Add<ImmediateGui>();
    }

    protected override void OnCreated()
    {
        window = new SceneObject("Scrolled", Object).Add<UIRect>();
        window.Object.Add<RectMask>();
    }

    public void Draw(Action<ImmediateGui>? draw)
    {
        Object.Active = draw is not null;
        if (draw is null) return;
        y = Gap;
        used = 0;
        scrolledUsed = 0;
        columns = 1;
        column = 0;
        draw(this);
        speed = isHeld ? dragged : speed * SpeedKept;
        if (Math.Abs(speed) < 1) speed = 0;
        dragged = isHeld ? 0 : speed;
        for (var i = used; i < cells.Count; i++) cells[i].Hide();
        for (var i = scrolledUsed; i < scrolledCells.Count; i++) scrolledCells[i].Hide();
    }

    /// <summary>Places the next controls side by side.</summary>
    public void Row(int columns)
    {
        this.columns = Math.Max(1, columns);
        column = 0;
    }

    public void Label(string text, Color color) => Take(text, color, default, isButton: false);

    /// <summary>Draws a black bar, of which this fraction is filled with the colour.</summary>
    public void Bar(float share, Color color) =>
        Take("", color, Color.Black, isButton: false, height: LineHeight).Fill(Math.Clamp(share, 0, 1), color);

    /// <summary>Shows a button, and returns whether it was clicked since the last frame.</summary>
    public bool Button(string text, Color color) => Take(text, color, new(1, 1, 1, 0.16f), isButton: true).TakeClick();

    /// <summary>
    /// Shows a line of text, and returns whether it was pressed. With the height from <see cref="MeasureLine"/>, a long text is wrapped
    /// rather than cut off.
    /// </summary>
    public bool Line(string text, Color color, float height = LineHeight) =>
        Take(text, color, default, isButton: true, height, isLine: true).TakeClick();

    /// <summary>Returns the height of a line whose text is wrapped.</summary>
    public float MeasureLine(string text)
    {
        if (measure is null)
        {
            measure = new(Object);
            measure.Hide();
        }
        return Math.Max(LineHeight, measure.Measure(text, Width - 2 * Gap));
    }

    /// <summary>Shows a text field, and returns its current text.</summary>
    public string Field(string text, bool isSecret = false)
    {
        var shown = isSecret ? new('*', text.Length) : text + Input.ComposedText;
        var cell = Take(shown, Color.White, new(1, 1, 1, 0.3f), isButton: false, height: ControlHeight, isField: true);
        return cell.Edit(text);
    }

    /// <summary>Begins a list that fills the remaining screen. It is scrolled by fingers and the wheel.</summary>
    /// <param name="position">The distance by which the list is scrolled down. It is reduced if it is beyond the list's end.</param>
    /// <param name="height">The height of the whole list. If it is null, the height from the last frame is used.</param>
    public void BeginScroll(ref double position, double? height = null)
    {
        scrolls = true;
        windowTop = y;
        window.Fill(top: (float)y);
        var end = Math.Max(0, (height ?? contentHeight) - RoomLeft);
        position = Math.Clamp(Math.Min(position, end) + dragged, 0, end);
        scrolledBy = position;
    }

    /// <summary>Leaves an empty space of this height instead of drawing controls that are scrolled out of view.</summary>
    public void Skip(double height) => y += height;

    public void EndScroll()
    {
        contentHeight = y - windowTop;
        scrolls = false;
    }

    public void OnBeginDrag(PointerEvent e) => isHeld = true;
    public void OnEndDrag(PointerEvent e) => isHeld = false;
    public void OnDrag(PointerEvent e) => dragged += e.Delta.Y / Object.LocalScale.Y;
    public void OnScroll(PointerEvent e) => dragged -= e.Scroll.Y * 3 * LineHeight;

    Cell Take(string text, Color color, Color background, bool isButton, float height = 0, bool isField = false, bool isLine = false)
    {
        var pool = scrolls ? scrolledCells : cells;
        var index = scrolls ? scrolledUsed++ : used++;
        if (index == pool.Count) pool.Add(new(scrolls ? window.Object : Object));
        var cell = pool[index];

        var width = (Width - Gap) / columns - Gap;
        if (height == 0) height = isButton ? ControlHeight : Math.Max(LineHeight + 1, cell.Measure(text, width));
        var top = scrolls ? y - windowTop - scrolledBy : y;
        var wraps = !isButton || isLine && height > LineHeight;
        cell.Show(text, color, background, isButton, isField, wraps, new(Gap + column * (width + Gap), (float)top, width, height));

        column++;
        if (column < columns) return cell;
        column = 0;
        columns = 1;
        y += height + (isLine || height == LineHeight ? 0 : Gap);
        return cell;
    }

    sealed class Cell
    {
        readonly SceneObject place;
        readonly Image background;
        readonly Button button;
        readonly TextLabel label;
        Image? bar;
        InputField? field;
        string? clicked;

        public Cell(SceneObject parent)
        {
            place = new("Cell", parent);
            background = place.Add<Image>();
            button = place.Add<Button>();
            button.Clicked += () => clicked = label!.Text;
            label = new SceneObject("Text", place).Add<TextLabel>();
            label.FontSize = FontSize;
            label.RichText = false;
            label.Touchable = false;
            label.Align = TextAlign.Left;
            label.Rect.Fill(Gap, 0, Gap);
            var rect = background.Rect;
            rect.Pivot = new(0, 1);
            rect.AnchorMax = new(0, 1);
            rect.AnchorMin = new(0, 1);
        }

        public float Measure(string text, float width)
        {
            label.Wrap = true;
            label.Text = text;
            return label.PreferredTextSize(width - 2 * Gap).Y;
        }

        public void Show(string text, Color color, Color backgroundColor, bool isButton, bool isField, bool wraps, Rect area)
        {
            place.Active = true;
            button.Enabled = isButton;
            background.Color = backgroundColor;
            label.Wrap = wraps;
            label.Color = color;
            label.Text = text;
            background.Rect.AnchoredPosition = new(area.X, -area.Y);
            background.Rect.SizeDelta = area.Size;
            // This cell may have been used for another control before.
            if (field) field.Enabled = isField;
            if (bar) bar.Enabled = false;
        }

        public void Fill(float share, Color color)
        {
            if (!bar)
            {
                bar = new SceneObject("Bar", place).Add<Image>();
                bar.Rect.Fill(0, 2, 0, 2);
            }
            bar.Enabled = true;
            bar.Color = color;
            bar.Rect.AnchorMax = new(share, 1);
        }

        public void Hide() => place.Active = false;

        /// <summary>
        /// Whether the control was clicked since the last call. The cell may have shown another control at that time, so a click only
        /// counts if the text is still the same.
        /// </summary>
        public bool TakeClick()
        {
            var isClicked = clicked == label.Text;
            clicked = null;
            return isClicked;
        }

        public string Edit(string text)
        {
            if (!field) field = place.Add<InputField>();
            if (!field.IsFocused) field.Text = text;
            if (!field.IsFocused) field.Focus();
            return field.Text;
        }
    }
}
