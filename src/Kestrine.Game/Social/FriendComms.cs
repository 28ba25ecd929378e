/*
 * Turns signals about friends, player searches and names into requests to the server. In the
 * command classes, Execute receives the signal and sends the request, and HandleResponse gets the
 * answer; what the answer needs from the signal is kept in a field between the two. Friends'
 * states change in Execute already, before the request is sent. NameUidSync isn't a command: it
 * listens for name changes itself and calls the game service.
 */
using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Game.Social;

// Commands about friends. If the result is certain, screens show it before the server has answered.

sealed class AddFriend_Command : SignalCommsCommand<AddFriendEvent, AddFriend_Req, AddFriend_Resp>
{
    [Inject] readonly Signal<SocialConnectionListChanged> listChanged = null!;

    SocialPlayer friend = null!;

    protected override RpcType RpcType => RpcType.AddFriend;

    public override void Execute(AddFriendEvent request)
    {
        friend = request.FriendToAdd;
        // If the other player has already asked, both agree and the link is complete. So
        // TheyRequested becomes Linked, NoConnection becomes UserRequested, and Linked stays.
        if (friend.ConnectionType != SocialPlayerConnection.Linked)
            friend.ConnectionType = friend.ConnectionType == SocialPlayerConnection.TheyRequested
                ? SocialPlayerConnection.Linked : SocialPlayerConnection.UserRequested;
        listChanged.Dispatch(default);
        SendRequest(new(gameConfig.Root) { clide = friend.Clide, socialSource = request.SocialSource });
    }

    protected override void HandleResponse(AddFriend_Resp response)
    {
        // Any other result leaves the state that Execute has set. NowFriends makes a difference
        // where that was UserRequested.
        if (response.result != AddFriendResult.NowFriends) return;
        friend.ConnectionType = SocialPlayerConnection.Linked;
        friend.DispatchChanged();
    }
}

sealed class RemoveFriend_Command : SignalCommsCommand<RemoveFriendEvent, RemoveFriend_Req, RemoveFriend_Resp>
{
    [Inject] readonly Signal<SocialConnectionListChanged> listChanged = null!;

    protected override RpcType RpcType => RpcType.RemoveFriend;

    public override void Execute(RemoveFriendEvent request)
    {
        // Set before the signal, so that its listeners already see the friend as removed.
        request.FriendToRemove.ConnectionType = SocialPlayerConnection.NoConnection;
        listChanged.Dispatch(default);
        SendRequest(new(gameConfig.Root) { clide = request.FriendToRemove.Clide });
    }

    protected override void HandleResponse(RemoveFriend_Resp response) { }
}

sealed class NudgeFriend_Command : SignalCommsCommand<NudgeFriendEvent, Nudge_Req, Nudge_Resp>
{
    [Inject] readonly Signal<FriendNudgeSent> sent = null!;

    protected override RpcType RpcType => RpcType.Nudge;

    public override void Execute(NudgeFriendEvent request)
    {
        SendRequest(new(gameConfig.Root)
        {
            clide = request.Target.Clide, beatmap = request.Beatmap, beatmapVersion = request.Beatmap.GetVersion(),
            score = request.ScoreToBeat, emoji = request.Emote,
        });
        // Follows the request directly, so it doesn't mean that the server has accepted the nudge.
        sent.Dispatch(new(request.Target));
    }

    protected override void HandleResponse(Nudge_Resp response) { }
}

sealed class FriendShare_Command : SignalCommsCommand<FriendShareEvent, Share_Req, Share_Resp>
{
    [Inject] readonly Signal<FriendScoreShareSent> sent = null!;

    protected override RpcType RpcType => RpcType.Share;

    public override void Execute(FriendShareEvent request)
    {
        SendRequest(new(gameConfig.Root) { beatmap = request.Beatmap, score = request.Score });
        sent.Dispatch(default);
    }

    protected override void HandleResponse(Share_Resp response) { }
}

sealed class SearchPlayersByName_Command : SignalCommsCommand<SearchPlayersByNameEvent, SearchPlayersByName_Req, SearchPlayersByName_Resp>
{
    [Inject] readonly SocialPlayers players = null!;
    [Inject] readonly Signal<SearchPlayersByNameResultsEvent> results = null!;

    /// <summary>
    /// Kept for HandleResponse, as the results carry the searched name and may go to the search's
    /// own callback.
    /// </summary>
    SearchPlayersByNameEvent search;

    protected override RpcType RpcType => RpcType.SearchPlayersByName;

    public override void Execute(SearchPlayersByNameEvent request)
    {
        search = request;
        Logger.InfoCh("comms", "SearchPlayersByName_Req.name: " + search.name);
        SendRequest(new(gameConfig.Root) { name = search.name });
    }

    protected override void HandleResponse(SearchPlayersByName_Resp response)
    {
        Logger.InfoCh("comms", $"SearchPlayersByName_Resp name: {search.name} resp.players.Length: {response.players.Length}"
            + $", isError = {response.isError}");
        // Each player found is updated or created in SocialPlayers. An answer with isError is
        // passed on as well, so the receiver has to check for it.
        SearchPlayersByNameResultsEvent found = new(
            search.name, [.. response.players.Select(players.UpdateOrCreatePlayer)], response.isError);
        // A custom callback takes the signal's place, so listeners of the signal don't hear of
        // such a search.
        if (search.CustomCallback is { } callback) callback(found);
        else results.Dispatch(found);
    }
}

sealed class GetMusicKitExtensionCodeAuthentication_Command
    : SignalCommsCommand<GetMusicKitExtensionCodeAuthenticationEvent, GetMusicKitAuthentication_Req, GetMusicKitAuthentication_Resp>
{
    Action<GetMusicKitAuthentication_Resp>? callback;

    protected override RpcType RpcType => RpcType.GetMusicKitAuthentication;

    public override void Execute(GetMusicKitExtensionCodeAuthenticationEvent request)
    {
        callback = request.ResultCallback;
        SendRequest(new(gameConfig.Root));
    }

    protected override void HandleResponse(GetMusicKitAuthentication_Resp response) => callback?.Invoke(response);
}

/// <summary>Requests the number that distinguishes a player's new name from equal names of other players.</summary>
public sealed class NameUidSync(
    IReadOnlyGameService gameService, MorvicGameClient client, UserBasicInfo basicInfo, GameConfig gameConfig, FeatureFlags featureFlags,
    ICoroutineRunner coroutineRunner, Signal<NameChangedEvent> nameChanged, Signal<BasicProfileInfoChangedEvent> profileChanged)
{
    [Inject]
    void Listen() => nameChanged.Add(_ => coroutineRunner.StartCoroutine(Ask()));

    /// <summary>Requests the name's uid again if the last session ended before the server had answered.</summary>
    public void CheckIfNameUidNeedsSync()
    {
        // Ask clears nameUidNeedsSync only when an answer arrives, so a request without one is
        // repeated at a later check.
        if (!featureFlags.CheckIfNameUidNeedsSync || !basicInfo.RootTO.nameUidNeedsSync) return;
        // Reaches Ask through the subscription made in Listen, which must have run before. Other
        // listeners of nameChanged hear it too, although the name is the same.
        nameChanged.Dispatch(new(basicInfo.Name));
        Logger.WarnCh("Profile", "Name uid synced on session start.");
    }

    IEnumerator Ask()
    {
        // Puts the request off by a frame, so that the other listeners of nameChanged can run
        // first.
        yield return null;
        client.RpcExecuter?.Executed.Dispatch();
        gameService.Execute<GetNameUid_Resp>(RpcType.GetNameUid, new GetNameUid_Req(gameConfig.Root), answer =>
        {
            // Both fields change before the save, so that a cleared flag isn't stored with the old
            // uid. The signal comes last, so that its listeners read the new one.
            basicInfo.RootTO.nameUidNeedsSync = false;
            basicInfo.RootTO.nameUid = answer.nameUid;
            client.ForceSave();
            profileChanged.Dispatch(default);
        });
    }
}
