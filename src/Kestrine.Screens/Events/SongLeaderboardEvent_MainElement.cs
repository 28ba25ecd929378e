/*
 * Runs the panel of a timed contest, from choosing a song to collecting prizes. CurrentState is
 * worked out from the event and the clock on each read, and Refresh draws either the fan of songs
 * or the board of rivals from it. OnUpdate repeats this every few seconds and asks the server to
 * close a room that can end. Join and EndRoom wait for an answer before they refresh, while Buy
 * refreshes at once. Answers may come after the panel is gone, so they go through RefreshIfThere.
 */
using Kestrine.Game.Commands;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;
using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Events;

/// <summary>
/// A showdown: the player joins with one of the day's songs, has a few plays in an hour, and sees how they stand among their rivals. Their
/// place brings tickets, and each ticket a prize.
/// </summary>
public sealed class SongLeaderboardEvent_MainElement : EventElement
{
    enum State { NotJoined, Joined, PlayedAll, Ended }

    /// <summary>Rivals go on playing while the player looks.</summary>
    const double RefreshSeconds = 3;
    /// <summary>A play that begins later finds the room closed.</summary>
    const double SecondsToGetIntoPlay = -30;

    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly ShowdownRoom room = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] SongFan songs = null!;
    [Authored] UIButtonText joinButton = null!, buyButton = null!;
    [Authored] UIButton playButton = null!, prizeButton = null!;
    [Authored] TamberText attemptsLeft = null!, resultText = null!, ticketCount = null!;
    [Authored] SceneObject notJoined = null!, board = null!;
    [Authored] ShowdownRowElement[] rows = [];

    double nextRefresh;
    /// <summary>
    /// The segment that Refresh drew last. OnUpdate compares it with the current one to notice that
    /// other songs are on offer.
    /// </summary>
    int shownSegment;

    LiveOpsLeaderboardEvent Event => (LiveOpsLeaderboardEvent)BaseEvent;
    BeatmapTemplate? Song => CurrentState == State.NotJoined ? songs.Chosen : Event.LeaderboardBeatmap;
    /// <summary>
    /// Outside an active room, the player may join if their last room belongs to another segment
    /// and the event is still on. After a room in segment 2, the state is Ended until segment 3
    /// begins, and then NotJoined.
    /// </summary>
    State CurrentState => Event switch
    {
        { InAnActiveLeaderboard: true } => Event.CanPlayMoreWithTimeLenientTest(SecondsToGetIntoPlay) ? State.Joined : State.PlayedAll,
        _ => Event.LeaderboardSegmentIndex != Event.GetSegmentIndexNow() && kestrineTime.Timestamp < Event.EventEndTime ? State.NotJoined : State.Ended,
    };

    [Inject]
    void Listen()
    {
        songs.ChosenChanged += () =>
        {
            ShowPrice();
            HandleAudioFocusStart();
        };
        joinButton.AddListener(Join);
        buyButton.AddListener(Buy);
        playButton.AddListener(() =>
        {
            // The button can be up to one refresh interval out of date, so the state is checked
            // again at the tap.
            if (CurrentState == State.Joined) liveOpsEventsFrontEnd.StartRhythmGameForEvent(Event, Event.LeaderboardBeatmap!, fromHomeScreen: false);
        });
        prizeButton.AddListener(OpenPrize);
    }

    public override void Setup(UIScreen eventScreen)
    {
        base.Setup(eventScreen);
        Refresh();
    }

    public override void SetupForAnimateIn(ParallelChainStep parentAnimationChain, MotionChainStep animateXpElementIn, MotionChainStep animateXpElementOut) => Refresh();

    public override void HandleAudioFocusStart()
    {
        if (Song?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public void Refresh()
    {
        var state = CurrentState;
        shownSegment = Event.GetSegmentIndexNow();
        notJoined.Active = state == State.NotJoined;
        board.Active = state != State.NotJoined;
        if (state == State.NotJoined)
        {
            songs.Setup(Event.GetSegmentNow()!.beatmaps.Where(set => userBeatmaps.IsOwned(set.beatmap) || Event.CanBuySong(set)).Select(static set => set.beatmap!));
            // Filling the fan doesn't raise ChosenChanged, so the buttons are brought up to date
            // here.
            ShowPrice();
        }
        else ShowBoard(state);
        SetEndTimeDisplay(Event.InAnActiveLeaderboard ? Event.LeaderboardEndTime : Event.GetCurrentSegmentEndTime());
        ShowTickets();
        nextRefresh = Time.Now + RefreshSeconds;
    }

    void ShowPrice()
    {
        var owned = userBeatmaps.IsOwned(songs.Chosen);
        joinButton.Object.Active = owned;
        buyButton.Object.Active = !owned && songs.Chosen != null;
        // An owned song needs no price. Without a set for the chosen song in this segment, there
        // is none to show.
        if (owned || Event.GetBeatmapSetInCurrentSegment(songs.Chosen) is not { } set) return;
        var price = Event.GetBuySongCost(set);
        buyButton.ShowCurrencyIcon(price > 0);
        if (price == 0) buyButton.SetLoc("currency-free");
        else
        {
            buyButton.SetLoc(price);
            buyButton.SetCurrency(Event.BuySongCurrency);
        }
    }

    /// <summary>The player between their nearest rivals.</summary>
    void ShowBoard(State state)
    {
        var all = room.GetRows(Event);
        // Puts the player in the middle row where possible. With 5 rows and 20 entries, index 10
        // gives a first entry of 8, index 0 gives 0, and index 19 gives 15 so that the last rows
        // stay filled. A player who isn't found (-1) also gives 0.
        var first = Math.Clamp(all.FindIndex(static row => row.IsUser) - rows.Length / 2, 0, Math.Max(0, all.Count - rows.Length));
        for (var i = 0; i < rows.Length; i++)
        {
            // With fewer entries than rows, the spare rows are hidden.
            rows[i].Object.Active = first + i < all.Count;
            if (first + i < all.Count) rows[i].Setup(all[first + i]);
        }
        playButton.Object.Active = attemptsLeft.Object.Active = state == State.Joined;
        // The number of the next play: with 3 given and 2 left, this is 3 - 2 + 1 = 2.
        attemptsLeft.SetLoc(TamberLang.GetTranslator("event-play-count").Bind("count", Event.NumAttemptsGiven - Event.NumAttemptsLeft + 1).Bind("total", Event.NumAttemptsGiven));
        resultText.Object.Active = state != State.Joined;
        // Tickets depend on the final position, so they are only named once the room has ended. A
        // best score of 0 brings none, whatever the position.
        if (state == State.PlayedAll) resultText.SetLoc("event-showdown-waiting");
        else resultText.SetLoc(TamberLang.GetTranslator("event-showdown-tickets").Bind("amount", Event.BestScoreInt > 0 ? Event.GetTicketRewardCountForPosition(Event.LeaderboardEndedPosition) : 0));
    }

    void ShowTickets()
    {
        // Only whole prizes count: 7 tickets at 3 per pull make 2. The lower bound of 1 prevents a
        // division by zero.
        var prizes = Event.GachaClaimTicketsLeft / Math.Max(1, Event.TicketsRequiredPerPull);
        prizeButton.Object.Active = prizes > 0;
        ticketCount.SetLoc(Event.GachaClaimTicketsLeft);
    }

    protected override void OnUpdate()
    {
        if (Time.Now < nextRefresh) return;
        // Set before the work below, so that a room that can't be ended yet is tried again after
        // the interval and not on every frame.
        nextRefresh = Time.Now + RefreshSeconds;
        if (Event.CanEndLeaderboardNow()) EndRoom();
        // What the player chooses from stays as they left it, until other songs have their day.
        else if (CurrentState != State.NotJoined || !notJoined.Active || shownSegment != Event.GetSegmentIndexNow()) Refresh();
    }

    void Join()
    {
        // Since the last refresh, the segment may have changed or a request may have been sent, so
        // everything is checked again before joining.
        if (morvicClient.WaitingForRpcResult || CurrentState != State.NotJoined || songs.Chosen is not { } song || !Event.IsBeatmapInSegmentNow(song)) return;
        morvicClient.Request(new JoinShowdown_MorvicRpcReq(Event.Template.Root) { game = Event.Template, beatmap = song }, _ => RefreshIfThere());
    }

    void Buy()
    {
        if (songs.Chosen is not { } song || userBeatmaps.IsOwned(song) || Event.GetBeatmapSetInCurrentSegment(song) is not { } set) return;
        // Without a currency, the check of the player's balance is skipped.
        if (Event.BuySongCurrency is { } currency && !buyingHelper.CanAffordOrShowDialog(currency, Event.GetBuySongCost(set))) return;
        morvicClient.Execute(new BuySongForLeaderboardEvent_MorvicAudit(song.Root) { beatmap = song });
        // The fan keeps the bought song in front as long as it is on offer, so the join button can
        // take the place of the buy button.
        Refresh();
    }

    void EndRoom()
    {
        if (morvicClient.WaitingForRpcResult) return;
        // Filled by the capturing callback and read by the final one. It stays null if no
        // transaction was captured.
        Transaction? tickets = null;
        morvicClient.RequestAndCaptureEvents<Transaction>(new EndShowdown_MorvicRpcReq(Event.Template.Root) { game = Event.Template }, won => tickets = won, _ =>
        {
            // The panel itself says how many there are.
            rewardHelper.SendAllTransactionStepsSeenAudit(tickets);
            RefreshIfThere();
        });
    }

    void OpenPrize() => screenManager.RequestScreen<SongLeaderboardEvent_ClaimRewardsDialog>(dialog =>
    {
        // The dialog arrives later, and by then it may be missing or this panel may be gone.
        if (!dialog || !this) return;
        dialog.Setup(Event, forceClaimAll: false, RefreshIfThere);
        dialog.Enter();
    });

    void RefreshIfThere()
    {
        if (this) Refresh();
    }
}
