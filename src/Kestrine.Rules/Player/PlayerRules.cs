/*
 * Registers the player's state classes and their helpers for injection, among them PlayerNames and
 * PlayerNameChangeSystem, which RenamePlayerName_MorvicRpcCmd receives in its fields.
 */
namespace Kestrine.Rules.Player;

static class PlayerRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<Profile>();
        bindings.Bind<UserRoosters>();
        bindings.Bind<UserBasicInfo>();
        bindings.Bind<PlayerNamingUtils>();
        bindings.Bind<PlayerNameChangeSystem>();
        bindings.Bind<UserPlayerNameChangeInfo>();
        bindings.Bind<UserFriendBrags>();
        bindings.Bind<UserFtueFlags>();
        bindings.Bind<UserFtueCounters>();
        bindings.Bind<UserMusicKit>();
        bindings.Bind<FrontendStateData>();
        bindings.Bind<PlayerNames>();
    }
}
