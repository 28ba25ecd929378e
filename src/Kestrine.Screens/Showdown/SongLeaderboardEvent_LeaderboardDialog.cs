using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Leagues;

namespace Kestrine.Screens.Showdown;

public sealed class SongLeaderboardEvent_LeaderboardDialogState : TypedFlowMultiToggle<SongLeaderboardEvent_LeaderboardDialogState.State>
{
    public enum State { playable, wrapup, ended }
}

/// <summary>Shows the ranking of all players in a showdown's room.</summary>
public sealed class SongLeaderboardEvent_LeaderboardDialog : UIDialog
{
    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;
    [Inject] readonly LiveOpsLeaderboardEventsFrontEnd leaderboardEventsFrontEnd = null!;
    [Inject] readonly Signal<SongLeaderboardOutOfDateEvent> leaderboardChangedEvt = null!;

    [Authored] FixedListLeaderboardView? leaderboardView = null;
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] SongLeaderboardEvent_AttemptsLeftElement energyElement = null!;
    [Authored] SongLeaderboardEvent_TimeDisplay timeDisplay = null!;
    [Authored] UIButton emoteButton = null!, playButton = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] FlowMultiToggle state = null!;

    LiveOpsLeaderboardEventDataProvider dataProvider = null!;
    Action? closedCallback;
    bool leaderboardDirty;

    public LiveOpsLeaderboardEvent Event { get; private set; } = null!;

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        emoteButton.AddListener(() => leaderboardEvents.ShowEmoteSelection(Event));
        playButton.AddListener(() =>
        {
            if (!CanClose()) return;
            leaderboardEventsFrontEnd.PlayEventOrShowEnergyPopup(Event, energyElement);
            Close();
        });
        leaderboardChangedEvt.Add(OnLeaderboardChanged, this);
    }

    public void Setup(LiveOpsLeaderboardEvent evt, Action? closedCallback)
    {
        Event = evt;
        this.closedCallback = closedCallback;
        dataProvider = leaderboardEvents.GetDataProvider(evt);
        if (evt.LeaderboardBeatmap is { } beatmap) songInfoElement.Setup(beatmap);
        UpdateLeaderBoardView();
        energyElement.Object.Active = !evt.CurrentLeaderboardEnded;
        energyElement.Set(evt, playAnimation: false);
        timeDisplay.UpdateTime(evt);
        UpdatePlayableState();
    }

    public void UpdateLeaderBoardView()
    {
        if (!leaderboardView) return;
        dataProvider.LoadPlayersDataIfRequired(() =>
        {
            if (!this) return;
            leaderboardView.Setup(dataProvider.GetLatestLeaderboardSynced());
            // If the dialog is already open, the player may have scrolled to somebody else.
            if (State != ScreenState.Active) leaderboardView.MoveToPlayer();
        });
    }

    public void UpdatePlayableState()
    {
        state[nameof(SongLeaderboardEvent_LeaderboardDialogState.State.playable)] = Event.CanPlayMore();
        state[nameof(SongLeaderboardEvent_LeaderboardDialogState.State.wrapup)] = !Event.IsRoomOpenForPlays();
        state[nameof(SongLeaderboardEvent_LeaderboardDialogState.State.ended)] =
            Event.CurrentLeaderboardEnded || Event.CanEndLeaderboardNow();
    }

    void OnLeaderboardChanged(SongLeaderboardOutOfDateEvent change)
    {
        if (change.Event != Event || State == ScreenState.Inactive) return;
        if (!leaderboardView || string.IsNullOrEmpty(change.VisualChangedOnlyClide)) leaderboardDirty = true;
        else
            foreach (var row in leaderboardView.ActiveElements)
                if (row.SocialPlayer?.Clide == change.VisualChangedOnlyClide) row.Refresh();
    }

    protected override void OnUpdate()
    {
        if (State != ScreenState.Active) return;
        dataProvider.UpdateBotSimulation();
        UpdatePlayableState();
        if (!leaderboardDirty) return;
        UpdateLeaderBoardView();
        // Reset last: the update may load players, which sets the flag again.
        leaderboardDirty = false;
    }

    public override void Close(Action? onComplete = null)
    {
        var closed = closedCallback;
        closedCallback = null;
        closed?.Invoke();
        base.Close(onComplete);
    }
}
