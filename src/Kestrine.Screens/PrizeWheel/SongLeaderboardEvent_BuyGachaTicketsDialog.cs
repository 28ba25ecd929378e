namespace Kestrine.Screens.PrizeWheel;

/// <summary>Sells tickets for one or several spins.</summary>
public sealed class SongLeaderboardEvent_BuyGachaTicketsDialog : UIDialog
{
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;

    [Authored] SongLeaderboardEvent_BuyGachaTicketItem[] items = [];
    [Authored] UIButton[] closeBtns = [];
    [Authored] TamberText? ticketCount = null;
    [Authored] TamberText? ownedText = null, costText = null;
    [Authored] string ownedLang = "leaderboard-buygacha-tickets-owned", costLang = "leaderboard-buygacha-tickets-cost";

    LiveOpsLeaderboardEvent showdown = null!;

    [Inject]
    void Listen() => AddExits(closeBtns);

    /// <param name="onSelectedCallback">
    /// Called with the selected offer, to buy it. The dialog stays open until the caller closes it.
    /// </param>
    public void Setup(LiveOpsLeaderboardEvent game, Action<CountAndPrice> onSelectedCallback)
    {
        showdown = game;
        if (ticketCount) ticketCount.SetLoc(game.GachaClaimTicketsLeft);
        if (ownedText) ownedText.SetLoc(TamberLang.GetTranslator(ownedLang).Bind("count", game.GachaClaimTicketsLeft));
        if (costText) costText.SetLoc(TamberLang.GetTranslator(costLang).Bind("count", game.TicketsRequiredPerPull));
        for (var i = 0; i < items.Length; i++)
        {
            items[i].Object.Active = i < settings.buySpinCountAndCosts.Length;
            if (i < settings.buySpinCountAndCosts.Length) items[i].Setup(game, settings.buySpinCountAndCosts[i], onSelectedCallback);
        }
    }

    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && showdown.CanEndEventNow()) Close();
    }
}

/// <summary>Offers a number of spins. The player pays only for the tickets that they don't have yet.</summary>
public sealed class SongLeaderboardEvent_BuyGachaTicketItem : UIElement
{
    [Authored] TamberText pullCountTxt = null!, ticketCount = null!;
    /// <summary>
    /// The badge behind the ticket count. It is hidden if there are as many tickets as spins, since it would say nothing new.
    /// </summary>
    [Authored] SceneObject? ticketCountSign = null;
    [Authored] UIButton button = null!;
    /// <summary>The price, for templates whose button doesn't show it.</summary>
    [Authored] TamberText? gemCost = null;
    /// <summary>Ids of texts with the placeholder "count". If an id is empty, only the number is shown.</summary>
    [Authored] string pullCountLangId = "wheel-spins", ticketCountLangId = "";

    Action? btnCallback;

    [Inject]
    void Listen() => button.AddListener(() => btnCallback?.Invoke());

    public void Setup(LiveOpsLeaderboardEvent game, CountAndPrice countAndPrice, Action<CountAndPrice> callback)
    {
        btnCallback = () => callback(countAndPrice);
        game.CalculateBuyTicketAmounts(countAndPrice, out var tickets, out var gems);
        ShowCount(pullCountTxt, pullCountLangId, countAndPrice.count);
        ShowCount(ticketCount, ticketCountLangId, tickets);
        GameObjectUtils.SetActiveIfExists(ticketCountSign, tickets != countAndPrice.count);
        UIUtils.TrySetLoc(gemCost, gems);
        if (button is UIButtonText labelled) labelled.ShowPrice(game.CurrencyUsedToBuyTickets, gems);
    }

    static void ShowCount(TamberText label, string sentence, int count)
    {
        if (sentence == "") label.SetLoc(count);
        else label.SetLoc(TamberLang.GetTranslator(sentence).Bind("count", count));
    }
}
