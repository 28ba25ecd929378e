namespace Kestrine.Rules.Tests.Session;

public class HeaderTests : RulesTest
{
    public static TheoryData<Action<MorvicGameCmdHeader>, string> Differences => new()
    {
        { _ => { }, "" },
        { header => header.softCurrency = header.hardCurrency = 5, "1116 SoftCurrencyOutOfSync: Ours (device):0 Theirs: 5" },
        { header => header.hardCurrency = 5, "1117 HardCurrencyOutOfSync: Ours (device):0 Theirs: 5" },
        { header => header.randomSeeds = 16, "1121 RandomSeedsOutOfSync: Ours (device):0 Theirs: 16. Possible problem seed: gachaSeed" },
        { header => header.numSongs = 2, "1122 NumOfUnlockedSongsOutOfSync: Ours (device):0 Theirs: 2" },
        { header => header.totalSongScore = 0.5, "1123 TotalSongsScoreOutOfSync: Ours (device):0 Theirs: 0.5" },
        { header => header.lastUnlockedSong_id = 7, "1124 LastUnlockedSongOutOfSync: Ours (device):<null> Theirs: seventh" },
    };

    [Theory]
    [MemberData(nameof(Differences))]
    public void The_error_names_the_first_difference_between_the_profiles_of_device_and_server(
        Action<MorvicGameCmdHeader> change, string expected)
    {
        Config.Config.headerValidationsEnabled = true;
        Songs.Beatmaps = [new(Root) { id = 7, idLabel = "seventh" }];
        Context.GameSetup.Config.ProcessHeadersAsClient = false;
        MorvicGameCmdHeader header = new(Root);
        change(header);
        var result = Execute(new MarkSeenRooster_MorvicAudit { cmdHeader = header });
        Assert.Equal(expected, result.IsSuccessful ? "" : $"{result.Error} {result.ErrorMessage}");

        ((MorvicGameSetup)Context.GameSetup).HeaderValidationsEnabled = false;
        Assert.True(Execute(new MarkSeenRooster_MorvicAudit { cmdHeader = header }).IsSuccessful);
    }

    [Fact]
    public void A_hash_combines_its_values_and_ignores_nulls()
    {
        HashBuilder hash = new();
        Assert.Equal([5, 186, 186], [hash.AddInt(5), hash.AddBool(true), hash.AddUintNullable(null)]);
    }
}
