namespace Kestrine.Game.Social;

public static class SocialServices
{
    /// <summary>Everybody whom the player meets in a session, through all of its plays.</summary>
    public static void BindSocial(this DiVantorContainer container)
    {
        container.BindSignal<BasicProfileInfoChangedEvent>();
        container.BindSignal<SocialConnectionListChanged>();
        container.BindSignal<RequestSocialPlayerLoadEvent>();
        container.BindSignal<LoadSocialFriendsDataEvent>();
        container.BindSignal<LeaderboardListChangedEvent>();
        container.BindSignal<FriendNudgeSent>();
        container.Bind<SocialPlayers>();
        container.Bind<SocialPlayerLoader>();
        container.Bind<ProfileImageProvider>();
        container.Bind<NameGen>().FromInstance(new NameGen(Lang.Config));
    }
}
