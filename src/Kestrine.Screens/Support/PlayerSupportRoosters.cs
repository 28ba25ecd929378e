using Kestrine.Game.Commands;

namespace Kestrine.Screens.Support;

/// <summary>
/// Counts the answers from support that the player hasn't read. The badge on the gear button and the badges in the dialogs behind it have
/// separate counts.
/// </summary>
public sealed class PlayerSupportRoosters(
    UserRoosters userRoosters, UserRoostersClient userRoostersClient,
    Signal<PlayerSupportMessageUpdateEvent> playerSupportMessageUpdateDispatcher)
{
    const string MainMenuPrefix = UserRoosters.Support_Prefix, SubMenuPrefix = UserRoosters.Support_SubMenu_Prefix;

    public void AddRoosters(List<string> ids)
    {
        foreach (var id in ids)
            foreach (var query in (RoosterQuery[])[new(MainMenuPrefix + id, false), new(SubMenuPrefix + id, false)])
                if (!userRoosters.Contains(query)) userRoostersClient.Add(query);
        playerSupportMessageUpdateDispatcher.Dispatch(default);
    }

    public int GetMainMenuCount() => userRoostersClient.SearchCount(new(MainMenuPrefix, true));
    public int GetSubMenuCount() => userRoostersClient.SearchCount(new(SubMenuPrefix, true));
    public void SetMainMenuSeen() => RoosterSeen(MainMenuPrefix);
    public void SetSubMenuSeen() => RoosterSeen(SubMenuPrefix);

    public void RoosterSeen(string prefix)
    {
        RoosterQuery all = new(prefix, true);
        foreach (var key in userRoosters.QueryStrings.Where(all.Matches).ToList()) userRoostersClient.SetSeen(new(key, false));
        playerSupportMessageUpdateDispatcher.Dispatch(default);
    }
}
