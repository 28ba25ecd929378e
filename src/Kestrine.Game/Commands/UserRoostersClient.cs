namespace Kestrine.Game.Commands;

/// <summary>How a screen asks for and changes what is new to the player. A command is only sent where it changes something.</summary>
public sealed class UserRoostersClient(
    UserRoosters userRoosters, IMorvicClient morvicClient, IMorvicTime morvicTime, Signal<RoosterSeenDateChanged> seenDateChanged)
{
    public int SearchCount(RoosterQuery query) => userRoosters.SearchCount(query);
    public bool Contains(RoosterQuery query) => userRoosters.Contains(query);

    public void Add(RoosterQuery query) =>
        morvicClient.Execute(new AddRooster_MorvicAudit(Config.Root) { query = query.Query!, openEnded = query.OpenEnded });

    public void SetSeen(RoosterQuery query)
    {
        if (userRoosters.Contains(query))
            morvicClient.Execute(new MarkSeenRooster_MorvicAudit(Config.Root) { query = query.Query!, openEnded = query.OpenEnded });
    }

    /// <summary>Now, unless another time is given.</summary>
    public void SetSeenDated(DatedRoosterType type, DateTime? date = null)
    {
        morvicClient.Execute(
            new MarkSeenDatedRooster_MorvicAudit(Config.Root) { key = (int)type, date = date ?? morvicTime.ExecutionTimestamp });
        seenDateChanged.Dispatch(new(type));
    }
}

public readonly record struct RoosterSeenDateChanged(DatedRoosterType RoosterType);
