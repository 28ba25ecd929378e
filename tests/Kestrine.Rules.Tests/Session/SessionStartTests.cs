using Kestrine.Rules.Execution;

namespace Kestrine.Rules.Tests.Session;

public class SessionStartTests : RulesTest
{
    readonly CurrencyDefinition soft = new() { id = 1, idLabel = "soft" };

    public SessionStartTests()
    {
        Config.Currencies = [soft];
        Config.CommonCurrencies.SoftCurrency = soft;
        Config.FtueConfig.StartingCurrencyRewards = new() { Rewards = [new CurrencyRewardTemplate { Amount = 25, Currency = soft }] };
    }

    [Fact]
    public void A_new_player_gets_a_whole_profile()
    {
        Assert.True(StartSession().IsSuccessful);
        MorvicRandom random = MorvicRandom.CreateFromDate(Now);
        var seeds = Profile.randoms!;
        Assert.Equal([random.GetNext(), random.GetNext(), random.GetNext(), random.GetNext()], [seeds.songSelectorSeed, seeds.questScoreSeed, seeds.gachaSeed, seeds.shopSeed]);
        Assert.Equal((33, 1, 1, Now), (Profile.version, Profile.morvicData!.sessionCount, Profile.morvicData.saveCount, Profile.morvicData.lastSavedTime));
        Assert.Equal(12, Profile.subProfileTOs.Count);
        Assert.Equal(12, Profile.subProfileTOs.DistinctBy(record => record.GetType()).Count());
        Assert.Empty(Profile.transactions!.unseenTransactions);
        Assert.Equal(25, Assert.Single(Profile.currencies).amount);

        Reload();
        Assert.Equal(ErrorCodes.InvalidSessionStartTimestamp, StartSession().Error);
        Reload();
        Now = Now.AddMilliseconds(1);
        Assert.True(StartSession().IsSuccessful);
        Assert.Equal(25, Assert.Single(Profile.currencies).amount);
    }
}
