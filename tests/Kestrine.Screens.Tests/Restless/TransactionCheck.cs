/*
 * Keeps a ledger of expected currency amounts, owned songs and box countdowns, and complains when
 * the running session differs from it. The constructor subscribes to SeededGame: a new session
 * first settles the old ledger, then starts to collect its transactions in `latest`, which is
 * checked and emptied after each frame. Check adds the collected steps to the ledger, compares it
 * with the session and lets Count replace it with the real state. CheckCountdowns works apart from
 * the transactions.
 */
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Songs;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>Compares what each transaction took and gave with what the player has after it.</summary>
sealed class TransactionCheck
{
    readonly Action<string> complain;
    readonly List<Transaction> latest = [];
    /// <summary>
    /// Count sets the keys, and Check ignores currencies that aren't among them. It is empty before
    /// the first session, so the first Check compares nothing.
    /// </summary>
    readonly Dictionary<CurrencyDefinition, int> money = [];
    readonly HashSet<BeatmapTemplate> songs = [];
    readonly Dictionary<CampaignGachaBoxSlotTO, DateTime> countdowns = [];

    public TransactionCheck(SeededGame game)
    {
        complain = game.Complaints.Add;
        game.SessionBegan += session =>
        {
            // The new session must still have everything that the player got in the last one.
            Check();
            // Check has already counted these. Left in the list, they would be added to the ledger
            // a second time.
            latest.Clear();
            session.Resolve<Signal<Transaction>>()!.Add(latest.Add);
            // The only payment that isn't part of a transaction.
            session.Resolve<Signal<TotaliserEventExtraPointsEvent>>()!.Add(extra =>
            {
                if (!extra.FromAd)
                    money[Config.GameConfig.CommonCurrencies.HardCurrency!] -=
                        Config.GameConfig.LiveOpsTotaliserEventSettings.gemPointsBoostCost;
            });
            // Countdowns that already run when the session begins are noted as known, so
            // CheckCountdowns doesn't measure them.
            countdowns.Clear();
            foreach (var slot in CountingDown) countdowns[slot] = slot.countingDownStartTime;
        };
        game.FramePassed += () =>
        {
            if (!SeededGame.HasSession) return;
            // A change outside a transaction is therefore noticed only at the next transaction or
            // restart.
            if (latest.Count > 0) Check();
            CheckCountdowns();
            latest.Clear();
        };
    }

    static IEnumerable<CurrencyDefinition> Money =>
        [Config.GameConfig.CommonCurrencies.SoftCurrency!, Config.GameConfig.CommonCurrencies.HardCurrency!];

    static IEnumerable<CampaignGachaBoxSlotTO> CountingDown =>
        SeededGame.Session<CampaignGachaBoxesSystem>().GetActiveSlots().Where(static slot => slot.countingDown);

    /// <summary>
    /// Starting again from the real state reports a difference once instead of after each later
    /// transaction.
    /// </summary>
    void Count()
    {
        foreach (var currency in Money) money[currency] = SeededGame.Session<UserCurrencies>().GetActualValue(currency);
        songs.Clear();
        foreach (var song in SeededGame.Session<UserBeatmaps>().Songs) songs.Add(song.template!);
    }

    void Check()
    {
        foreach (var transaction in latest)
        {
            foreach (var step in transaction.RawSteps.OfType<CurrencyTransactionStep>())
                if (step.Currency is { } currency && money.ContainsKey(currency)) money[currency] += step.AmountGained;
            // Add returns false for a song that is already in the ledger, also if an earlier
            // transaction of the same frame gave it.
            foreach (var step in transaction.RawSteps.OfType<SongAddedTransactionStep>())
                if (step.Beatmap is { } song && !songs.Add(song)) complain($"{Describe(transaction)} gave {song.idLabel} once more");
            if (TakesOnly(transaction) && !SellsService(transaction.Source)) complain($"{Describe(transaction)} gave nothing");
            if (!transaction.RawSteps.Any(
                static step => step is CurrencyTransactionStep { AmountGained: < 0, Currency: var paid } && Money.Contains(paid)))
                continue;
            if (IsTooLate(transaction.Source)) complain($"{Describe(transaction)} was paid for something that is over");
        }
        var cause = latest.Count > 0 ? string.Join(", ", latest.Select(Describe)) : "a restart";
        // For example, 500 coins and a step of -100 leave 400 in the ledger, so any other amount
        // is reported.
        foreach (var (currency, amount) in money)
            if (SeededGame.Session<UserCurrencies>().GetActualValue(currency) is var now && now != amount)
                complain($"The player has {now} {currency.idLabel} instead of {amount} after {cause}");
        foreach (var song in songs)
            if (!SeededGame.Session<UserBeatmaps>().IsOwned(song)) complain($"{song.idLabel} was given, and isn't there");
        Count();
    }

    /// <summary>
    /// All is also true for an empty list, hence the question about steps before it.
    /// </summary>
    static bool TakesOnly(Transaction transaction) =>
        transaction.HasTransactionSteps() && transaction.RawSteps.All(static step => step is CurrencyTransactionStep { AmountGained: < 0 });

    /// <summary>
    /// Whether a transaction from this source may consist of payments alone. Unknown stands for swapped songs, and SongLeaderboardEvent for
    /// unused tickets, which expire with their showdown.
    /// </summary>
    static bool SellsService(RewardSource source) => source is RewardSource.Unknown or RewardSource.SongLeaderboardEvent
        or RewardSource.SongLeaderboardEventBuyAttempt or RewardSource.TotaliserEventRefreshSongs or RewardSource.RhythmGameContinue
        or RewardSource.PlayerNameChange;

    /// <summary>
    /// If no leaderboard event is found, the comparison gives null != false, so buying a ticket
    /// counts as too late.
    /// </summary>
    static bool IsTooLate(RewardSource source) => source switch
    {
        RewardSource.SeasonBuyLevel => SeededGame.Session<UserSeasons>().ShouldChangeSeasonNow(),
        RewardSource.SongLeaderboardEventBuyTicket =>
            SeededGame.Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsLeaderboardEvent>()?.CanEndEventNow() != false,
        _ => false,
    };

    /// <summary>
    /// Checks that new countdowns have their full length. Paid time may only shorten countdowns that were already running when the player
    /// paid.
    /// </summary>
    void CheckCountdowns()
    {
        foreach (var slot in CountingDown)
        {
            // An unknown slot yields DateTime's default value, which differs from a real start
            // time.
            if (countdowns.GetValueOrDefault(slot) == slot.countingDownStartTime) continue;
            countdowns[slot] = slot.countingDownStartTime;
            // A box of 3 hours whose countdown spans 2 lacks 1 hour. Without a box the result is
            // null, and the comparison below is false.
            var missing = slot.gachaBox?.box?.CampaignBoxCountdownDuration - (slot.countingDownEndTime - slot.countingDownStartTime);
            if (missing > TimeSpan.FromSeconds(1)) complain($"{slot.gachaBox!.box!.idLabel} opens {missing} too early");
        }
    }

    static string Describe(Transaction transaction) => $"{transaction.Source} ({string.Join(", ", transaction.RawSteps.Select(static step =>
        step is CurrencyTransactionStep money ? $"{money.AmountGained} {money.Currency?.idLabel}" : step.GetType().Name))})";
}
