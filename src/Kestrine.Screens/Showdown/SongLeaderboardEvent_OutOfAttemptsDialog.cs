using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Showdown;

/// <summary>Another attempt, for gems, as long as there is time for it.</summary>
public sealed class SongLeaderboardEvent_OutOfAttemptsDialog : UIDialog
{
    [Inject] readonly BuyingHelper buyingHelper = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] UIButtonText payWithGemBtn = null!;
    [Authored] UIButton[] closeBtns = [];
    [Authored] CurrencyTotalizerElement? currencyTotalizerElement = null;

    LiveOpsLeaderboardEvent evtGame = null!;
    Action? boughtCallback;

    [Inject]
    void Listen()
    {
        payWithGemBtn.AddListener(Pay);
        AddExits(closeBtns);
    }

    public void Setup(LiveOpsLeaderboardEvent game, Action boughtAction)
    {
        (evtGame, boughtCallback) = (game, boughtAction);
        payWithGemBtn.ShowPrice(game.BuyAttemptCost?.currency, game.BuyAttemptCost?.amount ?? 0);
        if (currencyTotalizerElement) currencyTotalizerElement.UpdateToLatestValues();
    }

    void Pay()
    {
        if (!CanClose() || !evtGame.InAnActiveLeaderboard || !evtGame.IsRoomOpenForPlays()
            || !buyingHelper.CanAffordOrShowDialog(evtGame.BuyAttemptCost)) return;
        morvicClient.Execute(new BuyAttemptForLeaderboardEvent_MorvicAudit(evtGame.Template.Root) { game = evtGame.Template });
        TryClose(boughtCallback);
    }

    /// <summary>From then on nobody begins a play.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && kestrineTime.Timestamp >= evtGame.LeaderboardWrapUpStartTime) Close();
    }
}
