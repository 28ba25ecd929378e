using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Kestrine.Game.Commands;
using Kestrine.Screens.Profile;

namespace Kestrine.Screens.Showdown;

/// <summary>Raised when a showdown's room has changed.</summary>
/// <param name="VisualChangedOnlyClide">
/// The account id of the only player whose row has changed. Null if several rows or the order of the players may have changed.
/// </param>
public readonly record struct SongLeaderboardOutOfDateEvent(LiveOpsLeaderboardEvent Event, string? VisualChangedOnlyClide = null);

/// <summary>Stores the data of the player's showdown rooms during the whole session, so that it is still there after a play.</summary>
public sealed class LiveOpsLeaderboardEventsClient
{
    [Inject] readonly DiContainer container = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Inject(Optional = true)] readonly CommsBootstrap? comms = null;

    readonly Dictionary<LiveOpsLeaderboardEvent, LiveOpsLeaderboardEventDataProvider> dataProvidersMap = [];

    [Inject]
    void Listen(Signal<ShowdownUserScoreChangedEvent> scoreChanged) =>
        scoreChanged.Add(change => GetDataProvider(change.Game).OnUserScoreChanged());

    [return: NotNullIfNotNull(nameof(evt))]
    public LiveOpsLeaderboardEventDataProvider? GetDataProvider(LiveOpsLeaderboardEvent? evt)
    {
        if (evt == null) return null;
        if (dataProvidersMap.TryGetValue(evt, out var known)) return known;
        LiveOpsLeaderboardEventDataProvider created = new(evt);
        container.Inject(created);
        return dataProvidersMap[evt] = created;
    }

    /// <summary>Lets the player choose the emote that others see next to their name.</summary>
    public void ShowEmoteSelection(LiveOpsLeaderboardEvent evt, Action? onChanged = null) =>
        coroutineRunner.StartCoroutine(screenManager.ShowDialog<EmojiSelectorDialog>(
            settings.selectEmoteDialog, DiSceneContext.Current!.Container.Resolve<VantorFactory>()!, dialog =>
    {
        dialog.Setup("", emoji =>
        {
            var room = GetDataProvider(evt);
            room.SetUserEmote(emoji);
            morvicClient.Execute(
                new SetStatusForLeaderboardEvent_MorvicAudit(evt.Template.Root) { game = evt.Template, status = room.GetUserStatus() });
            // The command is sent immediately, since other players may be watching.
            comms?.FlushServicesAndComms();
            onChanged?.Invoke();
        });
    }));

    /// <summary>Lets the player join a room, and compete there with <paramref name="beatmap"/>.</summary>
    /// <param name="onGameJoined">
    /// Called after the attempt, even if no room was found. Not called if the player is already joining a room.
    /// </param>
    public void JoinLeaderboard(LiveOpsLeaderboardEvent evt, BeatmapTemplate beatmap, Action? onGameJoined = null)
    {
        if (!evt.ClientOnly_TryingToJoinLeaderboard) coroutineRunner.StartCoroutine(Join(evt, beatmap, onGameJoined));
    }

    IEnumerator Join(LiveOpsLeaderboardEvent evt, BeatmapTemplate beatmap, Action? onGameJoined)
    {
        evt.ClientOnly_TryingToJoinLeaderboard = true;
        var dayEnd = evt.GetCurrentSegmentEndTime();

        try
        {
            JoinShowdown_MorvicRpcReq request = new(evt.Template.Root) { game = evt.Template, beatmap = beatmap };
            yield return morvicClient.RequestWithLock(eventBus, "SongLeaderboardEvent.JoinLeaderboard", request, answer =>
            {
                if (answer is JoinShowdown_MorvicRpcResp { data: { } room }) GetDataProvider(evt).OnShowdownDataLoaded(room);
            }, isDue: () => kestrineTime.RealServerTimeWithCheatOffsetNow() < dayEnd);
        }
        finally
        {
            evt.ClientOnly_TryingToJoinLeaderboard = false;
            onGameJoined?.Invoke();
            evt.DispatchStateChanged();
        }
    }
}
