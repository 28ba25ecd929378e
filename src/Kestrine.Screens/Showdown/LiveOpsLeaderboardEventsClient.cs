using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Kestrine.Game.Commands;
using Kestrine.Screens.Profile;

namespace Kestrine.Screens.Showdown;

/// <summary>Dispatched when a showdown's room has changed.</summary>
/// <param name="VisualChangedOnlyClide">Set when only the row of this player looks different; all stay in their places.</param>
public readonly record struct SongLeaderboardOutOfDateEvent(LiveOpsLeaderboardEvent Event, string? VisualChangedOnlyClide = null);

/// <summary>The rooms in which the player is, through all plays of a session.</summary>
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

    /// <summary>Lets the player choose the emote that others see beside their name.</summary>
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
            // Sent at once, since other players may be watching.
            comms?.FlushServicesAndComms();
            onChanged?.Invoke();
        });
    }));

    /// <param name="onGameJoined">Also called when there was no room to be had, but not when the player is already joining one.</param>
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
