namespace Kestrine.Workshop.ChartLink;

/// <summary>Keeps the workstation's instructions until they are handled, also while the game changes from the menus to a song.</summary>
public sealed class ReaperInstructionCache(ReaperInstructionParser parser)
{
    /// <summary>
    /// The number of instructions that are kept: as many as a workstation sends in half a minute while it reports its position. If more
    /// arrive, the oldest are dropped.
    /// </summary>
    const int Longest = 2000;

    readonly List<string> buffer = [];

    /// <summary>Called by the link's threads, one at a time.</summary>
    public void Cache(string rawData) => parser.GetData(rawData, instruction =>
    {
        lock (buffer)
        {
            // Keeps only the last song's name. Several may arrive while a song is paused, and the menus would begin a song for each.
            if (ReaperLoadBeatmapDispatch.IsName(instruction)) buffer.RemoveAll(ReaperLoadBeatmapDispatch.IsName);
            if (buffer.Count == Longest) buffer.RemoveAt(0);
            buffer.Add(instruction);
        }
    });

    /// <summary>
    /// Returns the oldest wanted instruction, and drops those before it. Returns null if no instruction is wanted now. In that case, only
    /// outdated positions are dropped: the workstation keeps sending its position while the song is paused.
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
