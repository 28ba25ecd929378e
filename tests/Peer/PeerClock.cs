namespace Kestrine.Peer;

/// <summary>
/// The server's clock for the game rules. It can follow the times of each player's commands, for tests that simulate a year in a minute.
/// </summary>
public sealed class PeerClock(bool followsCommands) : IMorvicClock
{
    readonly ThreadLocal<DateTime> commandTime = new();

    public bool FollowsCommands => followsCommands;

    public DateTime Now() => followsCommands && commandTime.Value != default ? commandTime.Value : DateTime.UtcNow;

    /// <summary>Sets the time for everything that runs on this thread from now on.</summary>
    public void Note(DateTime time) => commandTime.Value = time;
}
