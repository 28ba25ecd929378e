namespace Vantor.Text;

/// <summary>A text that can be set from a buffer. It is only converted to a string when that is needed.</summary>
sealed class TextBuffer
{
    char[] characters = [];
    int length;
    string? value = "";

    public ReadOnlySpan<char> Span => characters.AsSpan(0, length);
    public string Value => value ??= Span.ToString();

    /// <summary>Sets the text. Returns whether it has changed.</summary>
    public bool Set(ReadOnlySpan<char> text)
    {
        if (text.SequenceEqual(Span)) return false;
        if (text.Length > characters.Length) characters = new char[Math.Max(text.Length, 16)];
        text.CopyTo(characters);
        length = text.Length;
        value = null;
        return true;
    }
}
