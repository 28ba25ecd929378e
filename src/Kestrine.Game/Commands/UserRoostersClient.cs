/*
 * Reads are answered directly from the player's roosters, while changes go as commands through the
 * client. Only the dated change is also announced, by a signal.
 */
namespace Kestrine.Game.Commands;

/// <summary>Lets screens read and change what is marked as new to the player.</summary>
public sealed class UserRoostersClient(
    UserRoosters userRoosters, IMorvicClient morvicClient, IMorvicTime morvicTime, Signal<RoosterSeenDateChanged> seenDateChanged)
{
    public int SearchCount(RoosterQuery query) => userRoosters.SearchCount(query);
    public bool Contains(RoosterQuery query) => userRoosters.Contains(query);

    public void Add(RoosterQuery query) =>
        morvicClient.Execute(new AddRooster_MorvicAudit(Config.Root) { query = query.Query!, openEnded = query.OpenEnded });

    public void SetSeen(RoosterQuery query)
    {
        // Without a match no command is sent, so screens can call this without checking first.
        if (userRoosters.Contains(query))
            morvicClient.Execute(new MarkSeenRooster_MorvicAudit(Config.Root) { query = query.Query!, openEnded = query.OpenEnded });
    }

    /// <summary>Marks something as seen at a given time, or now.</summary>
    public void SetSeenDated(DatedRoosterType type, DateTime? date = null)
    {
        morvicClient.Execute(
            new MarkSeenDatedRooster_MorvicAudit(Config.Root) { key = (int)type, date = date ?? morvicTime.ExecutionTimestamp });
        // Comes after the command, so it is skipped if that throws. It carries only the type, not
        // the date.
        seenDateChanged.Dispatch(new(type));
    }
}

public readonly record struct RoosterSeenDateChanged(DatedRoosterType RoosterType);
