namespace Vantor;

/// <summary>Prints log lines. Errors are ignored, for example if the output goes to a file on a full disk.</summary>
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
