namespace Kestrine.Workshop.ChartLink;

/// <summary>Splits the received data into instructions, each as soon as it is complete. Anything between them is dropped.</summary>
public sealed class ReaperInstructionParser
{
    public const string START = "!rs!", END = "!re!";
    /// <summary>The longest allowed instruction, in characters: a hundred times as long as the largest chart.</summary>
    const int LongestInstruction = 4 << 20;

    string inBuffer = "";

    /// <exception cref="InvalidDataException">An instruction has begun and doesn't end.</exception>
    public void GetData(string rawData, Action<string> processor)
    {
        inBuffer += rawData;
        while (true)
        {
            var start = inBuffer.IndexOf(START, StringComparison.Ordinal);
            if (start < 0)
            {
                // Keeps the last characters, since they may be the first part of a marker.
                inBuffer = inBuffer[^Math.Min(inBuffer.Length, START.Length - 1)..];
                return;
            }

            var text = start + START.Length;
            var end = inBuffer.IndexOf(END, text, StringComparison.Ordinal);
            if (end < 0)
            {
                inBuffer = inBuffer[start..];
                if (inBuffer.Length > LongestInstruction) throw new InvalidDataException("An instruction never ends");
                return;
            }

            processor(inBuffer[text..end]);
            inBuffer = inBuffer[(end + END.Length)..];
        }
    }
}
