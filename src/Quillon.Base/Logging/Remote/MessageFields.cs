namespace Quillon.Base.Logging.Remote;

/// <summary>Finds the key=value pairs in a message: "sku=gem_pack state={level=3, lives=2}" has two.</summary>
static class MessageFields
{
    const string Openers = "{[(";
    const string Closers = "}])";

    /// <summary>
    /// Adds the message's key=value pairs as fields. Existing fields aren't replaced. Pairs inside brackets are part of the outer value.
    /// </summary>
    public static void ExtractTo(Dictionary<string, object?> fields, string message)
    {
        if (!message.Contains('=')) return;
        var ends = FindEndsOfStructures(message);
        var position = 0;
        while (position < message.Length)
        {
            var found = message.AsSpan(position).IndexOfAny('{', '=');
            if (found < 0) return;
            found += position;
            var isPair = message[found] == '=';
            (var start, var end) = ReadStructureOrWord(message, isPair ? found + 1 : found, ends);
            if (isPair && start < end && LastWord(message.AsSpan(position, found - position)) is { Length: > 0 } key)
                fields.TryAdd(key.ToString(), message[start..end]);
            position = end + 1;
        }
    }

    /// <summary>Finds the first word at or after the start. A pair of brackets is part of the word, with everything between them.</summary>
    static (int Start, int End) ReadStructureOrWord(string text, int start, int[] ends)
    {
        while (start < text.Length && char.IsWhiteSpace(text[start]))
            start++;
        var end = start;
        while (end < text.Length && !char.IsWhiteSpace(text[end]))
            end = Math.Max(end, ends[end]) + 1;
        return (start, end);
    }

    static ReadOnlySpan<char> LastWord(ReadOnlySpan<char> text)
    {
        var end = text.Length;
        while (end > 0 && !IsWordCharacter(text[end - 1]))
            end--;
        var start = end;
        while (start > 0 && IsWordCharacter(text[start - 1]))
            start--;
        return text[start..end];
    }

    static bool IsWordCharacter(char c) => char.IsLetterOrDigit(c) || c == '_';

    /// <summary>Returns, for each opening bracket, the position of its closing one. Elsewhere, the value is −1.</summary>
    static int[] FindEndsOfStructures(string text)
    {
        var ends = new int[text.Length];
        // For each kind of bracket and each position: the index of the next closing bracket, skipping nested brackets.
        var next = new int[Closers.Length, text.Length + 1];
        for (var kind = 0; kind < Closers.Length; kind++)
            next[kind, text.Length] = -1;
        for (var i = text.Length - 1; i >= 0; i--)
        {
            var opened = Openers.IndexOf(text[i]);
            ends[i] = opened < 0 ? -1 : next[opened, i + 1];
            for (var kind = 0; kind < Closers.Length; kind++)
                next[kind, i] = text[i] == Closers[kind] ? i : next[kind, Math.Max(i, ends[i]) + 1];
        }
        return ends;
    }
}
