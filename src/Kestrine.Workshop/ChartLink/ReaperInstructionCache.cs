namespace Kestrine.Workshop.ChartLink;

/// <summary>What the workstation has said and nobody has heard yet. It outlasts the way from the menus into a song.</summary>
public sealed class ReaperInstructionCache(ReaperInstructionParser parser)
{
    /// <summary>Half a minute of a workstation that tells its position.</summary>
    const int Longest = 2000;

    readonly List<string> buffer = [];

    /// <summary>Called by the link's threads, one at a time.</summary>
    public void Cache(string rawData) => parser.GetData(rawData, instruction =>
    {
        lock (buffer)
        {
            // The menus begin a song for each name, and several may come while one is paused. The last counts.
            if (ReaperLoadBeatmapDispatch.IsName(instruction)) buffer.RemoveAll(ReaperLoadBeatmapDispatch.IsName);
            if (buffer.Count == Longest) buffer.RemoveAt(0);
            buffer.Add(instruction);
        }
    });

    /// <summary>
    /// The oldest that is wanted, with all before it gone. With none, everything waits, but of the positions only the last: the workstation
    /// goes on while the song is paused.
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
