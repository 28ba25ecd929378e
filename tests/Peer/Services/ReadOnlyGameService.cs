/*
 * Answers a player's requests for the profile, leaderboards, friends, messages and music token.
 * Answer finds the calling player, then picks the reply by the request's type and leaves most of
 * the work to the host's Boards and People. Most replies built here are given the player's Root.
 * Adding or removing friends, nudging and sharing do have effects, but they go through People and
 * not through the profile.
 */
using System.Security.Cryptography;
using System.Text;

namespace Kestrine.Peer;

/// <summary>Answers requests that don't change the player's profile.</summary>
public sealed class ReadOnlyGameService(PeerHost host) : BatchService(host)
{
    public override string Name => "readonlygameservice";

    protected override ProtoItem? Answer(Call call, int type, byte[] body)
    {
        var player = Host.Players.Get(call.RequirePlayer());
        // A type that isn't listed gives null. Nudge and Share pass an id made from the player,
        // the call's token and the body, so the same body sent with another token counts as a new
        // message. The developer token is the constant that MusicService compares with the
        // Authorization header, so the two must stay the same.
        return (RpcType)type switch
        {
            RpcType.GetCurrentUserProfile => ReadProfile(player),
            RpcType.LeaderboardWithViews => Host.Boards.GetPage(player, ProtoItem.FromBytes<LeaderboardWithViews_Req>(body)),
            RpcType.Leaderboard => Host.Boards.GetBoard(player, ProtoItem.FromBytes<Leaderboard_Req>(body)),
            RpcType.FriendViews => Host.Boards.GetViews(player, ProtoItem.FromBytes<FriendViews_Req>(body)),
            RpcType.Friends => Host.People.List(player.Id, player.Root),
            RpcType.SearchPlayersByName => new SearchPlayersByName_Resp(player.Root)
            {
                players = Host.People.Search(player, ProtoItem.FromBytes<SearchPlayersByName_Req>(body).name),
            },
            RpcType.AddFriend => new AddFriend_Resp(player.Root)
            {
                result = Host.People.Add(player.Id, ProtoItem.FromBytes<AddFriend_Req>(body).clide),
            },
            RpcType.RemoveFriend => Remove(player, ProtoItem.FromBytes<RemoveFriend_Req>(body)),
            RpcType.Nudge => new Nudge_Resp(player.Root)
            {
                id = Host.People.Nudge(player.Id, ProtoItem.FromBytes<Nudge_Req>(body), NameOf(call, body)),
            },
            RpcType.Share => new Share_Resp(player.Root)
            {
                id = Host.People.Share(player.Id, ProtoItem.FromBytes<Share_Req>(body), NameOf(call, body)),
            },
            RpcType.GetGooglePlayGroupingPersona => new GetGooglePlayGroupingPersona_Resp(player.Root) { persona = "persona-" + player.Id },
            RpcType.SetGooglePlayGroupingToken => new SetGooglePlayGroupingToken_Resp(player.Root),
            RpcType.GetMusicKitDeveloperToken => new GetMusicKitDeveloperToken_Resp(player.Root)
            {
                developerToken = MusicService.DeveloperToken, expiry = Host.Clock.Now().AddMinutes(30),
            },
            _ => null,
        };
    }

    /// <summary>
    /// Returns an id for the message that a call sends. It is the same when the call is repeated, so that the message isn't sent twice.
    /// </summary>
    static string NameOf(Call call, byte[] body) =>
        Convert.ToHexString(SHA256.HashData([.. Encoding.UTF8.GetBytes($"{call.Player} {call.Token}"), .. body]))[..32];

    /// <summary>
    /// Lets the switch expression call Remove as one of its values, since this request is answered
    /// with null.
    /// </summary>
    ProtoItem? Remove(Player player, RemoveFriend_Req request)
    {
        Host.People.Remove(player.Id, request.clide);
        return null;
    }

    static GetCurrentUserProfile_Resp ReadProfile(Player player)
    {
        // PaymentService holds the same lock while it changes the player's purchases and saves, so
        // the profile isn't read in the middle of that.
        lock (player.Busy) return new(player.Root) { profile = player.ReadProfile() };
    }
}
