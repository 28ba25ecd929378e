using System.Text;

namespace Vantor.UI;

/// <summary>A text that the player writes. Give it a label without wrapping, under a mask, for a single line that scrolls.</summary>
public class InputField : Control, IPointerClick, ISubmit, IPotentialDrag, IDrag
{
    readonly TextEdit edit = new();
    readonly KeyRepeat keys = new(0.035);
    TextLabel? label, placeholder;
    CaretAndSelection? marks;
    string textAtFocus = "", composed = "";
    int frameRead = -1;
    float scrolled;

    [Authored]
    public TextLabel? Label
    {
        get => label;
        set
        {
            label = value;
            // Typed text is never read as tags, and keeps its lines while it grows.
            if (value) value.RichText = value.Balanced = false;
            Show();
        }
    }

    /// <summary>Shown while there is no text.</summary>
    [Authored] public TextLabel? Placeholder { get => placeholder; set { placeholder = value; Show(); } }

    [Authored]
    public string Text
    {
        get => edit.Text;
        set
        {
            if (edit.Text == value) return;
            edit.Set(value);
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
    public int CaretIndex { get => edit.Caret; set { edit.MoveTo(value); Show(); } }
    public string SelectedText => edit.Selection;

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
        textAtFocus = Text;
        edit.MoveTo(Text.Length);
        Show();
    }

    void Leave()
    {
        if (!IsFocused) return;
        Input.TakeComposedText();
        IsFocused = Input.TextInputActive = false;
        // Otherwise the next Enter would be sent to this field again.
        if (EventDispatcher.Current is { } dispatcher && dispatcher && dispatcher.Selected == Object) dispatcher.Selected = null;
        edit.MoveTo(0);
        Show();
        Ended?.Invoke(Text);
    }

    public override void OnDeselected()
    {
        base.OnDeselected();
        Finish();
        Leave();
    }

    protected override void OnDisabled()
    {
        Leave();
        base.OnDisabled();
    }

    public void OnSubmit()
    {
        Finish();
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
        if (!IsFocused || !label) return;
        var at = label.IndexAt(e.Position);
        if (e.ClickCount == 2) edit.SelectWord(at);
        else if (e.ClickCount > 2) edit.Select(0, Text.Length);
        else edit.MoveTo(at);
        Show();
    }

    public void OnPotentialDrag(PointerEvent e)
    {
        if (!IsFocused || !label) return;
        Finish();
        edit.MoveTo(label.IndexAt(e.Position), select: Input.IsDown(Key.Shift));
    }

    public void OnDrag(PointerEvent e)
    {
        if (!IsFocused || !label) return;
        edit.MoveTo(label.IndexAt(e.Position), select: true);
        Show();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // Without a dispatcher at work, all input is locked.
        if (!IsFocused || EventDispatcher.Current is not { } dispatcher) return;
        // The field may have got the focus while input was locked, as a dialog came in: Enter has to find it, too.
        if (dispatcher.Selected == null) dispatcher.Selected = Object;
        ReadTyped();
        ReadKeys();
        if (marks) marks.Blink();
        if (IsFocused) Engine.Platform.PlaceTextInput(label ? label.Rect.ToScreen(label.CaretAt(edit.Start)) : Rect.ScreenArea);
    }

    /// <summary>
    /// Reads typed text, once per frame. Also called when editing ends: on a slow machine, the last letters arrive together with the tap or
    /// key that ends it.
    /// </summary>
    void ReadTyped()
    {
        if (!IsFocused || EventDispatcher.Current == null || frameRead == Time.FrameCount) return;
        frameRead = Time.FrameCount;
        if (Input.TypedText.Length > 0) Type(Input.TypedText);
        if (composed != Input.ComposedText) Show();
    }

    /// <summary>
    /// Takes over all typed text, including what an input method is still composing: players who turn to something else mean what they see.
    /// </summary>
    void Finish()
    {
        ReadTyped();
        if (IsFocused) Type(Input.TakeComposedText());
    }

    void ReadKeys()
    {
        bool select = Input.IsDown(Key.Shift), control = Input.IsDown(Key.Control);
        var text = Text;
        var caret = edit.Caret;
        var anchor = edit.Anchor;

        for (var strikes = keys.CountStrikes(Key.Left); strikes > 0; strikes--) edit.Step(false, control, select);
        for (var strikes = keys.CountStrikes(Key.Right); strikes > 0; strikes--) edit.Step(true, control, select);
        if (keys.IsStruck(Key.Home)) edit.MoveTo(control ? 0 : edit.LineStart(caret), select);
        if (keys.IsStruck(Key.End)) edit.MoveTo(control ? text.Length : edit.LineEnd(caret), select);
        if (Multiline && label && keys.IsStruck(Key.Up)) MoveLine(1, select);
        if (Multiline && label && keys.IsStruck(Key.Down)) MoveLine(-1, select);
        for (var strikes = keys.CountStrikes(Key.Backspace); strikes > 0; strikes--) edit.Delete(forward: false);
        for (var strikes = keys.CountStrikes(Key.Delete); strikes > 0; strikes--) edit.Delete(forward: true);
        if (control) ReadShortcuts();

        if (Input.WentDown(Key.Escape))
        {
            Text = textAtFocus;
            Leave();
            return;
        }

        if (Text != text) Changed?.Invoke(Text);
        if (Text != text || edit.Caret != caret || edit.Anchor != anchor) Show();
        if (control && keys.IsStruck(Key.V)) Type(Clipboard.Text);
    }

    void ReadShortcuts()
    {
        if (Input.WentDown(Key.A)) edit.Select(0, Text.Length);
        if ((Input.WentDown(Key.C) || Input.WentDown(Key.X)) && edit.HasSelection) Clipboard.Text = edit.Selection;
        if (Input.WentDown(Key.X) && edit.HasSelection) edit.Insert("");
    }

    void MoveLine(int up, bool select)
    {
        var caret = label!.CaretAt(edit.Caret);
        var target = label.Rect.LocalToScreen(new(caret.X, caret.Center.Y + up * caret.Height));
        edit.MoveTo(label.IndexAt(target), select);
    }

    /// <summary>Takes typed or pasted text: filtered, without control characters, and as much as there is room for.</summary>
    void Type(string text)
    {
        var accepted = new StringBuilder();
        // What was copied with its line's end is still one line.
        if (!Multiline) text = text.TrimEnd('\r', '\n');
        // The selection will be replaced.
        var rest = Text.Remove(edit.Start, edit.End - edit.Start);
        var room = CharacterLimit > 0 ? CharacterLimit - rest.Length : int.MaxValue;
        Span<char> chars = stackalloc char[2];

        foreach (var rune in text.EnumerateRunes())
        {
            var typed = rune.Value is '\n' or '\t' && !Multiline ? new(' ') : rune;
            if (Rune.IsControl(typed) && typed.Value != '\n' || accepted.Length + typed.Utf16SequenceLength > room) continue;

            var length = accepted.Length;
            foreach (var c in chars[..typed.EncodeToUtf16(chars)])
            {
                var kept = Filter == null ? c : Filter(rest.Insert(edit.Start, accepted.ToString()), edit.Start + accepted.Length, c);
                if (kept != 0) accepted.Append(kept);
            }
            // A character of which the filter dropped one half is dropped as a whole.
            if (accepted.Length - length < typed.Utf16SequenceLength) accepted.Length = length;
        }

        if (accepted.Length == 0) return;
        edit.Insert(accepted.ToString());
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
        if (placeholder) placeholder.Enabled = Text.Length == 0 && !IsFocused;
        if (!label) return;

        composed = IsFocused ? Input.ComposedText : "";
        var isComposing = composed.Length > 0;
        label.Text = isComposing ? string.Concat(Text.AsSpan(0, edit.Start), composed, Text.AsSpan(edit.End)) : Text;

        if (IsFocused && !marks)
        {
            marks = new SceneObject("Marks", label.Object).Add<CaretAndSelection>(m => m.Label = label);
            marks.Rect.Pivot = label.Rect.Pivot;
            marks.Rect.Fill();
        }
        if (!marks) return;

        marks.Enabled = IsFocused;
        var end = isComposing ? edit.Start + composed.Length : edit.End;
        if (!Multiline) KeepInSight(isComposing ? end : edit.Caret);
        marks.Set(edit.Start, end);
    }

    /// <summary>Scrolls a line that is longer than its label, so that this character can be seen.</summary>
    void KeepInSight(int index)
    {
        var area = label!.Rect.Area;
        var caret = label.CaretAt(index).X;
        var scroll = label.PreferredTextSize().X <= area.Width ? 0 : Math.Clamp(scrolled, caret - area.Max.X, caret - area.X);
        if (scroll == scrolled) return;
        label.Rect.AnchoredPosition -= new Vector2(scroll - scrolled, 0);
        scrolled = scroll;
    }
}
