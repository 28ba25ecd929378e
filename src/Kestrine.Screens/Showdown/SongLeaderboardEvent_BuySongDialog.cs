using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Showdown;

public sealed class SongLeaderboardEvent_BuySongDialogState : TypedFlowMultiToggle<SongLeaderboardEvent_BuySongDialogState.State>
{
    public enum State { freeForFtue, hasDiscount }
}

/// <summary>Shows the price of a song in a showdown, and the discount.</summary>
public sealed class SongLeaderboardEvent_BuySongDialog : UIDialog
{
    const string PercentOffLoc = "songleaderboard-percentoff";

    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;
    [Inject] readonly UserBeatmaps beatmaps = null!;

    [Authored] SongInfoElement? songElement = null;
    [Authored] CostElement? buyCost = null, fullPriceBuySongCost = null;
    [Authored] TamberText? buyOffPercentTxt = null;
    /// <summary>The id of the text for a free song.</summary>
    [Authored] string freeLoc = PercentOffLoc;
    /// <summary>The id of the text for a free song if other songs are free, too. The player gets only one of them for free.</summary>
    [Authored] string freeChoiceLoc = PercentOffLoc;
    /// <summary>Buys the song. The button's label, if it has one, shows the price.</summary>
    [Authored] UIButton buySongBtn = null!;
    [Authored] UIButton[] closeBtns = [];
    [Authored] FlowMultiToggle? state = null;

    Action? buyCallback;

    [Inject]
    void Listen()
    {
        buySongBtn.AddListener(Buy);
        AddExits(closeBtns);
    }

    /// <summary>
    /// Closes the dialog and buys the song immediately. If the purchase waited until the dialog has closed, the screen below would be
    /// visible for a moment before the next dialog opens.
    /// </summary>
    void Buy()
    {
        if (!CanClose()) return;
        Close();
        buyCallback?.Invoke();
    }

    public void Setup(LiveOpsLeaderboardEvent game, LiveOpsLeaderboardEventBeatmapSet beatmapSet, Action callback)
    {
        buyCallback = callback;
        if (songElement) songElement.Setup(beatmapSet.beatmap!);
        DrawCost(game, beatmapSet);
    }

    void DrawCost(LiveOpsLeaderboardEvent game, LiveOpsLeaderboardEventBeatmapSet set)
    {
        var cost = game.GetBuySongCost(set);
        var full = settings.defaultSongCost?.amount ?? 0;
        var isFree = cost < 1;
        var isGift = isFree && set.buyCost > 0;
        var isDiscounted = !isFree && cost < full;

        PriceDisplay.Show(buySongBtn, buyCost, game.BuySongCurrency, cost);
        if (isDiscounted && fullPriceBuySongCost) fullPriceBuySongCost.Initialise(settings.defaultSongCost!.currency, full);
        GameObjectUtils.SetActiveIfExists(fullPriceBuySongCost, isDiscounted);
        GameObjectUtils.SetActiveIfExists(buyOffPercentTxt, isFree || isDiscounted);

        if ((isFree || isDiscounted) && buyOffPercentTxt)
        {
            var (percent, multiplier) = isFree ? (100, 100) : CalculateDiscount(cost, full);
            var loc = isGift && HasAnotherToChoose(game, set) ? freeChoiceLoc
                : isFree ? freeLoc
                : PercentOffLoc;
            buyOffPercentTxt.SetLoc(
                TamberLang.GetTranslator(loc).Bind("percent", percent).Bind("multiplier", (float)multiplier, 1, 0));
        }

        if (!state) return;
        state[nameof(SongLeaderboardEvent_BuySongDialogState.State.freeForFtue)] = isGift;
        state[nameof(SongLeaderboardEvent_BuySongDialogState.State.hasDiscount)] = isDiscounted;
    }

    bool HasAnotherToChoose(LiveOpsLeaderboardEvent game, LiveOpsLeaderboardEventBeatmapSet set) =>
        game.GetSegmentNow()?.beatmaps.Any(other => other != set && !beatmaps.IsOwned(other.beatmap) && game.CanBuySong(other)) == true;

    /// <summary>Calculates how much cheaper a song is than usual.</summary>
    /// <returns>The discount in percent, and the factor by which the usual price is higher.</returns>
    public static (int Percent, double Multiplier) CalculateDiscount(int cost, int full) =>
        (100 - (int)Math.Round(cost * 100.0 / full), Math.Round(full * 10.0 / cost) / 10);
}
