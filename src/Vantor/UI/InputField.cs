using System.Text;

namespace Vantor.UI;

/// <summary>A text that the player writes. Give it a label without wrapping, under a mask, for a single line that scrolls.</summary>
public class InputField : Control, IPointerClick, ISubmit, IPotentialDrag, IDrag
{
    readonly TextEdit _edit = new();
    readonly KeyRepeat _keys = new(0.035);
    TextLabel? _label, _placeholder;
    TextMarks? _marks;
    string _textAtFocus = "";
    int _frameRead = -1;
    float _scrolled;

    [Authored]
    public TextLabel? Label
    {
        get => _label;
        set
        {
            _label = value;
            // Typed text is never read as tags.
            if (value) value.RichText = false;
            Show();
        }
    }

    /// <summary>Shown while there is no text.</summary>
    [Authored] public TextLabel? Placeholder { get => _placeholder; set { _placeholder = value; Show(); } }

    [Authored]
    public string Text
    {
        get => _edit.Text;
        set
        {
            if (_edit.Text == value) return;
            _edit.Set(value);
            Show();
            Changed?.Invoke(value);
        }
    }

    /// <summary>0 is without limit.</summary>
    [Authored] public int CharacterLimit { get; set; }
    [Authored] public bool Multiline { get; set; }
    /// <summary>
    /// Asked for each character, typed or pasted; returning 0 drops it. Gets the text so far and the character's place in it.
    /// </summary>
    public Func<string, int, char, char>? Filter { get; set; }

    public bool IsFocused { get; private set; }
    public int CaretIndex { get => _edit.Caret; set { _edit.MoveTo(value); Show(); } }
    public string SelectedText => _edit.Selection;

    public event Action<string>? Changed;
    /// <summary>Enter was pressed.</summary>
    public event Action<string>? Submitted;
    /// <summary>Editing ended, in whatever way.</summary>
    public event Action<string>? Ended;

    public void Focus()
    {
        if (IsFocused || !IsActiveAndEnabled || !IsInteractable) return;
        if (EventDispatcher.Current is { } dispatcher && dispatcher) dispatcher.Selected = Object;
        IsFocused = Input.TextInputActive = true;
        _textAtFocus = Text;
        _edit.MoveTo(Text.Length);
        Show();
    }

    void Leave()
    {
        if (!IsFocused) return;
        IsFocused = Input.TextInputActive = false;
        // Otherwise the next Enter would come here again.
        if (EventDispatcher.Current is { } dispatcher && dispatcher && dispatcher.Selected == Object) dispatcher.Selected = null;
        _edit.MoveTo(0);
        Show();
        Ended?.Invoke(Text);
    }

    public override void OnDeselected()
    {
        base.OnDeselected();
        ReadTyped();
        Leave();
    }

    protected override void OnDisabled()
    {
        Leave();
        base.OnDisabled();
    }

    public void OnSubmit()
    {
        ReadTyped();
        if (!IsFocused) Focus();
        else if (Multiline) Type("\n");
        else
        {
            Submitted?.Invoke(Text);
            Leave();
        }
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (!IsFocused) Focus();
        if (!IsFocused || !_label) return;
        var at = _label.IndexAt(e.Position);
        if (e.ClickCount == 2) _edit.SelectWord(at);
        else if (e.ClickCount > 2) _edit.Select(0, Text.Length);
        else _edit.MoveTo(at);
        Show();
    }

    public void OnPotentialDrag(PointerEvent e)
    {
        if (IsFocused && _label) _edit.MoveTo(_label.IndexAt(e.Position), select: Input.IsDown(Key.Shift));
    }

    public void OnDrag(PointerEvent e)
    {
        if (!IsFocused || !_label) return;
        _edit.MoveTo(_label.IndexAt(e.Position), select: true);
        Show();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // Without a dispatcher at work, all input is locked.
        if (!IsFocused || EventDispatcher.Current is not { } dispatcher) return;
        // It may have got the focus under such a lock, as a dialog came in: Enter has to find it too.
        if (dispatcher.Selected == null) dispatcher.Selected = Object;
        ReadTyped();
        ReadKeys();
        if (_marks) _marks.Blink();
    }

    /// <summary>Once a frame. On a slow machine, the last letters arrive together with the tap or the key that ends them.</summary>
    void ReadTyped()
    {
        if (!IsFocused || EventDispatcher.Current == null || _frameRead == Time.FrameCount) return;
        _frameRead = Time.FrameCount;
        if (Input.TypedText.Length > 0) Type(Input.TypedText);
    }

    void ReadKeys()
    {
        bool select = Input.IsDown(Key.Shift), control = Input.IsDown(Key.Control);
        var (text, caret, anchor) = (Text, _edit.Caret, _edit.Anchor);
        for (var strikes = _keys.CountStrikes(Key.Left); strikes > 0; strikes--) _edit.Step(false, control, select);
        for (var strikes = _keys.CountStrikes(Key.Right); strikes > 0; strikes--) _edit.Step(true, control, select);
        if (_keys.IsStruck(Key.Home)) _edit.MoveTo(control ? 0 : _edit.LineStart(caret), select);
        if (_keys.IsStruck(Key.End)) _edit.MoveTo(control ? text.Length : _edit.LineEnd(caret), select);
        if (Multiline && _label && _keys.IsStruck(Key.Up)) MoveLine(1, select);
        if (Multiline && _label && _keys.IsStruck(Key.Down)) MoveLine(-1, select);
        for (var strikes = _keys.CountStrikes(Key.Backspace); strikes > 0; strikes--) _edit.Delete(forward: false);
        for (var strikes = _keys.CountStrikes(Key.Delete); strikes > 0; strikes--) _edit.Delete(forward: true);
        if (control) ReadShortcuts();
        if (Input.WentDown(Key.Escape))
        {
            Text = _textAtFocus;
            Leave();
            return;
        }
        if (Text != text) Changed?.Invoke(Text);
        if (Text != text || _edit.Caret != caret || _edit.Anchor != anchor) Show();
        if (control && _keys.IsStruck(Key.V)) Type(Clipboard.Text);
    }

    void ReadShortcuts()
    {
        if (Input.WentDown(Key.A)) _edit.Select(0, Text.Length);
        if ((Input.WentDown(Key.C) || Input.WentDown(Key.X)) && _edit.HasSelection) Clipboard.Text = _edit.Selection;
        if (Input.WentDown(Key.X) && _edit.HasSelection) _edit.Insert("");
    }

    void MoveLine(int up, bool select)
    {
        var caret = _label!.CaretAt(_edit.Caret);
        var target = _label.Rect.LocalToScreen(new(caret.X, caret.Center.Y + up * caret.Height));
        _edit.MoveTo(_label.IndexAt(target), select);
    }

    /// <summary>Takes typed or pasted text: filtered, without control characters, and as much as there is room for.</summary>
    void Type(string text)
    {
        var accepted = new StringBuilder();
        // What was copied with its line's end is still one line.
        if (!Multiline) text = text.TrimEnd('\r', '\n');
        // What is selected makes way.
        var rest = Text.Remove(_edit.Start, _edit.End - _edit.Start);
        var room = CharacterLimit > 0 ? CharacterLimit - rest.Length : int.MaxValue;
        Span<char> chars = stackalloc char[2];
        foreach (var rune in text.EnumerateRunes())
        {
            var typed = rune.Value is '\n' or '\t' && !Multiline ? new(' ') : rune;
            if (Rune.IsControl(typed) && typed.Value != '\n' || accepted.Length + typed.Utf16SequenceLength > room) continue;
            var length = accepted.Length;
            foreach (var c in chars[..typed.EncodeToUtf16(chars)])
            {
                var kept = Filter == null ? c : Filter(rest.Insert(_edit.Start, accepted.ToString()), _edit.Start + accepted.Length, c);
                if (kept != 0) accepted.Append(kept);
            }
            // Half a character is none.
            if (accepted.Length - length < typed.Utf16SequenceLength) accepted.Length = length;
        }
        if (accepted.Length == 0) return;
        _edit.Insert(accepted.ToString());
        Show();
        Changed?.Invoke(Text);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    void Show()
    {
        if (_placeholder) _placeholder.Enabled = Text.Length == 0 && !IsFocused;
        if (!_label) return;
        _label.Text = Text;
        if (IsFocused && !_marks)
        {
            _marks = new SceneObject("Marks", _label.Object).Add<TextMarks>(m => m.Label = _label);
            _marks.Rect.Pivot = _label.Rect.Pivot;
            _marks.Rect.Fill();
        }
        if (!_marks) return;
        _marks.Enabled = IsFocused;
        if (!Multiline) KeepCaretInSight();
        _marks.Set(_edit.Start, _edit.End);
    }

    /// <summary>Moves a line that is longer than its label.</summary>
    void KeepCaretInSight()
    {
        var area = _label!.Rect.Area;
        var caret = _label.CaretAt(_edit.Caret).X;
        var scroll = _label.PreferredTextSize().X <= area.Width ? 0 : Math.Clamp(_scrolled, caret - area.Max.X, caret - area.X);
        if (scroll == _scrolled) return;
        _label.Rect.AnchoredPosition -= new Vector2(scroll - _scrolled, 0);
        _scrolled = scroll;
    }
}
