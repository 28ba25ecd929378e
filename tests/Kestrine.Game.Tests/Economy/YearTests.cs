using PlayerYear;
using Quillon.Base.Logging;
using Vantor;
using Config = Kestrine.Game.Configuration.Config;

namespace Kestrine.Game.Tests.Economy;

/// <summary>
/// Simulated players of every kind play with the shipped content. A refused command or a logged error ends the test by itself.
/// </summary>
public sealed class YearTests : IDisposable
{
    const int Weeks = 52;

    readonly List<string> broken = [];

    public YearTests() => Device.Prepare();

    public void Dispose()
    {
        Engine.Shutdown();
        Logger.Destroy();
    }

    public static TheoryData<string, int> Players =>
        [.. from style in PlayStyle.All from seed in Enumerable.Range(1, 2) select new TheoryDataRow<string, int>(
            style.Name, seed)];

    [Theory]
    [MemberData(nameof(Players))]
    public void Players_get_something_new_all_year_and_never_get_stuck(string name, int seed)
    {
        var style = PlayStyle.All.Single(style => style.Name == name);
        Player player = new(style, seed);
        player.Play(Weeks * 7);
        var (diary, weeks) = (player.Diary, player.Diary.Weeks);
        var campaign = Config.SongConfig.Beatmaps.Count(beatmap => beatmap.availability == BeatmapAvailability.InCampaign);
        var deluxe = player.Device.Get<DeluxeBeatmaps>().DeluxeBeatmapsList.Count;

        // By chance, one of the first ten visits may bring nothing new.
        Demand(diary.DullFirstVisits.Count <= 1, "Of the first ten visits, more than one brings nothing new: "
            + string.Join(", ", diary.DullFirstVisits.Select(static visit => visit.Split(':')[0])));
        Demand(diary.BoxesWithoutCards == 0, $"{diary.BoxesWithoutCards} boxes of cards hold only money, while there are songs to win");
        // No offer may cost more than it is worth, and there must always be something to win: on the star road, in the season, or among the
        // songs.
        foreach (var offer in diary.BadOffers)
            Demand(false, $"{offer.Name} costs {offer.Price:0.#} gems and is worth {offer.Worth:0.#} in week {offer.Week}"
                + " (a song's worth stands in tests/PlayerYear/Player.Worth.cs)");
        Demand(diary.Offers >= 1000, $"The shop shows only {diary.Offers} offers in a year");
        DemandWeekly(week => week.Ahead is { InSeason: > 0 } or { OnRoad: > 0 }, "Star road and season have nothing left to win");
        Demand(weeks[25].Had.Charts < campaign + deluxe, "Each song is won in all its difficulties after half a year");
        // Players must soon have enough songs to choose from, and still win new ones much later. From the tenth song on, the number of
        // plays depends on chance.
        Demand(diary.Songs[8].Plays <= 6,
            $"The ninth song comes only after {diary.Songs[8].Plays} plays: the first boxes must be ready sooner, or bring more songs");
        Demand(diary.Songs[^1].Week >= style.WeeksOfSongs,
            $"The last song comes in week {diary.Songs[^1].Week} already; they should last until week {style.WeeksOfSongs}");
        // Players must always have something to buy, with coins and with gems. Those who play most may own everything in the last weeks.
        DemandWeekly(week => week.Ahead.ForCoins > 0 || week.Number > Weeks - 8, "The shop has nothing left for coins");
        var dearest = Config.GameConfig.Purchasables.OfType<InGameCurrencyPurchasableTemplate>()
            .Where(static sold => sold.Cost?.currency == Config.GameConfig.CommonCurrencies.HardCurrency)
            .Max(static sold => sold.Cost!.amount);
        Demand(weeks[^1].Had.Gems <= dearest * 5 / 4,
            $"{weeks[^1].Had.Gems} gems lie about in the end, and nothing costs more than {dearest}");
        // Each week must bring something new as long as there are songs to win, and boxes afterwards. By chance, one week may bring
        // nothing.
        var dull = weeks.Zip(weeks.Skip(1)).Where(static pair => pair.Second.Visits > 1 && !pair.Second.Had.IsMoreThan(pair.First.Had))
            .Select(static pair => pair.Second.Number).ToList();
        Demand(dull.Count <= 1, $"Nothing new comes in weeks {string.Join(", ", dull)}");
        // For players who play least, a large library may last longer than a year.
        Demand(weeks[^1].Had.Charts >= campaign * 9 / 10, $"A year brings only {weeks[^1].Had.Charts} of {campaign} charts");
        var lastBoxes = weeks[^1].Had.Boxes - weeks[^5].Had.Boxes;
        Demand(lastBoxes >= 3, $"The last four weeks bring only {lastBoxes} boxes");
        Demand(diary.Seasons is >= Weeks / 4 - 1 and <= Weeks / 4 + 2, $"{diary.Seasons} seasons begin in a year");
        AssertAllHolds(diary);

        Assert.InRange(deluxe, 1, campaign);
        Assert.InRange(weeks[^1].Had.Charts, 0, campaign + deluxe);
        Assert.Equal(weeks[^1].Had.Charts, player.Device.Profile.beatmaps!.beatmaps.DistinctBy(song => song.template_id).Count());
        Assert.True(player.Device.Profile.currencies.TrueForAll(currency => currency.amount >= 0));
        Assert.InRange(player.Device.SaveSize, 0, 100_000);

        void DemandWeekly(Predicate<Diary.Week> rule, string complaint)
        {
            var first = weeks.FindIndex(week => !rule(week));
            Demand(first < 0, $"{complaint} in week {first + 1}");
        }
    }

    [Fact]
    public void A_new_player_gets_several_songs_in_the_first_hour_and_the_same_ones_in_every_simulation()
    {
        var (first, again) = (LiveAnHour(), LiveAnHour());
        Assert.Equal(first.Device.Fingerprint, again.Device.Fingerprint);
        Demand(first.Diary.Boxes is >= 2 and <= 20, $"{first.Diary.Boxes} boxes open in the first hour instead of 2 to 20");
        Demand(first.Count().Songs is >= 5 and <= 20, $"The first hour ends with {first.Count().Songs} songs instead of 5 to 20");
        AssertAllHolds(first.Diary);

        static Player LiveAnHour()
        {
            Player player = new(PlayStyle.All[1], 1);
            player.Visit(15);
            return player;
        }
    }

    /// <summary>Records a complaint if the content breaks a rule of the economy. The rules apply however the content is tuned.</summary>
    void Demand(bool holds, string complaint)
    {
        if (!holds) broken.Add(complaint);
    }

    /// <summary>Reports all broken rules together, since an offer that brings too much breaks several of them.</summary>
    void AssertAllHolds(Diary diary)
    {
        var taken = diary.Taken.OrderByDescending(static offer => offer.Value)
            .Take(5).Select(static offer => $"{offer.Key} ({offer.Value})");
        Assert.True(broken.Count == 0, $"""
            The content breaks rules of the economy:
            {string.Join('\n', broken)}
            Taken most often in the shop: {string.Join(", ", taken)}.
            What brings too much of something needs a higher price, less in it, or a MaximumPurchaseCount.
            "Tuning the economy" in content/README.md tells how to look at the whole year.
            """);
    }

    [Fact]
    public void No_progress_is_lost_by_a_long_absence_or_at_midnight_or_if_the_clock_is_set_back()
    {
        Player player = new(PlayStyle.All[1], 1);
        player.Play(60);
        var before = player.Count();
        player.Device.Now += TimeSpan.FromDays(90);
        player.Visit(3);
        Check("after an absence");

        player.Device.Now = player.Device.Now.Date.AddDays(1).AddHours(23.5);
        player.Visit(20);
        Check("after midnight");

        player.Device.Now -= TimeSpan.FromDays(2);
        player.Visit(3);
        player.Play(14);
        Check("after the clock went back");

        void Check(string when)
        {
            var now = player.Count();
            Assert.True(now.Charts >= before.Charts && now.Stars >= before.Stars && now.Cosmetics >= before.Cosmetics, when);
            Assert.NotNull(player.Device.Get<UserSeasons>().ActiveSeason);
            Assert.NotNull(player.Device.Get<UserLiveOpsEvents>().FindAnyTyped<LiveOpsSongShuffleEvent>());
            before = now;
        }
    }
}
