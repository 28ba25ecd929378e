using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Shop;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>Finds the times at which something ends that the player may be looking at.</summary>
static class Deadlines
{
    public static IEnumerable<DateTime> Find()
    {
        yield return SeededGame.Session<KestrineTime>().Timestamp.Date.AddDays(1);
        yield return SeededGame.Session<UserSeasons>().ActiveSeasonEndTime;
        foreach (var running in SeededGame.Session<UserLiveOpsEvents>().ActiveEvents)
        {
            yield return running.EventEndTime;
            yield return running.CanEndFromTime;
            if (running is not LiveOpsLeaderboardEvent { InAnActiveLeaderboard: true } showdown) continue;
            yield return showdown.LeaderboardWrapUpStartTime;
            yield return showdown.LeaderboardEndTime;
        }
        foreach (var slot in SeededGame.Session<CampaignGachaBoxesSystem>().GetActiveSlots())
            if (slot.countingDown) yield return slot.countingDownEndTime;
        List<IShopItem> offers = [.. SeededGame.Session<ShopSystem>().GetCurrentShopItems()];
        SeededGame.Session<ShopSubSystems>().PopulateShopItemsInto(offers);
        foreach (var offer in offers)
            if (offer.ExpiryTime is { } end) yield return end;
    }
}
