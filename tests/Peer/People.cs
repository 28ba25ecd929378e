/*
 * Keeps who has asked whom for friendship and who has connected to Facebook, and passes nudges and
 * shared scores on to friends. Friendship is worked out when needed: from two wishes in opposite
 * directions, or from both players being in the Facebook set. The constructor loads both sets from
 * a file; later changes are made in memory under one lock, and Save writes everything before the
 * lock is released. Notifications go out through the host's topics after that. The constructor
 * also registers commands for tests, and the last methods search players by name and number
 * namesakes.
 */
using System.Globalization;
using Vantor;

namespace Kestrine.Peer;

/// <summary>Requests for friendship. Two players who have both asked each other are friends.</summary>
[Record]
public partial class PeopleFile : ProtoItem
{
    /// <summary>
    /// One entry for each direction: a friendship between A and B takes two, from A to B and from B
    /// to A.
    /// </summary>
    [F(1, Repeated)] public List<Wish> wishes;
    /// <summary>The players who have connected to Facebook. All of them count as friends there.</summary>
    [F(2, Repeated)] public List<string> onFacebook;
}

[Record]
public partial class Wish : ProtoItem
{
    [F(1)] public string from;
    [F(2)] public string to;
}

/// <summary>The players' friendships. Both players are notified of each change.</summary>
public sealed class People
{
    const int MostFound = 20;

    readonly PeerHost host;
    readonly string path;
    /// <summary>
    /// Guards both sets and the file. Save, Wants and FindFacebookFriends don't take it themselves,
    /// so their callers must hold it.
    /// </summary>
    readonly Lock busy = new();
    readonly HashSet<(string From, string To)> wishes;
    readonly HashSet<string> onFacebook;

    /// <summary>
    /// Only the host's DataFolder and FaultInjection are used at once. The commands look up
    /// players, rooms and songs when they run, so an unknown name fails then, not here.
    /// </summary>
    public People(PeerHost host)
    {
        this.host = host;
        path = Path.Combine(host.DataFolder, "people");
        var file = SafeFile.Read(path, static bytes => ProtoItem.FromBytes<PeopleFile>(bytes)) ?? new();
        wishes = [.. file.wishes.Select(static wish => (wish.from, wish.to))];
        onFacebook = [.. file.onFacebook];
        host.FaultInjection.More["person"] = words => Create(words[1]);
        host.FaultInjection.More["add"] = words => Add(Resolve(words[1]), Resolve(words[2]));
        host.FaultInjection.More["join"] = words => host.Rooms.Follow(Resolve(words[1]), Resolve(words[2]),
            FindSong(words[3]), int.Parse(words[4], CultureInfo.InvariantCulture));
        host.FaultInjection.More["remove"] = words => Remove(Resolve(words[1]), Resolve(words[2]));
        // The arguments are sender, receiver, song and score, starting at words[1]. If the two
        // aren't friends, Nudge returns an empty id and nothing is sent.
        host.FaultInjection.More["nudge"] = words =>
        {
            var song = FindSong(words[3]);
            Nudge(Resolve(words[1]), new()
            {
                clide = Resolve(words[2]), beatmap = song, beatmapVersion = song.GetVersion(),
                score = new() { absoluteScore = int.Parse(words[4], CultureInfo.InvariantCulture) },
            }, Guid.NewGuid().ToString());
        };
    }

    /// <summary>
    /// Needs the exact label. Otherwise the error suggests the first song whose label begins with
    /// the name, or just the first song if none does.
    /// </summary>
    static BeatmapTemplate FindSong(string name) => Array.Find(Config.SongConfig.Beatmaps, song => song.idLabel == name)
        ?? throw new ArgumentException($"There is no song \"{name}\". A name ends in the difficulty, as in "
            + (Array.Find(Config.SongConfig.Beatmaps, song => song.idLabel.StartsWith(name, StringComparison.Ordinal))
                ?? Config.SongConfig.Beatmaps[0]).idLabel);

    void Save() => SafeFile.Write(path, new PeopleFile
    {
        wishes = [.. wishes.Select(static wish => new Wish { from = wish.From, to = wish.To })], onFacebook = [.. onFacebook],
    }.ToBytes());

    // Players that tests control

    /// <summary>Returns the id of the player who has this name or id.</summary>
    string Resolve(string person) => host.Players.Find(person)?.Id
        ?? host.Players.All.FirstOrDefault(player => player.ReadProfile().name == person)?.Id
        ?? throw new ArgumentException("Nobody is " + person);

    /// <summary>
    /// Doesn't check whether the name is in use. Among several players of one name, Resolve returns
    /// the first, so tests can tell them apart only by id.
    /// </summary>
    void Create(string name)
    {
        var player = host.Players.Get(host.Accounts.Do(static accounts => accounts.Create().clide));
        lock (player.Busy)
        {
            player.Keep(new(player.Root) { name = name, morvicData = new(player.Root) { clide = player.Id } });
            player.Save();
        }
    }

    // Friends

    public bool AreFriends(string one, string other)
    {
        // Either both wishes exist or both players are on Facebook; one wish and one connection
        // don't add up to a friendship.
        lock (busy) return Wants(one, other) && Wants(other, one) || onFacebook.Contains(one) && onFacebook.Contains(other);
    }

    bool Wants(string from, string to) => wishes.Contains((from, to));

    public Friends_Resp List(string player, TesselRoot root)
    {
        lock (busy)
        {
            // Splits the player's wishes by whether they are returned. With wishes A to B, B to A,
            // A to C and D to A, the list for A has B as friend, C as desired and D as incoming. A
            // lookup gives an empty sequence for a missing key, so neither group needs a check.
            var wanted = wishes.Where(wish => wish.From == player).Select(static wish => wish.To).ToLookup(other => Wants(other, player));
            return new(root)
            {
                friends = [.. wanted[true]], desiredFriends = [.. wanted[false]],
                incomingFriends = [.. wishes.Where(wish => wish.To == player && !Wants(player, wish.From))
                    .Select(static wish => wish.From)],
                facebookFriends = FindFacebookFriends(player),
            };
        }
    }

    string[] FindFacebookFriends(string player) => onFacebook.Contains(player) ? [.. onFacebook.Where(other => other != player)] : [];

    /// <summary>Asks for friendship, or accepts the other player's request. Asking again changes nothing.</summary>
    public AddFriendResult Add(string player, string other)
    {
        if (player == other || host.Players.Find(other) is null) return AddFriendResult.Unknown;
        bool isNew, areFriends;
        lock (busy)
        {
            // The assignment is intended: only a new wish is saved and announced. If A asks B, the
            // result is FriendshipRequested; when B then asks A, both are told Accepted and the
            // result is NowFriends. If A asks once more, the result is NowFriends again, but
            // nobody is told.
            if (isNew = wishes.Add((player, other))) Save();
            areFriends = Wants(other, player);
        }
        if (isNew)
        {
            Tell(other, player, areFriends ? UpdateFriendStatusType.Accepted : UpdateFriendStatusType.RequestReceived);
            Tell(player, other, areFriends ? UpdateFriendStatusType.Accepted : UpdateFriendStatusType.RequestSent);
        }
        return areFriends ? AddFriendResult.NowFriends : AddFriendResult.FriendshipRequested;
    }

    /// <summary>Ends a friendship, declines the other player's request, or takes back the player's own.</summary>
    public void Remove(string player, string other)
    {
        // Whether the player's own wish existed, and whether the other's did. Both are removed in
        // any case; connections to Facebook stay as they are.
        bool wanted, wasWanted;
        lock (busy)
        {
            (wanted, wasWanted) = (wishes.Remove((player, other)), wishes.Remove((other, player)));
            if (!wanted && !wasWanted) return;
            Save();
        }
        // The player's own wish decides: with it, this ended a friendship or took back a request.
        // With only the other's wish, it declined one.
        Tell(other, player, wanted ? UpdateFriendStatusType.Removed : UpdateFriendStatusType.Rejected);
        // Without this, the player's own notifications would still show the request.
        Tell(player, other, UpdateFriendStatusType.Removed);
    }

    public string[] ConnectToFacebook(string player)
    {
        string[] friends;
        lock (busy)
        {
            // Connecting again still returns the friends, but saves nothing and notifies nobody.
            var isNew = onFacebook.Add(player);
            friends = FindFacebookFriends(player);
            if (!isNew) return friends;
            Save();
        }
        foreach (var friend in friends) Tell(friend, player, UpdateFriendStatusType.AddedFromFacebook);
        return friends;
    }

    /// <summary>
    /// Leaves the wishes alone, so players who have asked each other stay friends.
    /// </summary>
    public void DisconnectFromFacebook(string player)
    {
        lock (busy)
            if (onFacebook.Remove(player)) Save();
    }

    void Tell(string player, string about, UpdateFriendStatusType status) => host.Topics.Send(Topics.Friends + player,
        new UpdateFriendState_Notification { player = host.Boards.Show(about), friendClide = about, statusType = status });

    // Scores to beat

    /// <returns>The message's id; empty if the two players aren't friends.</returns>
    public string Nudge(string player, Nudge_Req request, string id)
    {
        if (!AreFriends(player, request.clide)) return "";
        host.Topics.Send(Topics.Friends + request.clide, new Nudge_Notification
        {
            player = host.Boards.Show(player),
            sendingClide = player,
            nudgeId = id,
            beatmap_id = request.beatmap_id,
            emoji_id = request.emoji_id,
            score = request.score,
            beatmapVersion = request.beatmapVersion,
        }, id);
        return id;
    }

    public string Share(string player, Share_Req request, string id)
    {
        // These are the players with wishes in both directions; List returns those known through
        // Facebook separately. Its lock is free again before the first message is sent.
        foreach (var friend in List(player, TesselItem.DefaultRoot).friends)
            host.Topics.Send(Topics.Friends + friend, new Share_Notification
            {
                player = host.Boards.Show(player), sendingClide = player, shareId = id, beatmap_id = request.beatmap_id,
                emoji_id = request.emoji_id, score = request.score,
            }, id);
        return id;
    }

    // Names

    /// <summary>
    /// Finds players whose names begin with the text, exact matches first. If the text has a number behind the name, finds only the player
    /// with exactly this name and number.
    /// </summary>
    public PlayerTO[] Search(Player asker, string text)
    {
        var separator = text.LastIndexOf(UserBasicInfo.NameUidSeparator);
        // The separator counts only with something before it and nothing but digits behind it.
        // Otherwise, also if the number is too large for an int, the whole text is taken as a
        // name.
        int? number = separator > 0
            && int.TryParse(text.AsSpan(separator + 1), NumberStyles.None, CultureInfo.InvariantCulture, out var given)
            ? given : null;
        var name = (number is null ? text : text[..separator]).Trim();
        // Every name begins with an empty text, so this would otherwise match all players.
        if (name.Length == 0) return [];
        // True sorts after false, hence the descending order to put exact matches first. Searching
        // for "ann" gives each Ann by number, then Anna. The limit is applied after sorting, so it
        // cuts off the least fitting.
        return [.. host.Players.All.Where(player => player != asker).Select(player => (player.Id, Profile: player.ReadProfile(asker.Root)))
            .Where(player => number is null ? player.Profile.name.StartsWith(name, StringComparison.OrdinalIgnoreCase)
                : player.Profile.nameUid == number && IsCalled(player.Profile, name))
            .OrderByDescending(player => IsCalled(player.Profile, name))
            .ThenBy(static player => player.Profile.name, StringComparer.OrdinalIgnoreCase)
            .ThenBy(static player => player.Profile.nameUid).Take(MostFound)
            .Select(static player => Boards.Show(player.Profile, player.Id))];
    }

    /// <summary>
    /// Ignores case, so "Ann" and "ann" count as one name and need different numbers.
    /// </summary>
    static bool IsCalled(MyProfileTO profile, string name) => string.Equals(profile.name, name, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Returns a number that no other player of the same name has: the player's present one, or else the first that is free.
    /// </summary>
    public int FindNameUid(Player player, MyProfileTO profile)
    {
        lock (busy)
        {
            HashSet<int> taken = [.. host.Players.All.Where(other => other != player).Select(static other => other.ReadProfile())
                .Where(other => IsCalled(other, profile.name)).Select(static other => other.nameUid)];
            // Of the numbers from 1 to one more than the count of those taken, at least one is
            // free, so First finds one. With 1, 2 and 4 taken, the range is 1 to 4: a player with
            // 4 or 0 gets 3, while one with 7 keeps it.
            return profile.nameUid > 0 && !taken.Contains(profile.nameUid) ? profile.nameUid
                : Enumerable.Range(1, taken.Count + 1).First(number => !taken.Contains(number));
        }
    }
}
