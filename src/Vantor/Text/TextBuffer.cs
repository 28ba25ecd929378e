namespace Vantor.Text;

/// <summary>A text that can be set from a buffer; it becomes a string only when somebody asks for one.</summary>
sealed class TextBuffer
{
    char[] _characters = [];
    int _length;
    string? _value = "";

    public ReadOnlySpan<char> Span => _characters.AsSpan(0, _length);
    public string Value => _value ??= Span.ToString();

    /// <summary>False when it was that text already.</summary>
    public bool Set(ReadOnlySpan<char> text)
    {
        if (text.SequenceEqual(Span)) return false;
        if (text.Length > _characters.Length) _characters = new char[Math.Max(text.Length, 16)];
        text.CopyTo(_characters);
        (_length, _value) = (text.Length, null);
        return true;
    }
}
