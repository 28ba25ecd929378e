using Vantor.Text;

namespace Vantor.UI;

/// <summary>
/// Controls without a template, above everything: whoever draws asks for each of them anew in every frame, from top to bottom.
/// For tools that have to work when nothing else does.
/// </summary>
public sealed class QuickGui : Component, IBeginDrag, IDrag, IEndDrag, IScroll
{
    /// <summary>In units of a screen that is 1080 wide.</summary>
    public const float LineHeight = 44, ControlHeight = 84;
    const float Gap = 8, FontSize = 30;
    /// <summary>How much of its speed the list keeps from frame to frame once the finger has left it.</summary>
    const float SpeedKept = 0.95f;

    readonly List<Cell> _cells = [], _scrolledCells = [];
    UIRect _window = null!;
    Cell? _measure;
    int _used, _scrolledUsed, _columns = 1, _column;
    double _y, _scrolledBy, _windowTop, _contentHeight;
    float _dragged, _speed;
    bool _scrolls, _isHeld;

    public float Width => Rect.Width;
    /// <summary>What is left below the last control.</summary>
    public float RoomLeft => Rect.Height - (float)_y;

    public static QuickGui Create(SceneObject parent)
    {
        var canvas = new SceneObject("Quick GUI", parent, active: false);
        canvas.Add<Canvas>().Order = short.MaxValue;
        canvas.Add<CanvasScaler>();
        canvas.Add<Image>().Color = new(0, 0, 0, 0.9f);
        return canvas.Add<QuickGui>();
    }

    protected override void OnCreated()
    {
        _window = new SceneObject("Scrolled", Object).Add<UIRect>();
        _window.Object.Add<RectMask>();
    }

    public void Draw(Action<QuickGui>? draw)
    {
        Object.Active = draw is not null;
        if (draw is null) return;
        (_y, _used, _scrolledUsed, _columns, _column) = (Gap, 0, 0, 1, 0);
        draw(this);
        _speed = _isHeld ? _dragged : _speed * SpeedKept;
        if (Math.Abs(_speed) < 1) _speed = 0;
        _dragged = _isHeld ? 0 : _speed;
        for (var i = _used; i < _cells.Count; i++) _cells[i].Hide();
        for (var i = _scrolledUsed; i < _scrolledCells.Count; i++) _scrolledCells[i].Hide();
    }

    /// <summary>The next ones stand side by side.</summary>
    public void Row(int columns) => (_columns, _column) = (Math.Max(1, columns), 0);

    public void Label(string text, Color color) => Take(text, color, default, isButton: false);

    /// <summary>As much of a black field as the share says.</summary>
    public void Bar(float share, Color color) =>
        Take("", color, Color.Black, isButton: false, height: LineHeight).Fill(Math.Clamp(share, 0, 1), color);

    /// <summary>True once after it was pressed.</summary>
    public bool Button(string text, Color color) => Take(text, color, new(1, 1, 1, 0.16f), isButton: true).TakeClick();

    /// <summary>A line that can be pressed. Whoever measured it sees all of it.</summary>
    public bool Line(string text, Color color, float height = LineHeight) =>
        Take(text, color, default, isButton: true, height, isLine: true).TakeClick();

    /// <summary>How high a line is that goes on below its end.</summary>
    public float MeasureLine(string text)
    {
        if (_measure is null) (_measure = new(Object)).Hide();
        return Math.Max(LineHeight, _measure.Measure(text, Width - 2 * Gap));
    }

    /// <summary>Gives back what stands in it now.</summary>
    public string Field(string text, bool isSecret = false)
    {
        var shown = isSecret ? new('*', text.Length) : text;
        var cell = Take(shown, Color.White, new(1, 1, 1, 0.3f), isButton: false, height: ControlHeight, isField: true);
        return cell.Edit(text);
    }

    /// <summary>From here to the end of the screen, what is drawn lies in a window that fingers and the wheel move.</summary>
    /// <param name="position">How much lies above. Too much is the end.</param>
    /// <param name="height">Of all that will be drawn; what it was the last time, unless given.</param>
    public void BeginScroll(ref double position, double? height = null)
    {
        (_scrolls, _windowTop) = (true, _y);
        _window.Fill(top: (float)_y);
        var end = Math.Max(0, (height ?? _contentHeight) - RoomLeft);
        position = Math.Clamp(Math.Min(position, end) + _dragged, 0, end);
        _scrolledBy = position;
    }

    /// <summary>Leaves out what isn't in sight.</summary>
    public void Skip(double height) => _y += height;

    public void EndScroll() => (_contentHeight, _scrolls) = (_y - _windowTop, false);

    public void OnBeginDrag(PointerEvent e) => _isHeld = true;
    public void OnEndDrag(PointerEvent e) => _isHeld = false;
    public void OnDrag(PointerEvent e) => _dragged += e.Delta.Y / Object.LocalScale.Y;
    public void OnScroll(PointerEvent e) => _dragged -= e.Scroll.Y * 3 * LineHeight;

    Cell Take(string text, Color color, Color background, bool isButton, float height = 0, bool isField = false, bool isLine = false)
    {
        var cells = _scrolls ? _scrolledCells : _cells;
        var index = _scrolls ? _scrolledUsed++ : _used++;
        if (index == cells.Count) cells.Add(new(_scrolls ? _window.Object : Object));
        var cell = cells[index];
        var width = (Width - Gap) / _columns - Gap;
        if (height == 0) height = isButton ? ControlHeight : Math.Max(LineHeight + 1, cell.Measure(text, width));
        var y = _scrolls ? _y - _windowTop - _scrolledBy : _y;
        cell.Show(text, color, background, isButton, isField, wraps: !isButton || isLine && height > LineHeight, new(Gap + _column * (width + Gap), (float)y, width, height));
        if (++_column < _columns) return cell;
        (_column, _columns) = (0, 1);
        _y += height + (isLine || height == LineHeight ? 0 : Gap);
        return cell;
    }

    sealed class Cell
    {
        readonly SceneObject _object;
        readonly Image _background;
        readonly Button _button;
        readonly TextLabel _label;
        Image? _bar;
        InputField? _field;
        string? _clicked;

        public Cell(SceneObject parent)
        {
            _object = new("Cell", parent);
            _background = _object.Add<Image>();
            _button = _object.Add<Button>();
            _button.Clicked += () => _clicked = _label!.Text;
            _label = new SceneObject("Text", _object).Add<TextLabel>();
            (_label.FontSize, _label.RichText, _label.Touchable, _label.Align) = (FontSize, false, false, TextAlign.Left);
            _label.Rect.Fill(Gap, 0, Gap);
            var rect = _background.Rect;
            rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0, 1);
        }

        public float Measure(string text, float width)
        {
            (_label.Wrap, _label.Text) = (true, text);
            return _label.PreferredTextSize(width - 2 * Gap).Y;
        }

        public void Show(string text, Color color, Color background, bool isButton, bool isField, bool wraps, Rect area)
        {
            _object.Active = true;
            (_button.Enabled, _background.Color) = (isButton, background);
            (_label.Wrap, _label.Color, _label.Text) = (wraps, color, text);
            (_background.Rect.AnchoredPosition, _background.Rect.SizeDelta) = (new(area.X, -area.Y), area.Size);
            // Another control may stand where they were.
            if (_field) _field.Enabled = isField;
            if (_bar) _bar.Enabled = false;
        }

        public void Fill(float share, Color color)
        {
            if (!_bar)
            {
                _bar = new SceneObject("Bar", _object).Add<Image>();
                _bar.Rect.Fill(0, 2, 0, 2);
            }
            (_bar.Enabled, _bar.Color, _bar.Rect.AnchorMax) = (true, color, new(share, 1));
        }

        public void Hide() => _object.Active = false;

        /// <summary>Another one may stand here by now.</summary>
        public bool TakeClick()
        {
            var isClicked = _clicked == _label.Text;
            _clicked = null;
            return isClicked;
        }

        public string Edit(string text)
        {
            if (!_field) _field = _object.Add<InputField>();
            if (!_field.IsFocused) _field.Text = text;
            if (!_field.IsFocused) _field.Focus();
            return _field.Text;
        }
    }
}
