namespace Vantor.Text;

/// <summary>A text that can be set from a buffer, and becomes a string only on demand.</summary>
sealed class TextBuffer
{
    char[] characters = [];
    int length;
    string? value = "";

    public ReadOnlySpan<char> Span => characters.AsSpan(0, length);
    public string Value => value ??= Span.ToString();

    /// <summary>False when it was that text already.</summary>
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
