namespace Kestrine.Rules.Tests.Cheats;

public sealed class CheatTests : RulesTest, IDisposable
{
    readonly CurrencyDefinition hard = new() { id = 2, idLabel = "hard" }, stars = new() { id = 3, idLabel = "stars" };

    public CheatTests()
    {
        MorvicEnvironment.IsDebug = true;
        Config.Currencies = [hard, stars];
        Config.CommonCurrencies.HardCurrency = hard;
        Config.CommonCurrencies.StarsCurrency = stars;
        Config.FtueFlags = [new(Root) { id = 1, FtueSkippedValue = true }, new(Root) { id = 2, Value = true }];
        Config.Grades = [new(Root) { id = 1, rank = 1, starsForAchievingGrade = 1 },
            new(Root) { id = 2, rank = 2, starsForAchievingGrade = 2 }];
    }

    public void Dispose() => MorvicEnvironment.IsDebug = false;

    [Fact]
    public void Cheat_commands_are_refused_unless_the_debug_mode_is_on()
    {
        MorvicEnvironment.IsDebug = false;
        Refuses(ErrorCodes.CheatsNotAllowed, new Cheat_MorvicAudit { cheat = CheatType.Currency, longvalue1 = 2, value1 = 100 });
    }

    [Fact]
    public void Transactions_of_a_cheat_are_marked_as_seen_by_default()
    {
        Do(new Cheat_MorvicAudit { cheat = CheatType.Currency, longvalue1 = 2, value1 = 100 });
        Assert.Empty(Profile.transactions!.unseenTransactions);
        Do(new Cheat_MorvicAudit { cheat = CheatType.Currency, longvalue1 = 2, value1 = -30, dontMarkTransactionsAsSeen = true });
        Assert.Single(Profile.transactions.unseenTransactions);
        Assert.Equal(70, Assert.Single(Profile.currencies).amount);
    }

    [Fact]
    public void The_time_cheat_skips_forwards_and_backwards()
    {
        Do(new Cheat_MorvicAudit { cheat = CheatType.SkipTime, value1 = 60 });
        Assert.Equal(Now.AddHours(1), Get<KestrineTime>().Timestamp);
        Do(new Cheat_MorvicAudit { cheat = CheatType.SkipTime, value1 = -60 });
        Assert.Equal(Now, Get<KestrineTime>().Timestamp);
    }

    [Fact]
    public void A_cheat_can_skip_the_tutorial()
    {
        Songs.Beatmaps = [new(Root) { id = 5, availability = BeatmapAvailability.Tutorial }];
        Profile.beatmaps = new(Root) { beatmaps = [new(Root) { template_id = 5 }] };
        Do(new Cheat_MorvicAudit { cheat = CheatType.SkipTutorial, value1 = 1 });
        Assert.Empty(Get<UserBeatmaps>().Songs);
        Assert.Equal([1u], Profile.ftueFlags!.Flags_id);
        Assert.Equal(200, Profile.currencies.Find(record => record.currency_id == 2)?.amount);
    }
}
