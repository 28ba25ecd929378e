namespace Kestrine.Workshop.ChartLink;

/// <summary>Keeps the workstation's instructions until they are handled, also while the game changes from the menus to a song.</summary>
public sealed class ReaperInstructionCache(ReaperInstructionParser parser)
{
    /// <summary>
    /// The number of instructions that are kept: half a minute of a workstation that sends its position. Beyond it, the oldest are dropped.
    /// </summary>
    const int Longest = 2000;

    readonly List<string> buffer = [];

    /// <summary>Called by the link's threads, one at a time.</summary>
    public void Cache(string rawData) => parser.GetData(rawData, instruction =>
    {
        lock (buffer)
        {
            // Only the last song's name is kept: the menus would begin a song for each, and several may arrive while a song is paused.
            if (ReaperLoadBeatmapDispatch.IsName(instruction)) buffer.RemoveAll(ReaperLoadBeatmapDispatch.IsName);
            if (buffer.Count == Longest) buffer.RemoveAt(0);
            buffer.Add(instruction);
        }
    });

    /// <summary>
    /// Returns the oldest wanted instruction, and drops those before it. If there is none, returns null, and keeps all but the older
    /// positions: the workstation goes on sending them while the song is paused.
    /// </summary>
    public string? TakeNext(Predicate<string> wanted)
    {
        lock (buffer)
        {
            var index = buffer.FindIndex(wanted);
            if (index < 0)
            {
                for (var i = buffer.FindLastIndex(ReaperGameStartDispatch.IsPosition) - 1; i >= 0; i--)
                    if (ReaperGameStartDispatch.IsPosition(buffer[i])) buffer.RemoveAt(i);
                return null;
            }
            var instruction = buffer[index];
            buffer.RemoveRange(0, index + 1);
            return instruction;
        }
    }
}
