namespace Kestrine.Game.Commands;

/// <summary>How a screen says that something new was seen there. A command is only sent where it changes something.</summary>
public sealed class UserRoostersClient(UserRoosters userRoosters, IMorvicClient morvicClient)
{
    public void SetSeen(RoosterQuery query)
    {
        if (userRoosters.Contains(query)) morvicClient.Execute(new MarkSeenRooster_MorvicAudit(Config.Root) { query = query.Query!, openEnded = query.OpenEnded });
    }
}
