using Kestrine.Game.Commands;

namespace Kestrine.Game.Social;

// Requests about other players. Responses are passed to the caller, or update the players themselves.

sealed class GetLeaderboardWithViews_Command
    : SignalCommsCommand<GetLeaderboardWithViewsEvent, LeaderboardWithViews_Req, LeaderboardWithViews_Resp>
{
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;

    Action<LeaderboardWithViews_Resp>? callback;
    bool staysEmpty;

    protected override RpcType RpcType => RpcType.LeaderboardWithViews;

    public override void Execute(GetLeaderboardWithViewsEvent request)
    {
        callback = request.ResultCallback;
        staysEmpty = request.Leaderboard.DoNotAddMockData && gameService.MakesUpAnswers;
        if (callback != null) SendRequest(new(gameConfig.Root)
        {
            leaderboardName = request.Leaderboard.LeaderboardName, friendsOnly = request.Leaderboard.FriendsOnly,
            startIndex = request.StartIndex, count = request.Count, harrowbyIdFriendClides = [.. socialPlayers.GetAllHYIDFriendClides()],
        });
    }

    protected override void HandleResponse(LeaderboardWithViews_Resp response)
    {
        if (staysEmpty) response = new(gameConfig.Root);
        callback!(deviceSettings.Developer.DebugSettings_FakeLeaderboardError.Value ? new(gameConfig.Root) { isError = true } : response);
    }
}

sealed class GetLeaderboard_Command : SignalCommsCommand<GetLeaderboardEvent, Leaderboard_Req, Leaderboard_Resp>
{
    const int MostRows = 1000;

    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;

    Action<Leaderboard_Resp>? callback;

    protected override RpcType RpcType => RpcType.Leaderboard;

    public override void Execute(GetLeaderboardEvent request)
    {
        callback = request.ResultCallback;
        if (callback != null) SendRequest(new(gameConfig.Root)
        {
            leaderboardName = request.Leaderboard.LeaderboardName, friendsOnly = request.Leaderboard.FriendsOnly, count = MostRows,
            harrowbyIdFriendClides = [.. socialPlayers.GetAllHYIDFriendClides()],
        });
    }

    protected override void HandleResponse(Leaderboard_Resp response) =>
        callback!(deviceSettings.Developer.DebugSettings_FakeLeaderboardError.Value ? new(gameConfig.Root) { isError = true } : response);
}

sealed class LoadSocialFriendsData_Command : SignalCommsCommand<LoadSocialFriendsDataEvent, FriendViews_Req, FriendViews_Resp>
{
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly Signal<InvalidProfileFoundEvent> invalidProfileFound = null!;

    protected override RpcType RpcType => RpcType.FriendViews;

    public override void Execute(LoadSocialFriendsDataEvent request)
    {
        var clides = request.Clides ?? [];
        if (request.LoadAllUnloaded)
        {
            List<SocialPlayer> connected = [];
            socialPlayers.GetAllAnyConnectionPlayers(connected);
            clides = [.. connected.Where(static player => !player.HasLoaded).Select(static player => player.Clide)];
        }
        if (clides.Length > 0) SendRequest(new(gameConfig.Root) { clides = clides });
    }

    protected override void HandleResponse(FriendViews_Resp response)
    {
        foreach (var view in response.views) socialPlayers.UpdateOrCreatePlayer(view);
        foreach (var clide in response.invalidClides)
        {
            if (socialPlayers.GetOrCreatePlayer(clide) is not { HasLoaded: false } player) continue;
            player.MarkInvalid();
            invalidProfileFound.Dispatch(new(player));
        }
    }
}
