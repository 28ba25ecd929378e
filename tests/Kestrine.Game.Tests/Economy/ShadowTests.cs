using Kestrine.Game.Commands;
using Config = Kestrine.Game.Configuration.Config;
using PlayerYear;
using Quillon.Base.Logging;
using Vantor;

namespace Kestrine.Game.Tests.Economy;

/// <summary>Repeats the commands on a copy of the profile. A difference shows what the rules keep or change where they mustn't.</summary>
public sealed class ShadowTests : IDisposable
{
    readonly Player player = new(PlayStyle.All[1], 1);
    readonly List<string> problems = [];

    public ShadowTests()
    {
        Device.Prepare();
        player.Device.Shadowing = new()
        {
            PerCommandShadowing = true, TestIfConfigsAreModified = true, TestIfConfigsAreModified_CooldownSeconds = 0.2f,
            CustomFailureHandler = (problem, _) => problems.Add(problem),
            // Unlike the player's services, these don't change the configuration, which holds the player's events already.
            ExternalDiBindingsRegistra = new StubExternalLogicInstaller("shadow"),
        };
    }

    public void Dispose()
    {
        Engine.Shutdown();
        Logger.Destroy();
    }

    [Fact]
    public void Commands_have_the_same_effect_on_the_simulated_copy_of_the_profile()
    {
        player.Visit(5);
        Assert.Empty(problems);
        // The copy has seen all commands, each alone, but not this machine's clock.
        player.Device.SimulatedProfile!.morvicData!.deviceTime = player.Device.Profile.morvicData!.deviceTime;
        Assert.Equal(player.Device.Profile.ToBytes(), player.Device.SimulatedProfile.ToBytes());
    }

    [Fact]
    public void A_profile_change_outside_of_commands_is_reported_with_its_place()
    {
        player.Visit(1);
        player.Device.Profile.name = "Somebody";
        player.Device.Do(new MarkSeenRooster_MorvicAudit());
        var problem = Assert.Single(problems);
        Assert.StartsWith("Shadow validation failed for 'live mirroring context' with binary diff:\nReal json part: ", problem);
        Assert.Contains("<color=red><b>\"name\":\"Somebody\"</b></color>", problem);
    }

    [Fact]
    public void A_list_that_was_changed_without_its_ids_is_named()
    {
        var song = Config.SongConfig.Beatmaps[0];
        MyProfileTO profile = new(Config.Root) { likedBeatmaps = new(Config.Root) { likedBeatmaps = [song] } };
        Assert.Null(TesselListReferencesValidator.Validate(profile));
        profile.likedBeatmaps!.likedBeatmaps.Add(song);
        Assert.EndsWith(
            "object list has count 2. id list has count 1. @ Kestrine.Model.Player.LikedBeatmapsTO -> likedBeatmaps",
            TesselListReferencesValidator.Validate(profile));
    }

    [Theory]
    [InlineData("{a:1,b:22}", "{a:1,b:23}", "{a:1,>b:22<}")]
    [InlineData("[1,2]", "[1,2,3]", "1,2]><")]
    [InlineData("", "{}", "><")]
    public void A_difference_is_shown_as_the_value_that_it_is_in(string first, string second, string expected)
    {
        TesselObjectDiffer differ = new() { CustomFailureFormat = ">{0}<" };
        Assert.Equal(expected, differ.GenerateDifference(
            first, TesselObjectDiffer.FindDiffFromStart(first, second), TesselObjectDiffer.FindDiffFromEnd(first, second)));
    }
}
