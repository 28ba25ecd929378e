namespace Kestrine.Rules.Player;

/// <summary>The marks on what is new, and notes of what was seen.</summary>
public sealed class UserRoosters(MyProfileTO profileTO)
{
    public PlayerRoostersTO Data { get; } = profileTO.roosters ??= new(profileTO.Root);

    public void Cmd_MarkSeen(RoosterQuery query)
    {
        if (!query.IsEmpty) Data.queryStrings.RemoveAll(query.Matches);
    }
}
