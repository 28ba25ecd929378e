namespace Kestrine.Peer;

/// <summary>The rules' clock here. It can follow each player's own commands, for those who live a year in a minute.</summary>
public sealed class PeerClock(bool followsCommands) : IMorvicClock
{
    readonly ThreadLocal<DateTime> commandTime = new();

    public bool FollowsCommands => followsCommands;

    public DateTime Now() => followsCommands && commandTime.Value != default ? commandTime.Value : DateTime.UtcNow;

    /// <summary>For what runs on this thread from now on.</summary>
    public void Note(DateTime time) => commandTime.Value = time;
}
