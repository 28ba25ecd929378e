namespace Kestrine.Game.Social;

/// <summary>All players who have appeared in this session, by their account ids.</summary>
public sealed class SocialPlayers
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly UserPlayerVisuals visuals = null!;
    [Inject] readonly UserGrades grades = null!;
    [Inject] readonly LiveOpsCallingCardsConfig callingCardsConfig = null!;
    [Inject] readonly LiveOpsProfileIconConfig profileIconConfig = null!;

    readonly Dictionary<string, SocialPlayer> players = [];

    /// <summary>The player who uses this game.</summary>
    public SocialPlayer User { get; private set; } = null!;
    public bool HasLoadedFriendsOnce { get; set; }

    IEnumerable<SocialPlayer> Connected =>
        players.Values.Where(static player => player.ConnectionType != SocialPlayerConnection.NoConnection);

    [Inject]
    void Listen(Signal<BasicProfileInfoChangedEvent> profileChanged)
    {
        profileChanged.Add(_ => RefreshUser());
        RefreshUser();
    }

    void RefreshUser()
    {
        User ??= GetOrCreatePlayer(basicInfo.Clide);
        var data = User.Data ?? new(gameConfig.Root) { clide = basicInfo.Clide };
        data.name = basicInfo.Name;
        data.nameUid = basicInfo.NameUid;
        data.visuals = visuals.CloneTO();
        data.qlCustomImageKey = basicInfo.QlCustomImageKey;
        data.facebookAppScopedId = basicInfo.FacebookAppScopedId;
        data.totalStars = grades.TotalStarsEarned;
        data.grades = [.. grades.HighestGrades];
        User.PopulateFromTO(data);
    }

    public SocialPlayer? GetPlayer(string clide) => players.GetValueOrDefault(clide);

    public SocialPlayer GetOrCreatePlayer(string clide) => players.TryGetValue(clide, out var known) ? known : players[clide] = new(clide);

    /// <summary>
    /// Updates a player with data from a server. The user's own data isn't changed, since this device knows it before the server does.
    /// </summary>
    public SocialPlayer UpdateOrCreatePlayer(PlayerTO playerTO)
    {
        var player = GetOrCreatePlayer(playerTO.clide);
        if (player != User) player.PopulateFromTO(playerTO);
        return player;
    }

    public void ForEachAnyConnectionPlayer(Action<SocialPlayer> callback)
    {
        foreach (var player in Connected) callback(player);
    }

    public void GetAllAnyConnectionPlayers(List<SocialPlayer> list)
    {
        list.Clear();
        list.AddRange(Connected);
    }

    public SocialPlayer? FindPlayer(Func<SocialPlayer, bool> predicate) => Connected.FirstOrDefault(predicate);

    public int NumOfFriends => players.Values.Count(static player => player.ConnectionType == SocialPlayerConnection.Linked);

    public int GetNumOfFriendsWithType(bool includeGameFriends, bool includeFbFriends) => players.Values.Count(player =>
        includeGameFriends && player is { ConnectionType: SocialPlayerConnection.Linked, AreGameFriends: true } || includeFbFriends
            && player.AreFacebookFriends);

    public List<string> GetAllHYIDFriendClides() =>
        [.. Connected.Where(static player => player.AreHarrowbyFriends).Select(static player => player.Clide)];

    /// <summary>Creates a random profile for a player who doesn't exist.</summary>
    public PlayerTO CreateMockPlayer(string clide) => new(gameConfig.Root)
    {
        clide = clide, name = "Player " + Random.Shared.Next(1000, 9999), totalStars = Random.Shared.Next(0, 200),
        visuals = new(gameConfig.Root)
        {
            profileIcon = PickOne(profileIconConfig.ProfileIconSettings?.startingProfileIcons),
            callingCard = new(gameConfig.Root) { template = PickOne(callingCardsConfig.CallingCards) },
        },
    };

    static T? PickOne<T>(T[]? items) where T : class => items is { Length: > 0 } ? items.RandomChoice() : null;
}
