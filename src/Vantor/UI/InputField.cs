using System.Text;

namespace Vantor.UI;

/// <summary>
/// A field in which the player writes text. For a single line that scrolls, its label must not wrap, and must be inside a mask.
/// </summary>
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
            // Tags in typed text are shown as they are. Balanced lines would move words while the player types.
            if (value)
            {
                value.Balanced = false;
                value.RichText = false;
            }
            Show();
        }
    }

    /// <summary>The label that is shown while there is no text.</summary>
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

    /// <summary>The maximum number of characters; 0 for no limit.</summary>
    [Authored] public int CharacterLimit { get; set; }
    [Authored] public bool Multiline { get; set; }
    /// <summary>
    /// Called for each typed or pasted character, with the text so far and the character's position in it. Returns the character to insert,
    /// or 0 for none.
    /// </summary>
    public Func<string, int, char, char>? Filter { get; set; }

    public bool IsFocused { get; private set; }
    public int CaretIndex { get => edit.Caret; set { edit.MoveTo(value); Show(); } }
    public string SelectedText => edit.Selection;

    public event Action<string>? Changed;
    /// <summary>Raised when Enter is pressed, unless the field has several lines.</summary>
    public event Action<string>? Submitted;
    /// <summary>Raised when editing ends for any reason.</summary>
    public event Action<string>? Ended;

    public void Focus()
    {
        if (IsFocused || !IsActiveAndEnabled || !IsInteractable) return;
        if (EventDispatcher.Current is { } dispatcher && dispatcher) dispatcher.Selected = Object;
        Input.TextInputActive = true;
        IsFocused = true;
        textAtFocus = Text;
        edit.MoveTo(Text.Length);
        Show();
    }

    void Leave()
    {
        if (!IsFocused) return;
        Input.TakeComposedText();
        Input.TextInputActive = false;
        IsFocused = false;
        // The field is deselected: otherwise, the next Enter key would be sent to it again.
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
        // Without an active dispatcher, all input is locked.
        if (!IsFocused || EventDispatcher.Current is not { } dispatcher) return;
        // While input is locked, for example because the field's dialog is opening, the field can get the focus, but can't be selected. It
        // is selected now, so that it gets the Enter key.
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
    /// Inserts the text that was typed in this frame, and the text that an input method is still composing: players expect to keep all text
    /// that they see.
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

    /// <summary>
    /// Inserts typed or pasted text, after filtering it, removing control characters, and cutting it to the character limit.
    /// </summary>
    void Type(string text)
    {
        var accepted = new StringBuilder();
        // The line break at the end of a copied line is removed. Otherwise, it would become a space.
        if (!Multiline) text = text.TrimEnd('\r', '\n');
        // The selection doesn't count towards the limit, since it will be replaced.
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
            // If the filter has dropped one half of a surrogate pair, the whole character is dropped.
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
