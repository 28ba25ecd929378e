using PlayerYear;
using Quillon.Base.Logging;
using Vantor;
using Config = Kestrine.Game.Configuration.Config;

namespace Kestrine.Game.Tests.Economy;

/// <summary>
/// Players of every kind live with the shipped content. Whatever is refused to them, or logs an error, ends the test by itself.
/// </summary>
public sealed class YearTests : IDisposable
{
    const int Weeks = 52;

    public YearTests() => Device.Prepare();

    public void Dispose()
    {
        Engine.Shutdown();
        Logger.Destroy();
    }

    public static TheoryData<string, int> Players =>
        [.. from temperament in Temperament.All from seed in Enumerable.Range(1, 2) select new TheoryDataRow<string, int>(
            temperament.Name, seed)];

    [Theory]
    [MemberData(nameof(Players))]
    public void A_year_is_never_dull_and_never_stuck(string name, int seed)
    {
        var temperament = Temperament.All.Single(temperament => temperament.Name == name);
        Player player = new(temperament, seed);
        player.Play(Weeks * 7);
        var weeks = player.Diary.Weeks;
        var campaign = Config.SongConfig.Beatmaps.Count(beatmap => beatmap.availability == BeatmapAvailability.InCampaign);
        var deluxe = player.Device.Get<DeluxeBeatmaps>().DeluxeBeatmapsList.Count;

        Assert.Empty(player.Diary.DullFirstVisits);
        Assert.Equal(0, player.Diary.BoxesWithoutCards);
        // Nobody is sold what isn't worth it, and there is always something ahead: on the star road, in the season, or among the songs.
        Assert.Empty(player.Diary.BadOffers);
        Assert.InRange(player.Diary.Offers, 1000, int.MaxValue);
        Assert.All(weeks, week => Assert.True(week.Ahead is { InSeason: > 0 } or { OnRoad: > 0 }, $"All won in week {week.Number}"));
        Assert.InRange(weeks[25].Had.Charts, 0, campaign + deluxe - 1);
        // Enough to choose from on the first evenings, and something to look forward to for long.
        Assert.InRange(player.Diary.Songs[9].Plays, 0, 6);
        Assert.InRange(player.Diary.Songs[^1].Week, temperament.WeeksOfSongs, Weeks);
        // There is always something left to save for, with coins and with gems.
        Assert.All(weeks, week => Assert.True(week.Ahead.ForCoins > 0, $"Nothing to buy for coins in week {week.Number}"));
        Assert.InRange(weeks[^1].Had.Gems, 0, 5000);
        // Something new each week, as long as there are songs to win; and boxes go on opening afterwards.
        for (var week = 1; week < Weeks; week++)
            if (weeks[week].Visits > 1) Assert.True(weeks[week].Had.IsMoreThan(weeks[week - 1].Had), $"Nothing new in week {week + 1}");
        // A large library may outlast the year of those who come for a single song.
        Assert.InRange(weeks[^1].Had.Charts, campaign * 9 / 10, campaign + deluxe);
        Assert.InRange(deluxe, 1, campaign);
        Assert.Equal(weeks[^1].Had.Charts, player.Device.Profile.beatmaps!.beatmaps.DistinctBy(song => song.template_id).Count());
        Assert.InRange(weeks[^1].Had.Boxes - weeks[^5].Had.Boxes, 4, int.MaxValue);
        Assert.InRange(player.Diary.Seasons, Weeks / 4 - 1, Weeks / 4 + 2);
        Assert.True(player.Device.Profile.currencies.TrueForAll(currency => currency.amount >= 0));
        Assert.InRange(player.Device.SaveSize, 0, 100_000);
    }

    [Fact]
    public void The_first_hour_brings_new_songs_and_is_the_same_whenever_it_is_lived()
    {
        var (first, again) = (LiveAnHour(), LiveAnHour());
        Assert.InRange(first.Diary.Boxes, 2, 20);
        Assert.InRange(first.Count().Songs, 5, 20);
        Assert.Equal(first.Device.Fingerprint, again.Device.Fingerprint);

        static Player LiveAnHour()
        {
            Player player = new(Temperament.All[1], 1);
            player.Visit(15);
            return player;
        }
    }

    /// <summary>A long absence, an evening that goes on past midnight, and a clock that was set back.</summary>
    [Fact]
    public void Whatever_the_calendar_does_nothing_earned_is_lost()
    {
        Player player = new(Temperament.All[1], 1);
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
