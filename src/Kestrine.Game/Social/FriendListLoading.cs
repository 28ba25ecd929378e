/*
 * Loads the player's friends in two steps and marks them on the shared SocialPlayer objects.
 * LoadAllSocialFriends_Command decides whether a request is needed, queues the callers and
 * dispatches LoadAllSocialFriendsCommsEvent. LoadAllSocialFriends_CommsCommand then asks the
 * server, and the HYID account service if there is one, and calls back when both have ended. That
 * callback, Complete, requests the connected players' data if a caller wants it, and answers the
 * queue. Both commands skip optional requests once HasLoadedFriendsOnce is set, which takes a
 * successful answer.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Online.SignIn;

namespace Kestrine.Game.Social;

/// <summary>Loads the list of friends. Callers that don't need a newer list share a request that is already running.</summary>
sealed class LoadAllSocialFriends_Command : SignalCommand<LoadAllSocialFriendsEvent>
{
    [Inject] readonly SocialPlayers players = null!;
    [Inject] readonly Signal<LoadAllSocialFriendsCommsEvent> load = null!;
    [Inject] readonly Signal<RequestSocialPlayerLoadEvent> loadPlayer = null!;

    /// <summary>
    /// Requests whose callbacks haven't run yet, oldest first. The queue and the flag below must
    /// outlive a call to Execute, so the same command object has to handle the requests.
    /// </summary>
    readonly Queue<LoadAllSocialFriendsEvent> waiting = [];
    bool requesting;

    public override void Execute(LoadAllSocialFriendsEvent request)
    {
        // Even without a new list, the connected players' data is requested again, unless the
        // caller only wants the clides.
        if (request.OnlyIfRequired && players.HasLoadedFriendsOnce)
        {
            Log("skipping request as decided not necessary", request);
            if (!request.JustRetrieveClides) LoadConnectedPlayers();
            request.Callback?.Invoke();
            return;
        }

        // Queued before the check below, so that a request that joins a running one also gets its
        // callback from Complete.
        waiting.Enqueue(request);
        if (request.OnlyIfRequired && requesting)
        {
            Log("want to skip BUT first request hasn't actually finished yet so waiting", request);
            return;
        }

        Logger.InfoCh("comms", "LoadAllSocialFriends_Command: Sending Request");
        // Set before dispatching, because Complete clears it: if the answer came during the
        // dispatch, setting it afterwards would leave it true with no request running.
        requesting = true;
        load.Dispatch(new(request.OnlyIfRequired, Complete));
    }

    void Log(string what, LoadAllSocialFriendsEvent request) => Logger.InfoCh("comms",
        $"LoadAllSocialFriends_Command: {what} evt.OnlyIfRequired:{request.OnlyIfRequired}"
        + $" _players.HasLoadedFriendsOnce:{players.HasLoadedFriendsOnce} requesting:{requesting}");

    /// <summary>
    /// Also runs after an answer with an error code. Callbacks get no result, so callers have to
    /// check HasLoadedFriendsOnce to know whether a list was ever loaded.
    /// </summary>
    void Complete()
    {
        Logger.InfoCh("comms", "LoadAllSocialFriends_Command: Request Complete");
        // Has to look at the queue before it is emptied. One round of loading serves all waiting
        // callers, even if several want more than the clides.
        if (waiting.Any(static request => !request.JustRetrieveClides)) LoadConnectedPlayers();
        // Cleared before the callbacks, so that an optional request made by one of them after a
        // failure is sent, instead of waiting for an answer that has already come.
        requesting = false;
        // If a callback makes another request, that request waits for the next answer.
        for (var left = waiting.Count; left > 0; left--) waiting.Dequeue().Callback?.Invoke();
    }

    void LoadConnectedPlayers()
    {
        List<SocialPlayer> connected = [];
        players.GetAllAnyConnectionPlayers(connected);
        foreach (var player in connected) loadPlayer.Dispatch(new(player));
    }
}

sealed class LoadAllSocialFriends_CommsCommand : SignalCommsCommand<LoadAllSocialFriendsCommsEvent, Friends_Req, Friends_Resp>
{
    [Inject] readonly SocialPlayers players = null!;
    [Inject] readonly SocialResponseErrorHandling errors = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly Signal<FacebookFriendsLoaded> facebookFriendsLoaded = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly FacebookHandler facebook = null!;
    [Inject(Optional = true)] readonly QuillSocialHYID? hyid = null;

    protected override RpcType RpcType => RpcType.Friends;

    public override void Execute(LoadAllSocialFriendsCommsEvent request)
    {
        if (request.OnlyIfRequired && players.HasLoadedFriendsOnce)
        {
            Logger.InfoCh("comms", "LoadAllSocialFriends_CommsCommand: skipping request as decided not necessary"
                + $" evt.OnlyIfRequired:{request.OnlyIfRequired} _players.HasLoadedFriendsOnce:{players.HasLoadedFriendsOnce}"
                + " finishedResponse:True");
            request.Callback?.Invoke();
            return;
        }

        Friends_Req asked = new(gameConfig.Root);
        if (featureFlags.FacebookEnabled && facebook is { IsLoggedIn: true, AuthToken: { Length: > 0 } token })
        {
            Logger.InfoCh("comms", "LoadAllSocialFriends_CommsCommand: Facebook Logged in tokenType:", facebook.AuthTokenType);
            asked.fbAccessToken = token;
            asked.fbAccessTokenType = facebook.AuthTokenType;
        }

        coroutineRunner.StartCoroutine(Load(asked, request.Callback));
    }

    IEnumerator Load(Friends_Req asked, Action? callback)
    {
        // Started before the server request so that both run at the same time. The callback waits
        // for the slower one; without an account service, the loop below ends at once.
        var others = hyid is null ? null : coroutineRunner.StartCoroutine(LoadHYIDFriends(hyid));
        yield return SendRequestAndWait(asked);
        while (others is { IsDone: false }) yield return null;
        callback?.Invoke();
    }

    IEnumerator LoadHYIDFriends(QuillSocialHYID accountService)
    {
        List<QuillSocialUser> friends = [];
        yield return accountService.GetFriends(friends, loadPictures: false);
        foreach (var clide in friends.Select(static friend => friend.clide))
        {
            if (string.IsNullOrEmpty(clide) || clide == players.User.Clide) continue;
            var player = players.GetOrCreatePlayer(clide);
            player.ConnectionType = SocialPlayerConnection.Linked;
            player.AreHarrowbyFriends = true;
        }
    }

    protected override void HandleResponse(Friends_Resp response)
    {
        Logger.InfoCh("comms", "LoadAllSocialFriends_CommsCommand.errorCode: " + response.errorCode);
        if (!SocialResponseErrorHandling.IsErrorCodeSuccessful(response.errorCode))
        {
            // The list doesn't count as loaded, so the next request tries again.
            errors.ShowErrorMessage(response.errorCode);
            return;
        }

        Logger.InfoCh("Social", "LoadAllSocialFriends_CommsCommand.friends count: " + response.friends.Length);
        // The order matters, since each list overwrites ConnectionType: a clide in both friends
        // and desiredFriends ends as UserRequested, and one that is also in facebookFriends ends
        // as Linked.
        foreach (var clide in response.friends) EnsureGameFriend(clide, SocialPlayerConnection.Linked);
        foreach (var clide in response.incomingFriends) EnsureGameFriend(clide, SocialPlayerConnection.TheyRequested);
        foreach (var clide in response.desiredFriends) EnsureGameFriend(clide, SocialPlayerConnection.UserRequested);
        foreach (var clide in response.facebookFriends)
        {
            var player = players.GetOrCreatePlayer(clide);
            player.ConnectionType = SocialPlayerConnection.Linked;
            player.AreFacebookFriends = true;
        }

        if (response.facebookFriends.Length > 0) facebookFriendsLoaded.Dispatch(new(response.facebookFriends.Length));
        // Set even if all lists are empty, so having no friends doesn't cause a new request each
        // time.
        players.HasLoadedFriendsOnce = true;
    }

    /// <summary>
    /// AreGameFriends is also set for friend requests that are still open, in either direction.
    /// ConnectionType tells these from linked friends.
    /// </summary>
    void EnsureGameFriend(string clide, SocialPlayerConnection connection)
    {
        var player = players.GetOrCreatePlayer(clide);
        player.ConnectionType = connection;
        player.AreGameFriends = true;
    }
}

/// <summary>Tells the player that a request about friends has failed, if the configuration enables such messages.</summary>
public sealed class SocialResponseErrorHandling(GameConfig gameConfig, Signal<ShowPopupWithButtonsEvent> popup)
{
    const string Text = "getfriendsresponse-error-";

    public static bool IsErrorCodeSuccessful(uint errorCode) => errorCode == 0;

    public void ShowErrorMessage(uint errorCode)
    {
        if (IsErrorCodeSuccessful(errorCode) || !gameConfig.Config.ShowGetFriendsResponseErrorPopup) return;
        // Code 7, for example, uses the text getfriendsresponse-error-7 if it exists, or else
        // getfriendsresponse-error-generic. Either can show the number, which is bound as
        // errorCode.
        popup.Dispatch(new()
        {
            PrefabAsset = gameConfig.UIConfig.Screens.PopupBoxScreen, TitleLoc = TamberLang.GetTranslator(Text + "title"),
            DescriptionLoc = TamberLang.GetTranslator(Lang.HasTran(Text + errorCode) ? Text + errorCode : Text + "generic")
                .Bind("errorCode", errorCode),
            ButtonALoc = TamberLang.GetTranslator(Text + "button"),
        });
    }
}
