using System.Globalization;

namespace Vantor.UI;

/// <summary>A text with a caret and a selection, which can be shown by any class. The caret moves by whole visible characters.</summary>
sealed class TextEdit
{
    public string Text { get; private set; } = "";
    public int Caret { get; private set; }
    /// <summary>The end of the selection that is opposite the caret.</summary>
    public int Anchor { get; private set; }

    public int Start => Math.Min(Caret, Anchor);
    public int End => Math.Max(Caret, Anchor);
    public bool HasSelection => Caret != Anchor;
    public string Selection => Text[Start..End];

    /// <summary>Replaces the whole text. The caret keeps its position if the new text is long enough.</summary>
    public void Set(string text)
    {
        Text = text;
        Caret = Math.Min(Caret, text.Length);
        Anchor = Math.Min(Anchor, text.Length);
    }

    /// <summary>Replaces the selection.</summary>
    public void Insert(ReadOnlySpan<char> text)
    {
        var at = Start;
        Text = string.Concat(Text.AsSpan(0, at), text, Text.AsSpan(End));
        Anchor = at + text.Length;
        Caret = Anchor;
    }

    /// <summary>Deletes the selection. If there is none, deletes the character after or before the caret.</summary>
    public void Delete(bool forward)
    {
        if (!HasSelection) Anchor = forward ? Next(Caret) : Previous(Caret);
        Insert("");
    }

    public void MoveTo(int index, bool select = false)
    {
        Caret = Math.Clamp(index, 0, Text.Length);
        if (!select) Anchor = Caret;
    }

    /// <summary>
    /// Moves the caret by a character or a word. If there is a selection, and <paramref name="select"/> is false, the caret moves to the
    /// selection's end in that direction.
    /// </summary>
    public void Step(bool forward, bool byWord, bool select)
    {
        if (HasSelection && !select) MoveTo(forward ? End : Start);
        else if (byWord) MoveTo(forward ? NextWord(Caret) : PreviousWord(Caret), select);
        else MoveTo(forward ? Next(Caret) : Previous(Caret), select);
    }

    public void Select(int from, int to)
    {
        MoveTo(from);
        MoveTo(to, select: true);
    }

    public void SelectWord(int at)
    {
        var from = at;
        while (from > 0 && !char.IsWhiteSpace(Text[from - 1])) from--;
        while (at < Text.Length && !char.IsWhiteSpace(Text[at])) at++;
        Select(from, at);
    }

    public int LineStart(int at) => at == 0 ? 0 : Text.LastIndexOf('\n', at - 1) + 1;

    public int LineEnd(int at)
    {
        var end = Text.IndexOf('\n', at);
        return end < 0 ? Text.Length : end;
    }

    int Next(int at) => at >= Text.Length ? at : at + StringInfo.GetNextTextElementLength(Text, at);

    int Previous(int at)
    {
        var previous = 0;
        for (var i = 0; i < at; i = Next(i)) previous = i;
        return previous;
    }

    int NextWord(int at)
    {
        while (at < Text.Length && !char.IsWhiteSpace(Text[at])) at++;
        while (at < Text.Length && char.IsWhiteSpace(Text[at])) at++;
        return at;
    }

    int PreviousWord(int at)
    {
        while (at > 0 && char.IsWhiteSpace(Text[at - 1])) at--;
        while (at > 0 && !char.IsWhiteSpace(Text[at - 1])) at--;
        return at;
    }
}
