namespace Kestrine.Rules.Tests.Session;

public class SessionStartTests : RulesTest
{
    [Fact]
    public void A_new_player_gets_a_whole_profile()
    {
        Assert.Equal(0, StartSession().Error);
        Assert.Equal((33, 1, 1), (Profile.version, Profile.morvicData!.sessionCount, Profile.morvicData.saveCount));
    }
}
