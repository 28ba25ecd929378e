using Kestrine.Game.Commands;
using Config = Kestrine.Game.Configuration.Config;
using PlayerYear;
using Quillon.Base.Logging;
using Vantor;

namespace Kestrine.Game.Tests.Economy;

/// <summary>
/// Repeats each command on a copy of the profile. A difference shows that the rules use data from outside the profile, or that something
/// else has changed the profile.
/// </summary>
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
            // These services don't add the player's events to the configuration. The player's own services have already done that.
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
        // The simulated profile only lacks the time of this machine's clock.
        player.Device.SimulatedProfile!.morvicData!.deviceTime = player.Device.Profile.morvicData!.deviceTime;
        Assert.Equal(player.Device.Profile.ToBytes(), player.Device.SimulatedProfile.ToBytes());
    }

    [Fact]
    public void A_profile_change_outside_of_commands_is_reported_with_the_changed_field()
    {
        player.Visit(1);
        player.Device.Profile.name = "Somebody";
        player.Device.Do(new MarkSeenRooster_MorvicAudit());
        var problem = Assert.Single(problems);
        Assert.StartsWith("Shadow validation failed for 'live mirroring context' with binary diff:\nReal json part: ", problem);
        Assert.Contains("<color=red><b>\"name\":\"Somebody\"</b></color>", problem);
    }

    [Fact]
    public void A_list_is_reported_if_it_no_longer_matches_its_list_of_ids()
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
    public void The_report_of_a_difference_contains_the_whole_changed_value(string first, string second, string expected)
    {
        TesselObjectDiffer differ = new() { CustomFailureFormat = ">{0}<" };
        Assert.Equal(expected, differ.GenerateDifference(
            first, TesselObjectDiffer.FindDiffFromStart(first, second), TesselObjectDiffer.FindDiffFromEnd(first, second)));
    }
}
