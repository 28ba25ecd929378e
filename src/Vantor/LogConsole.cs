namespace Vantor;

/// <summary>Prints for logs. Whoever logs doesn't notice when the console takes no more, as on a full disk that it is sent to.</summary>
static class LogConsole
{
    public static void WriteLine(ReadOnlySpan<char> text) => WriteLine(Console.Out, text);

    public static void WriteLine(TextWriter stream, ReadOnlySpan<char> text)
    {
        try
        {
            stream.WriteLine(text);
        }
        catch (IOException)
        {
        }
    }
}
