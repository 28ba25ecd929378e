/*
 * Hands a simulated player random currencies, boxes and event tickets by executing cheat commands
 * through the session's client. GiveAtStart must subscribe before the session appears, because
 * SessionBegan is raised once per session. Amounts come from the caller's Random, which also
 * drives the player's moves, so adding or reordering a draw changes the rest of a seed's run.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Showdown;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>Gives the player money, boxes and tickets at random, since only players who own something can lose it.</summary>
static class RandomPossessions
{
    /// <summary>Gives new possessions each time that a session begins.</summary>
    public static void GiveAtStart(SeededGame game, Random chance) => game.SessionBegan += _ => Give(chance);

    static void Give(Random chance)
    {
        var common = Config.GameConfig.CommonCurrencies;
        Give(common.HardCurrency, chance.Next(600));
        Give(common.SoftCurrency, chance.Next(600));
        // After a change of language, the counters may already be visible, so they are updated.
        foreach (var bar in SceneObject.FindAll<CurrencyHUD>())
            bar.UpdateCurrenciesToLastSeenValue([common.HardCurrency!, common.SoftCurrency!]);
        // A slot that is counting down is skipped without a draw; others are filled two times in
        // three. The index runs from 0 to 4, so the config needs at least five templates.
        foreach (var (place, slot) in SeededGame.Session<CampaignGachaBoxesSystem>().GetActiveSlots().Index())
            if (!slot.countingDown && chance.Next(3) > 0)
                Cheat(CheatType.ForceGachaBox, (int)Config.GameConfig.GachaBoxTemplates[chance.Next(5)].id, place);
        if (SeededGame.Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsLeaderboardEvent>() is not { } showdown
            || showdown.CanEndEventNow()) return;
        Give(showdown.TicketCurrency, chance.Next(4));
        if (showdown.LeaderboardSegmentIndex == showdown.GetSegmentIndexNow()
            || showdown.GetSongsToJoinWith().FirstOrDefault(showdown.IsBeatmapInSegmentNow) is not { } song) return;
        if (!SeededGame.Session<UserBeatmaps>().IsOwned(song)) Cheat(CheatType.UnlockSong, 0, song.id);
        SeededGame.Session<LiveOpsLeaderboardEventsClient>().JoinLeaderboard(showdown, song, static () => { });
    }

    public static void Give(CurrencyDefinition? currency, int amount) => Cheat(CheatType.Currency, amount, currency!.id);

    /// <summary>
    /// The numbers depend on the cheat: amount and currency id, template id and slot index, or 0
    /// and song id.
    /// </summary>
    static void Cheat(CheatType cheat, int amount, long row)
    {
        // Debug mode is on only around this command, so the player's own actions run without it.
        MorvicEnvironment.IsDebug = true;
        SeededGame.Session<IMorvicClient>().Execute(
            new Cheat_MorvicAudit(Config.Root) { cheat = cheat, value1 = amount, longvalue1 = row });
        MorvicEnvironment.IsDebug = false;
    }
}
